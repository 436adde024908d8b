import { Component } from '@angular/core';
import { CodePicker } from '../code-picker';
import type { CodeName } from '../../../providers/code-name';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    ModalSpecialitiesPage: Opening<{ in_mr?: 0 | 1 }, CodeName>;
  }
}

@Component({
  selector: 'page-modal-specialities',
  imports: [CodePicker],
  template: '<code-picker title="SPECIALITY" list="specialities" />',
})
export class ModalSpecialitiesPage {}
