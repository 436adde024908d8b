/*
 * Shows and changes the settings of this device, and leads to the pages and outside services
 * around the app. On opening, it starts the check for an update and reads the stored scanner, both
 * in the background. The choice of scanner is the one setting with a course of its own:
 * toggleFlash shows it, tries the hardware, and has useScanner write it to the page, the scanner
 * provider and the storage together. Most other handlers hand over to a provider and report by
 * toast or alert.
 */
import { ChangeDetectorRef, Component, inject } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { IonSelect } from '@ionic/angular/ion-select';
import { IonSelectOption } from '@ionic/angular/ion-select-option';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { DeviceInfo } from '../../../platform/device-info';
import { SpeedataScanner } from '../../../platform/handheld-scanner';
import { ShareSheet } from '../../../platform/share-sheet';
import { WebBrowser } from '../../../platform/web-browser';
import { Action } from '../../../providers/action';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { CommunityProvider } from '../../../providers/session/community-provider';
import { DeviceStorage } from '../../../providers/device-storage';
import { DialogProvider } from '../../../providers/dialog-provider';
import { LanguageProvider } from '../../../providers/language-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { QrScannerProvider } from '../../../providers/qr-scanner-provider';
import { RatingProvider } from '../../../providers/session/rating-provider';
import { settings } from '../../../settings';
import { AppUpdate } from '../app-update';
import { PreferenceRow } from './preference-row';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    UserPreferencesPage: Opening;
  }
}

