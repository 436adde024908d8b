import { Component } from '@angular/core';
import { AttributePicker } from '../attribute-picker';
import type { CodeName } from '../../../providers/records/code-name';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    ModalAssetCostCenterPage: Opening<Record<string, never>, CodeName>;
  }
}

@Component({
  selector: 'page-modal-asset-cost-center',
  imports: [AttributePicker],
  template: '<attribute-picker heading="COST_CENTER" list="cost_centers" />',
})
export class ModalAssetCostCenterPage {}
