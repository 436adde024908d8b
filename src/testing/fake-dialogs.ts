import { TestBed } from '@angular/core/testing';
import type { AlertOptions, ToastOptions } from '@ionic/angular';
import { AlertController } from '@ionic/angular/alert-controller';
import { ToastController } from '@ionic/angular/toast-controller';

/** Stands in for the alerts and toasts on the screen: remembers them, and closes each alert as `answer` says. */
export class FakeDialogs {
  readonly alerts: AlertOptions[] = [];
  readonly toasts: ToastOptions[] = [];
  /** How the next alerts are closed: by a button's role, or a tap beside them. */
  answer: () => Promise<{ role: string; data?: unknown }> = async () => ({ role: 'backdrop' });

  constructor() {
    const shown = (options: unknown[], onDidDismiss?: () => Promise<unknown>) => ({
      create: async (option: unknown) => {
        options.push(option);
        return { present: async () => undefined, dismiss: async () => true, onDidDismiss };
      },
    });
    TestBed.overrideProvider(AlertController, { useValue: shown(this.alerts, () => this.answer()) });
    TestBed.overrideProvider(ToastController, { useValue: shown(this.toasts) });
  }
}
