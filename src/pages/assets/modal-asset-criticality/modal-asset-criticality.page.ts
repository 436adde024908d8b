import { ChangeDetectionStrategy, Component } from '@angular/core';
import { AttributePicker } from '../attribute-picker';

@Component({
  selector: 'page-modal-asset-criticality',
  imports: [AttributePicker],
  changeDetection: ChangeDetectionStrategy.Eager,
  template: '<attribute-picker title="CRITICALITY" list="criticalities" />',
})
export class ModalAssetCriticalityPage {}
