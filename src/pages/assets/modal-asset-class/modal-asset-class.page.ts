import { Component, inject } from '@angular/core';
import { LoadedRecord } from '../../../components/load-state/loaded-record';
import { RecordLabel } from '../../../components/record-label';
import { RecordSection } from '../../../components/record-section/record-section';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import type { CodeName } from '../../../providers/records/code-name';
import { API, EamServer, Items } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import type { FailureCodePick } from '../../work-orders/failure/failure-levels';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    ModalAssetClassPage: Opening<Record<string, never>, FailureCodePick>;
  }
}

interface AssetClassGroup {
  label: string;
  rows: CodeName[];
}

/** Chooses the class of an asset, or none. */
@Component({
  selector: 'page-modal-asset-class',
  imports: [SCREEN_PARTS, RecordLabel, RecordSection],
  template: `
    <page-header heading="CLASS">
      <ion-button (click)="clear()">{{ 'CLEAR' | translate }}</ion-button>
    </page-header>
    <ion-content>
      @for (group of record.value; track group) {
        <record-section [heading]="group.label" [open]="shownGroup === $index" (openChange)="toggleGroup($index)">
          @for (entry of group.rows; track entry.id) {
            <ion-item button [detail]="false" (click)="selectItem(entry)">
              <record-label [row]="entry" />
            </ion-item>
          }
        </record-section>
      } @empty {
        @if (record.value) {
          <p class="notice">{{ 'NO_ENTRIES' | translate }}</p>
        } @else {
          <load-state [of]="record" />
        }
      }
    </ion-content>
  `,
})
export class ModalAssetClassPage {
  private readonly server = inject(EamServer);
  private readonly navigation = inject(Navigation);

  readonly record = new LoadedRecord(async () => {
    const query = { itemsPerPage: 10_000, grouped: '' };
    const options = { query, timeout: 10_000 };
    return (await this.server.get<Items<AssetClassGroup>>(`${API}/admin/asset_classes`, options)).data.items;
  });
  /** The place of the one open group. */
  shownGroup: number | null = null;

  constructor() {
    void this.record.load();
  }

  toggleGroup(group: number): void {
    this.shownGroup = this.shownGroup === group ? null : group;
  }

  selectItem({ id, code, name }: CodeName): void {
    void this.navigation.closePage<'ModalAssetClassPage'>(this, { id, code, name });
  }

  clear(): void {
    void this.navigation.closePage<'ModalAssetClassPage'>(this, { id: '', code: null, name: null });
  }
}
