import { Component, inject } from '@angular/core';
import { LoadedRecord } from '../../../components/load-state/loaded-record';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { API, EamServer, Items } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    ModalAssetTypePage: Opening<{ class_id: number | string | null }, { id: number | ''; type: string | null }>;
  }
}

interface AssetTypeRow {
  asset_type_id: number;
  type: string;
}

/** Chooses the type of an asset among those of its class, or none. */
@Component({
  selector: 'page-modal-asset-type',
  imports: [SCREEN_PARTS],
  template: `
    <page-header heading="TYPE">
      <ion-button (click)="clear()">{{ 'CLEAR' | translate }}</ion-button>
    </page-header>
    <ion-content>
      @if (record.value?.length) {
        <ion-list>
          @for (row of record.value; track row.asset_type_id) {
            <ion-item button [detail]="false" (click)="getItem(row)">
              <ion-label>{{ row.type }}</ion-label>
            </ion-item>
          }
        </ion-list>
      } @else if (record.value) {
        <p class="notice">{{ (class_id ? 'NO_ENTRIES' : 'CHOOSE_CLASS_FIRST') | translate }}</p>
      } @else {
        <load-state [of]="record" />
      }
    </ion-content>
  `,
})
export class ModalAssetTypePage {
  private readonly server = inject(EamServer);
  private readonly navigation = inject(Navigation);
  protected readonly class_id = pageParams<'ModalAssetTypePage'>().class_id;

  readonly record = new LoadedRecord(async () => {
    const query = { itemsPerPage: 10_000, class_id: this.class_id ?? '' };
    const options = { query, timeout: 10_000 };
    return (await this.server.get<Items<AssetTypeRow>>(`${API}/admin/asset_types`, options)).data.items;
  });

  constructor() {
    void this.record.load();
  }

  getItem({ asset_type_id, type }: AssetTypeRow): void {
    void this.navigation.closePage<'ModalAssetTypePage'>(this, { id: asset_type_id, type });
  }

  clear(): void {
    void this.navigation.closePage<'ModalAssetTypePage'>(this, { id: '', type: null });
  }
}
