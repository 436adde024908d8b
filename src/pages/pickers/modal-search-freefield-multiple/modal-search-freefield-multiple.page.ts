import { Component, inject } from '@angular/core';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import type { FreefieldSelect } from '../../../providers/records/basic-data';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import type { AskedField, ValuePick } from '../../../components/freefields/freefield-input';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    ModalSearchFreefieldMultiplePage: Opening<Params, ValuePick<string[]>>;
  }
}

interface Params {
  freefield: AskedField;
  /** The field's text: the chosen values, separated by commas. */
  results: string | null;
}

/** Chooses any number of a free field's options. */
@Component({
  selector: 'page-modal-search-freefield-multiple',
  imports: [SCREEN_PARTS, IonCheckbox],
  template: `
    <page-header [heading]="freefield.description" />
    <ion-content>
      <ion-list>
        @for (option of selects; track $index) {
          <ion-item>
            <ion-checkbox
              labelPlacement="end"
              justify="start"
              [checked]="isChecked(option.value)"
              (ionChange)="getItem(option)"
            >
              {{ option.value }}
            </ion-checkbox>
          </ion-item>
        } @empty {
          <p class="notice">{{ 'NO_ENTRIES' | translate }}</p>
        }
      </ion-list>
    </ion-content>
    <form-footer (save)="save()" />
  `,
})
export class ModalSearchFreefieldMultiplePage {
  private readonly navigation = inject(Navigation);
  private readonly params = pageParams<'ModalSearchFreefieldMultiplePage'>();

  readonly freefield = this.params.freefield;
  readonly selects = inject(BasicDataProvider).getSelects(this.freefield.name);
  /** In the order of choice; values that are no options any more stay. */
  results = (this.params.results ?? '').split(',');

  isChecked(value: string): boolean {
    return this.results.includes(value);
  }

  getItem({ value }: FreefieldSelect): void {
    this.results = this.isChecked(value) ? this.results.filter((chosen) => chosen !== value) : [...this.results, value];
  }

  save(): void {
    void this.navigation.closePage<'ModalSearchFreefieldMultiplePage'>(this, { value: this.results.filter(Boolean) });
  }
}
