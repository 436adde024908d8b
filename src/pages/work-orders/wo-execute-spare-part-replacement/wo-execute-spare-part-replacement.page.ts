import { Component, inject } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import { pickerList } from '../../pickers/picker-list';
import { replacementsOf, ReplacementSubject, SpReplacement } from '../sp-replacement';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    WoExecuteSparePartReplacementPage: Opening<ReplacementSubject>;
  }
}

/** When a spare part was replaced on the asset of a work order. */
@Component({
  selector: 'page-wo-execute-spare-part-replacement',
  imports: [SCREEN_PARTS],
  template: `
    <page-header heading="ASSET_P.REPLACEMENT">
      <ion-button [attr.aria-label]="'ADD' | translate" (click)="createItem()">
        <ion-icon slot="icon-only" name="add" aria-hidden="true" />
      </ion-button>
    </page-header>
    <paged-list noSearch>
      <ion-item *listRow="let item of items" button (click)="openItem(item)">
        <ion-label>
          {{ item.asset_code }} {{ item.asset_name }}
          <p>{{ item.replacement_sp_time | time }}</p>
          <p>{{ item.supplier_code }} {{ item.supplier_name }}</p>
        </ion-label>
      </ion-item>
    </paged-list>
  `,
})
export class WoExecuteSparePartReplacementPage {
  private readonly navigation = inject(Navigation);
  private readonly subject = pageParams<'WoExecuteSparePartReplacementPage'>();

  readonly items = pickerList<SpReplacement>(replacementsOf(this.subject), () => ({}), {
    onePage: true,
    offlineWhen: 'failure',
    lostOnRefresh: 'card',
  });

  /** Also on the way back from the form. */
  ionViewWillEnter(): void {
    void this.items.initializeList();
  }

  createItem(): void {
    void this.navigation.push('ModalSpReplacementDetailsPage', { ...this.subject });
  }

  openItem(item: SpReplacement): void {
    void this.navigation.push('ModalSpReplacementDetailsPage', item);
  }
}
