import { Injectable } from '@angular/core';

interface SystemNotification {
  id: number;
  title: string;
  body: string;
  extra: { type: string; id: string | number };
}

/** Notifications in the phone's tray; one with the id of an earlier one takes its place. */
@Injectable({ providedIn: 'root' })
export class SystemNotifications {
  async show(notification: SystemNotification): Promise<void> {
    const { LocalNotifications } = await import('@capacitor/local-notifications');
    // Not checked first: an iPhone that allows the badge alone calls that "granted". It asks the user only once.
    if ((await LocalNotifications.requestPermissions()).display !== 'granted') return;
    await LocalNotifications.schedule({ notifications: [notification] });
  }

  /** Tells what a notification was about that the user taps; gives the way to stop it. */
  onTap(handler: (about: SystemNotification['extra']) => void): () => void {
    const listener = import('@capacitor/local-notifications').then(({ LocalNotifications }) =>
      LocalNotifications.addListener('localNotificationActionPerformed', ({ notification }) =>
        handler(notification.extra as SystemNotification['extra']),
      ),
    );
    return () => void listener.then((added) => added.remove());
  }
}
