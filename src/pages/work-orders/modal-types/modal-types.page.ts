import { Component } from '@angular/core';
import { CodePicker } from '../code-picker';

@Component({
  selector: 'page-modal-types',
  imports: [CodePicker],
  template: '<code-picker title="TYPE" list="types" />',
})
export class ModalTypesPage {}
