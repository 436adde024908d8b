import { Component } from '@angular/core';
import { AttributePicker } from '../attribute-picker';

@Component({
  selector: 'page-modal-asset-status',
  imports: [AttributePicker],
  template: '<attribute-picker title="STATUS" list="asset_status" />',
})
export class ModalAssetStatusPage {}
