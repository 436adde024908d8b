import { Component, inject } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import dayjs from 'dayjs';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { DeviceLocale } from '../../../platform/device-locale';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { NotificationItem, NotificationsProvider } from '../../../providers/notifications-provider';
import { notificationTarget } from '../notification-target';
import type { Opening } from '../../../providers/navigation/pages';
import { isNoTime } from '../../../providers/server/server-time';
import { CONFIG } from '../../../providers/records/site-config';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    ModalNotificationPage: Opening;
  }
}

/** What a server's message of the day looks like, by its style. */
const BOARD: Record<string, { icon: string; color: string } | undefined> = {
  info: { icon: 'megaphone', color: 'primary' },
  success: { icon: 'checkbox-outline', color: 'secondary' },
  warning: { icon: 'information-circle', color: 'warning' },
  danger: { icon: 'warning', color: 'danger' },
};

/** Whatever else a sender writes is shown as it came. */
const STAMP = /^\d{4}-\d\d-\d\d[T ]\d\d:\d\d/;

/** What the user was told, newest first; each entry opens what it is about. */
@Component({
  selector: 'page-modal-notification',
  imports: [SCREEN_PARTS, IonBadge],
  templateUrl: './modal-notification.page.html',
  styleUrl: './modal-notification.page.css',
})
export class ModalNotificationPage {
  protected readonly auth = inject(AuthProvider);
  private readonly notificationsCtrl = inject(NotificationsProvider);
  private readonly navigation = inject(Navigation);
  private readonly locale = inject(DeviceLocale);

  readonly notifications = this.notificationsCtrl.getNotifications();
  /** Where the server is asked for notifications, the user may do so too. */
  readonly displayRefresh = Number(inject(BasicDataProvider).config(CONFIG.poll_notifications)) > 0;
  showSpinner = false;

  constructor() {
    this.notificationsCtrl.updateBadge();
  }

  /** Read at each look: entries come while the list is open, too. */
  protected timeOf({ time }: NotificationItem): string {
    if (isNoTime(time)) return '';
    return STAMP.test(time) ? this.locale.mediumDateTime(dayjs(time).toDate()) : time;
  }

  get board() {
    return BOARD[this.auth.board_message_style];
  }

  async checkPush(): Promise<void> {
    this.showSpinner = true;
    await this.auth.CheckNotification();
    this.showSpinner = false;
  }

  openNotification(item: NotificationItem, index: number): void {
    this.notificationsCtrl.setNotificationRead(index);
    this.notificationsCtrl.updateBadge();
    const target = notificationTarget(item);
    if (target) void this.navigation.open(target);
  }

  openPreference(): void {
    void this.navigation.push('UserPreferencesPage');
  }
}