/** What the user sets for this device, and what there is to know about the app. */
@Component({
  selector: 'page-user-preferences',
  imports: [SCREEN_PARTS, IonBadge, IonSelect, IonSelectOption, PreferenceRow],
  templateUrl: './user-preferences.page.html',
  styles: `
    .user,
    .version {
      text-align: center;
    }

    .user {
      font-weight: 600;
    }

    ion-spinner {
      width: 20px;
      height: 20px;
    }

    ion-badge,
    ion-spinner,
    ion-icon {
      vertical-align: middle;
    }

    ion-select {
      width: auto;
    }
  `,
})
export class UserPreferencesPage {
  private readonly auth = inject(AuthProvider);
  private readonly basicData = inject(BasicDataProvider);
  private readonly browser = inject(WebBrowser);
  protected readonly community = inject(CommunityProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly rating = inject(RatingProvider);
  private readonly scanner = inject(QrScannerProvider);
  private readonly shareSheet = inject(ShareSheet);
  private readonly speedata = inject(SpeedataScanner);
  private readonly storage = inject(DeviceStorage);
  private readonly view = inject(ChangeDetectorRef);

  protected readonly language = inject(LanguageProvider);
  /**
   * A reference to the session's user and no copy, so changes made to that object show here too.
   */
  protected readonly user = this.auth.preferences.user;
  protected readonly buildDate = settings.build_date;
  protected readonly refreshing = new Action();
  readonly update = new AppUpdate();
  readonly is_android = inject(DeviceInfo).isAndroid;

  /** "false": the camera; "true": the scanner of a Speedata; "idataT1": that of an iData T1. */
  flash_scanner = 'false';

  /**
   * Neither call is awaited, so the page can be drawn with "false" before the stored scanner
   * arrives. The storage may hold a boolean or a string: true becomes "true", and nothing stored
   * becomes "false".
   */
  constructor() {
    void this.update.checkUpdateApp();
    void this.storage
      .get<boolean | string>('flash_scanner')
      .then((stored) => (this.flash_scanner = String(stored ?? false)));
  }

  changeLanguage(): void {
    void this.navigation.openModal('ModalLanguagesPage');
  }

  changePassword(): void {
    void this.navigation.push('UserPreferencesPasswordPage');
  }

  /** A handheld's scanner is tried out first: without it the device goes back to its camera. */
  async toggleFlash(choice: string): Promise<void> {
    // Angular writes a binding when its value differs from the last one drawn. If "false" became
    // "true" and then "false" again with no drawing in between, it would see no change, and the
    // select would go on showing "true".
    this.flash_scanner = choice;
    // Only what was drawn can go back.
    this.view.detectChanges();
    try {
      // Runs before useScanner, so a Speedata that fails to start has not been stored as the
      // choice.
      if (choice === 'true') await this.speedata.start();
      this.useScanner(choice);
      // Here the order is the other way round: the trial goes through the scanner provider, which
      // must know the choice before it scans. Cancelling the trial keeps the choice but skips the
      // toast.
      if (choice === 'idataT1' && (await this.scanner.scan()).cancelled) return;
    } catch (failure) {
      // The user may have chosen another one while this one was waiting for a code.
      if (this.flash_scanner !== choice) return;
      // A timeout falls through to the success toast: the scanner answered to the call, there was
      // just no code in front of it. Any other failure puts the page, the provider and the storage
      // back to the camera.
      if (!(failure instanceof Error && failure.message === 'timeout')) {
        this.useScanner('false');
        void this.dialogCtrl.stdAlert('ERROR', 'DEVICE_DOES_NOT_HAVE_COMPATIBLE_FLASH', 'CLOSE');
        return;
      }
    }
    void this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
  }

  async reloadBD(): Promise<void> {
    await this.refreshing.run(async () => {
      // A rejected call is dealt with here by log and alert, and leaves the result undefined, so
      // neither branch below runs.
      const result = await this.basicData.setBasicData().catch((failure) => {
        console.error('The reply holds no basic data', failure);
        void this.dialogCtrl.stdAlert('ERROR', 'QUERY_FAILED', 'CLOSE');
      });
      // True means that the data is in. Anything else that isn't empty is taken as a failure and
      // thrown, which leaves it to the action.
      if (result === true) void this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
      else if (result) throw result;
    }, 'LOADING');
  }

  async shareApp(): Promise<void> {
    const text = (key: string) => this.dialogCtrl.text(key);
    // The store's address goes by the default language; one without an entry of its own gets the
    // general address.
    const appStore = settings.ios_store_urls[this.language.default] ?? settings.ios_store_url;
    const message = [
      text('ENHANCE_MAINTENANCE_WITH_TARVO'),
      `${text('ANDROID')}: ${settings.android_download_url}`,
      `${text('APPLE')}: ${appStore}`,
    ].join('\n\n');
    await this.shareSheet.open('Tarvo® Mobile 2', message).catch(console.debug);
  }

  rateApp(): void {
    void this.rating.ask(true);
  }

  openMailClient(): void {
    // The subject is encoded because a bare space or "&" would break the address; a space becomes
    // "%20".
    this.browser.openOutside(`mailto:${settings.support_mail}?subject=${encodeURIComponent('Feeback Mobile2')}`);
  }

  openChangelog(): void {
    void this.navigation.push('UserChangelogPage');
  }

  openPrivacyPolicy(): void {
    // Chinese is asked first and covers more than one code, "hk" among them. French has its own
    // page, and all other languages get the English one.
    const language = this.language.isChinese ? 'cn' : this.language.current === 'fr' ? 'fr' : 'en';
    this.browser.open(`${settings.cloud_url}/${language}/privacy`).catch(console.debug);
  }

  openPush(): void {
    void this.navigation.push('UserPreferencesPushPage');
  }

  /** The notification servers of the clouds go by the clouds' own addresses. */
  pushAddress(): string {
    // A session on one of the two clouds gets that cloud's public address. With any other server
    // the node address itself is returned unchanged.
    const { node_url } = this.auth;
    if (node_url === settings.cloud_node_url) return settings.cloud_url;
    return node_url === settings.europe_cloud_node_url ? settings.europe_cloud_url : node_url;
  }

  /**
   * The one place that changes all three holders of the choice, so they can't drift apart. The
   * storage isn't awaited: the page and the provider have the new value at once.
   */
  private useScanner(choice: string): void {
    this.flash_scanner = this.scanner.use_flash = choice;
    void this.storage.set('flash_scanner', choice);
  }
}
