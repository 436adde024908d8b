import { Component, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslatePipe } from '@ngx-translate/core';
import { Navigation } from '../../providers/navigation/navigation';
import { OpenPage } from '../../providers/navigation/open-page';
import { NotificationIndicatorComponent } from '../notification-indicator/notification-indicator.component';
// With the first header come the icons of all screens: the login screen, which has none, stays light.
import '../icons';

/**
 * The header of every screen: the way back, the title (a translation key or a text), and at the end the bell and what
 * the screen puts into it. A modal has "Close" in place of the arrow, and no bell.
 */
@Component({
  selector: 'page-header',
  imports: [
    IonButton,
    IonButtons,
    IonHeader,
    IonIcon,
    IonTitle,
    IonToolbar,
    NotificationIndicatorComponent,
    TranslatePipe,
  ],
  template: `
    <ion-header>
      <ion-toolbar>
        @if (!isFirst) {
          <ion-buttons slot="start">
            <ion-button (click)="navigation.pop()" [attr.aria-label]="'BACK' | translate">
              <ion-icon slot="icon-only" name="arrow-back" />
            </ion-button>
          </ion-buttons>
        }
        <ion-title
          ><span role="heading" aria-level="2">{{ heading() | translate }}</span></ion-title
        >
        <ion-buttons slot="end">
          @if (bell() && !isInModal) {
            <notification-indicator />
          }
          <ng-content />
          @if (isInModal && isFirst) {
            <ion-button (click)="navigation.pop()">{{ 'CLOSE' | translate }}</ion-button>
          }
        </ion-buttons>
      </ion-toolbar>
    </ion-header>
  `,
  styles: `
    :host {
      display: contents;
    }

    /* Long titles, German ones above all, take two lines. */
    span {
      display: -webkit-box;
      overflow: hidden;
      white-space: normal;
      -webkit-box-orient: vertical;
      -webkit-line-clamp: 2;
    }
  `,
})
export class PageHeader {
  protected readonly navigation = inject(Navigation);
  private readonly page = inject(OpenPage);

  readonly heading = input('');
  /** A few screens have none. */
  readonly bell = input(true);

  /** Both are settled when the screen is opened. */
  protected readonly isInModal = this.navigation.isInModal(this.page);
  protected readonly isFirst = this.navigation.isFirst(this.page);
}
