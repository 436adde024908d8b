import { ChangeDetectionStrategy, Component } from '@angular/core';
import { AttributePicker } from '../attribute-picker';

@Component({
  selector: 'page-modal-asset-status',
  imports: [AttributePicker],
  changeDetection: ChangeDetectionStrategy.Eager,
  template: '<attribute-picker title="STATUS" list="asset_status" />',
})
export class ModalAssetStatusPage {}
