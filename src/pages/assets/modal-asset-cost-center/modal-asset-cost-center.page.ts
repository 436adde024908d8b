import { Component } from '@angular/core';
import { AttributePicker } from '../attribute-picker';

@Component({
  selector: 'page-modal-asset-cost-center',
  imports: [AttributePicker],
  template: '<attribute-picker title="COST_CENTER" list="cost_centers" />',
})
export class ModalAssetCostCenterPage {}
