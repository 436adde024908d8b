import { Component } from '@angular/core';
import { AttributePicker } from '../attribute-picker';

@Component({
  selector: 'page-modal-asset-function',
  imports: [AttributePicker],
  template: '<attribute-picker title="FUNCTION" list="functions" />',
})
export class ModalAssetFunctionPage {}
