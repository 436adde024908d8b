import { Component, inject } from '@angular/core';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import type { PermitOption, PermitQuestion } from '../permit';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    WoPermitsCheckboxPage: Opening<PermitQuestion, PermitOption | number[]>;
  }
}

/** Answers a check of a permit with one of its options, or with several. */
@Component({
  selector: 'page-wo-permits-checkbox',
  imports: [SCREEN_PARTS, IonCheckbox],
  templateUrl: './wo-permits-checkbox.page.html',
})
export class WoPermitsCheckboxPage {
  private readonly navigation = inject(Navigation);
  readonly line = pageParams<'WoPermitsCheckboxPage'>();

  /** The ids of the ticked options; the line keeps its own until the server has the new ones. */
  results = Array.isArray(this.line.line_result) ? [...this.line.line_result] : [];

  selectItem(option: PermitOption): void {
    void this.navigation.closePage<'WoPermitsCheckboxPage'>(this, option);
  }

  isChecked({ line_option_id }: PermitOption): boolean {
    return this.results.includes(line_option_id);
  }

  updateCucumber(option: PermitOption): void {
    const { line_option_id: chosen } = option;
    this.results = this.isChecked(option) ? this.results.filter((id) => id !== chosen) : [...this.results, chosen];
  }

  save(): void {
    void this.navigation.closePage<'WoPermitsCheckboxPage'>(this, this.results);
  }
}
