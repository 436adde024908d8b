import { Component, inject } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import type { FreefieldSelect } from '../../../providers/records/basic-data';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import type { AskedField, ValuePick } from '../../../components/freefields/freefield-input';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    ModalSearchFreefieldPage: Opening<AskedField, ValuePick>;
  }
}

/** Chooses one of a free field's options. */
@Component({
  selector: 'page-modal-search-freefield',
  imports: [SCREEN_PARTS],
  template: `
    <page-header [heading]="freefield.description" />
    <ion-content>
      <ion-list>
        @for (option of selects; track $index) {
          <ion-item button [detail]="false" (click)="getItem(option)">
            <ion-label>
              <h2>{{ option.value }}</h2>
            </ion-label>
          </ion-item>
        } @empty {
          <p class="notice">{{ 'NO_ENTRIES' | translate }}</p>
        }
      </ion-list>
    </ion-content>
  `,
})
export class ModalSearchFreefieldPage {
  private readonly navigation = inject(Navigation);

  readonly freefield = pageParams<'ModalSearchFreefieldPage'>();
  readonly selects = inject(BasicDataProvider).getSelects(this.freefield.name);

  getItem({ value }: FreefieldSelect): void {
    void this.navigation.closePage<'ModalSearchFreefieldPage'>(this, { value });
  }
}
