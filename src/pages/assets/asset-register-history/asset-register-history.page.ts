import { Component, inject } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';
import { pickerList } from '../../pickers/picker-list';
import { assetPath, AssetWorkRow } from '../asset';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    /** The closed work orders of one family: corrective or preventive. */
    AssetRegisterHistoryPage: Opening<{ asset_code: string; type_type: 'CORR' | 'PREV' }>;
  }
}

/** The closed work orders of an asset, of one kind. */
@Component({
  selector: 'page-asset-register-history',
  imports: [SCREEN_PARTS],
  template: `
    <page-header [heading]="('HISTORY' | translate) + ' ' + asset_code" />
    <paged-list noRefresh>
      <ion-item *listRow="let wo of wos" button [detail]="false" (click)="getItem(wo)">
        <ion-label>
          <h2>{{ wo.id }} {{ wo.name }}</h2>
          @if (wo.time | time; as time) {
            <p>{{ time }}</p>
          }
        </ion-label>
      </ion-item>
    </paged-list>
  `,
})
export class AssetRegisterHistoryPage {
  private readonly navigation = inject(Navigation);
  private readonly params = pageParams<'AssetRegisterHistoryPage'>();

  readonly asset_code = this.params.asset_code;
  readonly wos = pickerList<Omit<AssetWorkRow, 'status'>>(
    `${assetPath(this.asset_code)}/history/`,
    (p, q) => ({ p, type_type: this.params.type_type, q }),
    { offlineWhen: 'networkOnly', lostOnNextPage: 'card' },
  );

  constructor() {
    void this.wos.initializeList();
  }

  getItem(wo: Omit<AssetWorkRow, 'status'>): void {
    void this.navigation.push('WoHistoryPage', { ...wo });
  }
}
