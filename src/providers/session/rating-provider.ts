import { inject, Injectable } from '@angular/core';
import { AppRating } from '../../platform/app-rating';
import { settings } from '../../settings';
import { LanguageProvider } from '../language-provider';

/** Asks the user for a rating in the app store, in the language with which the app started. */
@Injectable({ providedIn: 'root' })
export class RatingProvider {
  private readonly rating = inject(AppRating);
  private readonly language = inject(LanguageProvider);

  /** After ten uses, or at once when the user wants it. */
  async ask(force = false): Promise<void> {
    const language = { cn: 'zh-Hans', hk: 'zh-TW', fr: 'fr' }[this.language.default] ?? 'en';
    try {
      await this.rating.prompt({
        language,
        appName: 'Tarvo',
        iosAppId: settings.ios_app_id,
        androidStoreUrl: `market://details?id=${settings.android_package_id}`,
        usesUntilPrompt: 10,
        force,
      });
    } catch (failure) {
      console.debug('No rating prompt', failure);
    }
  }
}
