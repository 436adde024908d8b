import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { TranslatePipe } from '@ngx-translate/core';
import { PageHeader } from '../../../components/page-header/page-header';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import type { PermitLine, PermitOption } from '../permit';

/** Answers a check of a permit with one of its options, or with several. */
@Component({
  selector: 'page-wo-permits-checkbox',
  imports: [IonButton, IonCheckbox, IonContent, IonFooter, IonItem, IonLabel, IonList, PageHeader, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.Eager,
  templateUrl: './wo-permits-checkbox.page.html',
})
export class WoPermitsCheckboxPage {
  private readonly navigation = inject(Navigation);
  readonly line = pageParams<PermitLine>();

  /** The ids of the ticked options; the line keeps its own until the server has the new ones. */
  results = Array.isArray(this.line.line_result) ? [...this.line.line_result] : [];

  selectItem(option: PermitOption): void {
    void this.navigation.closePage(this, option);
  }

  isChecked({ line_option_id }: PermitOption): boolean {
    return this.results.includes(line_option_id);
  }

  updateCucumber(option: PermitOption): void {
    const { line_option_id: chosen } = option;
    this.results = this.isChecked(option) ? this.results.filter((id) => id !== chosen) : [...this.results, chosen];
  }

  save(): void {
    void this.navigation.closePage(this, this.results);
  }
}
