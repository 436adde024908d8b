import { Component, inject } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { LanguageProvider } from '../../../providers/language-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    ModalLanguagesPage: Opening;
  }
}

/** Each language names itself: whoever can't read the current one finds theirs all the same. */
const LANGUAGES = [
  { code: 'cn', name: '简体中文' },
  { code: 'hk', name: '繁體中文' },
  { code: 'th', name: 'ภาษาไทย' },
  { code: 'vi', name: 'Tiếng Việt' },
  { code: 'en', name: 'English' },
  { code: 'fr', name: 'Français' },
  { code: 'de', name: 'Deutsch' },
];

/** The choice of the app's language. */
@Component({
  selector: 'page-modal-languages',
  imports: [SCREEN_PARTS],
  template: `
    <page-header heading="EMPLOYEE_P.CHOOSE_LANGUAGE" />
    <ion-content>
      <ion-list class="block">
        @for (language of languages; track language.code) {
          <ion-item button detail="false" [lines]="$last ? 'none' : 'inset'" (click)="setLanguage(language.code)">
            <ion-label>{{ language.name }}</ion-label>
          </ion-item>
        }
      </ion-list>
    </ion-content>
  `,
})
export class ModalLanguagesPage {
  private readonly language = inject(LanguageProvider);
  private readonly navigation = inject(Navigation);

  readonly languages = LANGUAGES;

  async setLanguage(code: string): Promise<void> {
    try {
      await this.language.choose(code);
    } catch (failure) {
      console.debug('The language could not be loaded', failure);
    }
    await this.navigation.closePage(this);
  }
}
