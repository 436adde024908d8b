import { Component } from '@angular/core';
import { CodePicker } from '../code-picker';

@Component({
  selector: 'page-modal-specialities',
  imports: [CodePicker],
  template: '<code-picker title="SPECIALITY" list="specialities" />',
})
export class ModalSpecialitiesPage {}
