import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { PageHeader } from '../../components/page-header/page-header';
import { OpenPage } from '../../providers/navigation/open-page';

/** Stands for the screens that aren't built yet; the last of them takes it away. */
@Component({
  selector: 'page-planned',
  imports: [IonContent, PageHeader],
  template: `
    <page-header [title]="name" />
    <ion-content />
  `,
})
export class PlannedPage {
  protected readonly name = inject(OpenPage).name;
}
