import { inject, Injectable } from '@angular/core';
import type { AlertButton, AlertInput } from '@ionic/angular';
import { AlertController } from '@ionic/angular/alert-controller';
import { LoadingController } from '@ionic/angular/loading-controller';
import { ToastController } from '@ionic/angular/toast-controller';
import { TranslateService } from '@ngx-translate/core';
import { DeviceLocale } from '../platform/device-locale';
import { Navigation } from './navigation/navigation';
import type { Direction } from './navigation/open-page';
import { ChangedMeanwhile, RequestFailure } from './server/request-failure';
import { formatTime } from './server/server-time';
import { SessionEnd } from './session/session-end';

/** Quick answers need no indicator: it would only flicker. */
const LOADING_DELAY = 250;
/** A toast that gives way sooner is told again with the next one. */
const UNREAD = 1500;

/**
 * Every alert, question, toast and loading indicator. Texts are translation keys or plain texts, and are shown as
 * text: markup in them stays markup to read, only a `<br>` breaks the line.
 */
@Injectable({ providedIn: 'root' })
export class DialogProvider {
  private readonly alerts = inject(AlertController);
  private readonly toasts = inject(ToastController);
  private readonly loaders = inject(LoadingController);
  private readonly translate = inject(TranslateService);
  private readonly navigation = inject(Navigation);
  private readonly sessionEnd = inject(SessionEnd);
  private readonly locale = inject(DeviceLocale);
  private expired = false;
  private readonly shown = new Map<string, Promise<unknown>>();
  private toast?: { element: HTMLIonToastElement; text: string; since: number };

  /** Reports a failed request, or whatever else went wrong, in one alert or toast. */
  handle_error(failure: unknown): void {
    if (failure instanceof RequestFailure) {
      if (failure.ended) return;
      if (failure instanceof ChangedMeanwhile) void this.stdAlert('ALERT', failure.message, 'CLOSE');
      else if (failure.status === 404) this.errorAlert(404, 'NOT_FOUND');
      else this.errorAlert(failure.code, failure.message, failure.keys);
    } else if (isMissingScript(failure)) {
      void this.presentToast('NO_NETWORK');
    } else {
      console.error(failure);
      this.errorAlert(-1, failure instanceof Error ? failure.message : JSON.stringify(failure));
    }
  }

  errorAlert(code: number | string | undefined, message?: string, keys?: Record<string, string>): void {
    const number = Number(code);
    if (number === 0) return void this.presentToast('NO_NETWORK');
    const title = number === 401 || number === 410 ? 'ALERT' : 'ERROR';
    const text = this.errorText({ code: number, message, keys });
    if (number === 401) void this.endSession(title, text);
    else void this.stdAlert(title, text, 'CLOSE');
  }

  /** Settles when the alert is closed, by its button or otherwise. A second tap doesn't put the same one over it. */
  async stdAlert(title: string, message: string, button: string): Promise<true> {
    const key = `${title}\n${message}`;
    const shown =
      this.shown.get(key) ??
      this.ask(title, message, [{ text: this.text(button), role: 'cancel' }]).finally(() => this.shown.delete(key));
    this.shown.set(key, shown);
    await shown;
    return true;
  }

  async stdConfirm(title: string, message: string, ok: string, cancel: string): Promise<boolean> {
    return (await this.ask(title, message, this.choice(ok, cancel))).role === 'ok';
  }

  async stdPrompt(
    title: string,
    message: string,
    ok: string,
    cancel: string,
    placeholder = '',
    value = '',
  ): Promise<false | { inputted_text: string }> {
    const inputs: AlertInput[] = [{ name: 'inputted_text', type: 'text', placeholder: this.text(placeholder), value }];
    const { role, data } = await this.ask(title, message, this.choice(ok, cancel), inputs);
    return role === 'ok' ? { inputted_text: data?.values.inputted_text ?? '' } : false;
  }

  /** Whether the user gives up what a form holds unsaved. */
  confirmLeave(): Promise<boolean> {
    return this.stdConfirm('CONFIRM', 'WANT_TO_LEAVE_PAGE', 'OK', 'CANCEL');
  }

  /** A form's answer to `canLeave`: a screen above it takes nothing away from it. */
  mayLeave(direction: Direction, isChanged: boolean): boolean | Promise<boolean> {
    return direction === 'forward' || !isChanged || this.confirmLeave();
  }

