import { Component } from '@angular/core';
import { AttributePicker } from '../attribute-picker';
import type { CodeName } from '../../../providers/records/code-name';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    ModalAssetStatusPage: Opening<Record<string, never>, CodeName>;
  }
}

@Component({
  selector: 'page-modal-asset-status',
  imports: [AttributePicker],
  template: '<attribute-picker heading="STATUS" list="asset_status" />',
})
export class ModalAssetStatusPage {}
