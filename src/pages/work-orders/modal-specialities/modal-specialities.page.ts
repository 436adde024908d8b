import { Component } from '@angular/core';
import { CodePicker } from '../codes/code-picker';
import type { CodeName } from '../../../providers/records/code-name';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    ModalSpecialitiesPage: Opening<{ in_mr?: 0 | 1 }, CodeName>;
  }
}

@Component({
  selector: 'page-modal-specialities',
  imports: [CodePicker],
  template: '<code-picker heading="SPECIALITY" list="specialities" />',
})
export class ModalSpecialitiesPage {}
