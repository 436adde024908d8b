/*
 * Draws a button with the number of unread notifications and opens their page on a click. The
 * template reads the count once from the provider and derives the button's look, its label and the
 * badge from that one value, so the three agree.
 */
import { Component, inject } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { Navigation } from '../../providers/navigation/navigation';
import { NotificationsProvider } from '../../providers/notifications-provider';

/** The bell: bright while there is something unread, and the way to the list. */
@Component({
  selector: 'notification-indicator',
  imports: [IonBadge, IonButton, IonIcon, TranslatePipe],
  template: `
    @let unread = notifications.getNbUnread();
    <ion-button
      [fill]="unread ? 'solid' : 'clear'"
      [color]="unread ? 'light' : undefined"
      [attr.aria-label]="('NOTIFICATIONS' | translate) + (unread ? ' (' + unread + ')' : '')"
      (click)="openNotification()"
    >
      <ion-icon slot="icon-only" name="notifications" />
    </ion-button>
    @if (unread) {
      <ion-badge color="warning" aria-hidden="true">{{ unread > 99 ? '99+' : unread }}</ion-badge>
    }
  `,
  styleUrl: './notification-indicator.component.css',
})
export class NotificationIndicatorComponent {
  /**
   * With 120 unread the badge shows 99+ but the label says 120. The badge is hidden from screen
   * readers, which would otherwise read the count twice.
   */
  protected readonly notifications = inject(NotificationsProvider);
  private readonly navigation = inject(Navigation);

  openNotification(): void {
    void this.navigation.push('ModalNotificationPage');
  }
}
