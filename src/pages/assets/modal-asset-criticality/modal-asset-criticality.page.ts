import { Component } from '@angular/core';
import { AttributePicker } from '../attribute-picker';

@Component({
  selector: 'page-modal-asset-criticality',
  imports: [AttributePicker],
  template: '<attribute-picker title="CRITICALITY" list="criticalities" />',
})
export class ModalAssetCriticalityPage {}
