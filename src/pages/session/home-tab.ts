import { afterNextRender, Component, inject, input } from '@angular/core';
import { IonRippleEffect } from '@ionic/angular/ion-ripple-effect';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import dayjs from 'dayjs';
import { SCREEN_PARTS } from '../../components/screen-parts';
import { SignsOut } from '../../components/signs-out';
import { WebBrowser } from '../../platform/web-browser';
import { AuthProvider } from '../../providers/session/auth-provider';
import { CommunityProvider } from '../../providers/session/community-provider';
import { DeviceStorage } from '../../providers/device-storage';
import { LanguageProvider } from '../../providers/language-provider';
import { Navigation } from '../../providers/navigation/navigation';
import type { Destination } from '../../providers/navigation/pages';
import { settings } from '../../settings';

/** One function of an area. */
export type Tile = Destination & {
  label: string;
  icon: string;
  /** Whether the user may see it. */
  shown: boolean;
  /** How many records behind the tile wait for the user, and how many there are; undefined where nobody counts. */
  waiting?: () => number | undefined;
  total?: () => number | undefined;
};

/** The frame of the home tabs: their header, and the tiles that the user may see. */
@Component({
  selector: 'home-tab',
  imports: [SCREEN_PARTS, IonRippleEffect, IonToolbar, SignsOut],
  templateUrl: './home-tab.html',
  styleUrl: './home-tab.css',
})
export class HomeTabFrame {
  protected readonly auth = inject(AuthProvider);
  protected readonly community = inject(CommunityProvider);
  private readonly navigation = inject(Navigation);
  private readonly storage = inject(DeviceStorage);
  private readonly browser = inject(WebBrowser);
  protected readonly language = inject(LanguageProvider);

  readonly heading = input.required<string>();
  readonly tiles = input.required<Tile[]>();

  constructor() {
    void this.decideAboutSurvey();
    afterNextRender(() => void this.navigation.prepare(this.shownTiles.map(({ page }) => page)));
  }

  get shownTiles(): Tile[] {
    return this.tiles().filter(({ shown }) => shown);
  }

  /** What waits, and all that there is, as far as they are counted; nothing where there is nothing. */
  protected countsOf({ waiting, total }: Tile): number[] {
    const counts = [waiting?.(), total?.()].filter((count) => count != null);
    return counts.at(-1) ? counts : [];
  }

  open(tile: Tile): void {
    void this.navigation.open(tile);
  }

  admin(): void {
    void this.navigation.push('AdminEmployeeListPage');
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
    if (dayjs().format('YYYY-M') !== '2021-12' || !this.language.isChinese) return;
    const stored = await this.storage.get<{ display_survey: boolean }>('survey_2021');
    this.auth.display_survey = stored?.display_survey ?? true;
  }
}
