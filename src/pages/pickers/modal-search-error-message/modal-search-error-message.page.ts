import { Component, inject } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Navigation } from '../../../providers/navigation/navigation';
import { ERROR_MESSAGES } from '../../engineering/error-message';
import { ErrorMessagePick } from '../picks';
import { pickerList } from '../picker-list';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    ModalSearchErrorMessagePage: Opening<Record<string, never>, ErrorMessagePick>;
  }
}

/** Chooses an error message of the catalogue, or names a new one. */
@Component({
  selector: 'page-modal-search-error-message',
  imports: [SCREEN_PARTS, IonBadge],
  templateUrl: './modal-search-error-message.page.html',
})
export class ModalSearchErrorMessagePage {
  private readonly navigation = inject(Navigation);

  readonly items = pickerList<ErrorMessagePick>(ERROR_MESSAGES, (p, q) => ({ p, q }), { offlineWhen: 'networkOnly' });

  /** What a new message would say: the search is half a second behind. */
  protected typed = '';

  constructor() {
    void this.items.initializeList();
  }

  getItem({ id, name }: ErrorMessagePick): void {
    void this.navigation.closePage<'ModalSearchErrorMessagePage'>(this, { id, name });
  }
}
