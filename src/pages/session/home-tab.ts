import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonRippleEffect } from '@ionic/angular/ion-ripple-effect';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslatePipe } from '@ngx-translate/core';
import dayjs from 'dayjs';
import { PageHeader } from '../../components/page-header/page-header';
import { WebBrowser } from '../../platform/web-browser';
import { AuthProvider } from '../../providers/auth-provider';
import { DeviceStorage } from '../../providers/device-storage';
import { DialogProvider } from '../../providers/dialog-provider';
import { LanguageProvider } from '../../providers/language-provider';
import { Navigation } from '../../providers/navigation/navigation';
import type { PageName } from '../../providers/navigation/page-name';
import { settings } from '../../settings';

/** One function of an area. */
export interface Tile {
  label: string;
  icon: string;
  /** Whether the user may see it. */
  shown: boolean;
  page: PageName;
  params?: object;
  /** What waits for the user behind the tile; "" or 0 for nothing. */
  badge?: () => string | number;
}

/** The frame of the home tabs: their header, and the tiles that the user may see. */
@Component({
  selector: 'home-tab',
  imports: [IonBadge, IonButton, IonContent, IonIcon, IonRippleEffect, IonToolbar, PageHeader, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.Eager,
  templateUrl: './home-tab.html',
  styleUrl: './home-tab.css',
})
export class HomeTabFrame {
  protected readonly auth = inject(AuthProvider);
  private readonly navigation = inject(Navigation);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly storage = inject(DeviceStorage);
  private readonly browser = inject(WebBrowser);
  private readonly language = inject(LanguageProvider);

  readonly title = input.required<string>();
  readonly tiles = input.required<Tile[]>();

  constructor() {
    void this.decideAboutSurvey();
  }

  get shownTiles(): Tile[] {
    return this.tiles().filter(({ shown }) => shown);
  }

  open({ page, params }: Tile): void {
    void this.navigation.push(page, params);
  }

  admin(): void {
    void this.navigation.push('AdminEmployeeListPage');
  }

  async logout(): Promise<void> {
    const told = await this.dialogCtrl.whileLoading(
      this.auth.logout().then(
        () => true,
        () => false,
      ),
      'LOGGING_OUT',
    );
    await this.navigation.setRoot('LoginPage');
    if (told) await this.dialogCtrl.presentToast('LOG_OUT_SUCCESSFULLY');
  }

  openSurvey(): void {
    void this.browser.open(settings.survey_url);
  }

  hideSurvey(): void {
    this.auth.display_survey = false;
    void this.storage.set('survey_2021', { display_survey: false });
  }

  /** The survey ran for one month, for Chinese users. */
  private async decideAboutSurvey(): Promise<void> {
    if (dayjs().format('YYYY-M') !== '2021-12' || !['cn', 'hk'].includes(this.language.current)) return;
    const stored = await this.storage.get<{ display_survey: boolean }>('survey_2021');
    this.auth.display_survey = stored?.display_survey ?? true;
  }
}
