/*
 * Gives the user two buttons to test the device with: one raises a local notification, the other
 * plays the beep. Neither handler waits for a result or reports one, so the user judges by what
 * appears and sounds. The page keeps no state, and its handlers themselves send nothing to a
 * server.
 */
import { Component, inject } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Beeper } from '../../../platform/beeper';
import { NotificationsProvider } from '../../../providers/notifications-provider';
import type { Opening } from '../../../providers/navigation/pages';

/**
 * Merges the page into the shared list of pages, which is how its name gets known to the types of
 * the navigation.
 */
declare module '../../../providers/navigation/pages' {
  interface Pages {
    UserPreferencesPushPage: Opening;
  }
}

/** Tries out on the device itself whether it shows and sounds notifications. */
@Component({
  selector: 'page-user-preferences-push',
  imports: [SCREEN_PARTS],
  template: `
    <page-header heading="TEST_NOTIFICATIONS" [bell]="false" />
    <ion-content>
      <ion-button expand="block" (click)="testNotification()">
        <ion-icon slot="start" name="notifications" aria-hidden="true" />
        {{ 'TEST_NOTIFICATION_SEND' | translate }}
      </ion-button>
      <ion-button expand="block" fill="outline" (click)="testBeep()">
        <ion-icon slot="start" name="volume-high" aria-hidden="true" />
        {{ 'TEST_SOUND' | translate }}
      </ion-button>
    </ion-content>
  `,
  styles: `
    ion-content {
      --padding-top: var(--gap);
      --padding-start: var(--gap);
      --padding-end: var(--gap);
    }

    ion-button {
      min-height: 56px;
      margin-bottom: 12px;
    }
  `,
})
export class UserPreferencesPushPage {
  private readonly notifications = inject(NotificationsProvider);
  private readonly beeper = inject(Beeper);

  testNotification(): void {
    // One reading of the clock serves as identifier and as part of the text. Presses at different
    // milliseconds therefore give separate notifications, and the number in the text tells them
    // apart.
    const now = Date.now();
    this.notifications.localNotification({ identifier: now, alert: `Test Push ${now}`, type: 'test', id: '0' });
  }

  testBeep(): void {
    this.beeper.beep();
  }
}