  /** Takes the place of the last one. Doesn't wait for the toast to go, nor to come in full. */
  async presentToast(text: string): Promise<void> {
    const last = this.toast;
    const told = this.text(text);
    // Nobody has read the last one yet.
    const isUnread = last && Date.now() - last.since < UNREAD && last.text !== told;
    const element = await this.toasts.create({
      message: isUnread ? `${last.text}\n${told}` : told,
      duration: 2000,
      position: 'bottom',
      buttons: [{ text: this.text('CLOSE'), role: 'cancel' }],
    });
    clearBars();
    void this.toast?.element.dismiss().catch(() => false);
    this.toast = { element, text: told, since: Date.now() };
    void element.present();
  }

  /** Tells of something that goes on beside the user's work, until it is closed; the user can stop it. */
  presentProgress(text: string, stop: () => void): { update: (text: string) => void; close: () => void } {
    let message = text;
    let shown: Promise<HTMLIonToastElement> | undefined;
    const timer = setTimeout(() => {
      const buttons = [{ text: this.text('CANCEL'), role: 'cancel', handler: stop }];
      shown = this.toasts.create({ message, position: 'bottom', buttons });
      clearBars();
      void shown.then((toast) => toast.present());
    }, LOADING_DELAY);
    return {
      update: (latest) => {
        message = latest;
        void shown?.then((toast) => (toast.message = latest));
      },
      close: () => {
        clearTimeout(timer);
        void shown?.then((toast) => toast.dismiss());
      },
    };
  }

  /** Covers the screen while the work runs, whatever its outcome. */
  async whileLoading<Result>(work: Promise<Result>, text = 'LOADING'): Promise<Result> {
    let shown: Promise<HTMLIonLoadingElement> | undefined;
    const timer = setTimeout(() => (shown = this.showLoading(`${this.text(text)}...`)), LOADING_DELAY);
    try {
      return await work;
    } finally {
      clearTimeout(timer);
      void shown?.then((loading) => loading.dismiss());
    }
  }

  text(key: string, values?: Record<string, string>): string {
    return key && String(this.translate.instant(key, values)).replace(/<br\s*\/?>/gi, '\n');
  }

  /** What the user reads of a failure. */
  errorText({ code, message, keys }: Partial<Pick<RequestFailure, 'code' | 'message' | 'keys'>>): string {
    if (code === 405 || code === 501) return [this.text('METHOD_NOT_ALLOWED'), message].filter(Boolean).join(' ');
    if (code === 401 && keys && message === 'SESSION_EXPIRED') {
      const time = formatTime(keys['time'], this.locale.shortPattern());
      return this.text('SESSION_REPLACED', { ...keys, time });
    }
    if (code === 404) return this.text(message || 'NOT_FOUND');
    return this.text(message || (code === 401 ? 'SESSION_EXPIRED' : 'NO_MESSAGE'));
  }

  private async showLoading(message: string): Promise<HTMLIonLoadingElement> {
    const loading = await this.loaders.create({ message });
    await loading.present();
    return loading;
  }

  /** Several requests of one screen may find the login expired: one alert tells it, and its end is the login screen. */
  private async endSession(title: string, message: string): Promise<void> {
    if (this.expired) return;
    this.expired = true;
    this.sessionEnd.run();
    try {
      await this.stdAlert(title, message, 'CLOSE');
      this.sessionEnd.run();
      await this.navigation.setRoot('LoginPage');
    } finally {
      this.expired = false;
    }
  }

  private choice(ok: string, cancel: string): AlertButton[] {
    return [
      { text: this.text(cancel), role: 'cancel' },
      { text: this.text(ok), role: 'ok' },
    ];
  }

  private async ask(title: string, message: string, buttons: AlertButton[], inputs: AlertInput[] = []) {
    const alert = await this.alerts.create({ header: this.text(title), message: this.text(message), buttons, inputs });
    // A quick tap closes the alert while it is still coming.
    const closed = alert.onDidDismiss<{ values: { inputted_text?: string } }>();
    await alert.present();
    return closed;
  }
}

/** In a browser each screen's scripts come over the network, too. */
export function isMissingScript(failure: unknown): boolean {
  return failure instanceof TypeError && /import(ed|ing)/i.test(failure.message);
}

/**
 * Toasts stand above the tabs and main actions at the screen's end. At least one bar: the screen that comes next may
 * have one too.
 */
function clearBars(): void {
  const tops = [...document.querySelectorAll('ion-footer, ion-tab-bar, segment-bar[light]')]
    .map((bar) => ({ bar, box: bar.getBoundingClientRect() }))
    .filter(({ bar, box }) => bar.contains(document.elementFromPoint(box.left + box.width / 2, box.top + 2)))
    .map(({ box }) => innerHeight - box.top);
  document.documentElement.style.setProperty('--bars', `${Math.max(72, ...tops)}px`);
}
