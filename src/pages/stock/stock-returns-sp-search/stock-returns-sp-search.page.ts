import { Component, inject } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { RecordLabel } from '../../../components/record-label';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';
import { pickerList } from '../../pickers/picker-list';
import { ISSUES } from '../issue';
import type { IssuedLinePick } from '../return';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    StockReturnsSpSearchPage: Opening<{ issue_id: number }, IssuedLinePick>;
  }
}

/** Chooses the line of an issue that comes back. */
@Component({
  selector: 'page-stock-returns-sp-search',
  imports: [SCREEN_PARTS, IonBadge, RecordLabel],
  template: `
    <page-header heading="SELECT_A_SPARE_PART" />
    <paged-list noRefresh>
      <ion-item *listRow="let line of spare_parts" button [detail]="false" (click)="getSp(line)">
        <record-label [row]="line">&ngsp;{{ line.specification }}</record-label>
        @if ((line.can_be_return ?? null) !== null) {
          <ion-badge slot="end" color="warning">{{ line.can_be_return | figure }} {{ line.unit }}</ion-badge>
        }
      </ion-item>
    </paged-list>
  `,
})
export class StockReturnsSpSearchPage {
  private readonly navigation = inject(Navigation);

  readonly spare_parts = pickerList<IssuedLinePick>(
    `${ISSUES}/${encodeURIComponent(pageParams<'StockReturnsSpSearchPage'>().issue_id)}/details/`,
    (page, q) => ({ page, q }),
    { offlineWhen: 'failure' },
  );

  constructor() {
    void this.spare_parts.initializeList();
  }

  getSp(line: IssuedLinePick): void {
    void this.navigation.closePage<'StockReturnsSpSearchPage'>(this, line);
  }
}
