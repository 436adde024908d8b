import { Component } from '@angular/core';
import { CodePicker } from '../code-picker';

@Component({
  selector: 'page-modal-priorities',
  imports: [CodePicker],
  template: '<code-picker title="PRIORITY" list="priorities" />',
})
export class ModalPrioritiesPage {}
