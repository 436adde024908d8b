import { Component } from '@angular/core';
import { AttributePicker } from '../attribute-picker';
import type { CodeName } from '../../../providers/records/code-name';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    ModalAssetCriticalityPage: Opening<Record<string, never>, CodeName>;
  }
}

@Component({
  selector: 'page-modal-asset-criticality',
  imports: [AttributePicker],
  template: '<attribute-picker heading="CRITICALITY" list="criticalities" />',
})
export class ModalAssetCriticalityPage {}
