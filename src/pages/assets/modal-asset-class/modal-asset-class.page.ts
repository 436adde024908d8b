import { Component, inject } from '@angular/core';
import { RecordLabel } from '../../../components/record-label';
import { RecordSection } from '../../../components/record-section/record-section';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Action } from '../../../providers/action';
import type { CodeName } from '../../../providers/code-name';
import { API, EamServer, Items } from '../../../providers/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import type { FailureCodePick } from '../../work-orders/failure-levels';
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
    <page-header title="CLASS">
      <ion-button (click)="clear()">{{ 'CLEAR' | translate }}</ion-button>
    </page-header>
    <ion-content>
      @if (loading.busy) {
        <div class="notice"><ion-spinner /></div>
      }
      @for (group of items; track group) {
        <record-section [title]="group.label" [open]="shownGroup === $index" (openChange)="toggleGroup($index)">
          @for (entry of group.rows; track entry.id) {
            <ion-item button [detail]="false" (click)="selectItem(entry)">
              <record-label [row]="entry" />
            </ion-item>
          }
        </record-section>
      }
    </ion-content>
  `,
})
export class ModalAssetClassPage {
  private readonly server = inject(EamServer);
  private readonly navigation = inject(Navigation);
  protected readonly loading = new Action();

  items: AssetClassGroup[] = [];
  /** The place of the one open group. */
  shownGroup: number | null = null;

  constructor() {
    void this.loading.run(async () => {
      const query = { itemsPerPage: 10_000, grouped: '' };
      const { data } = await this.server.get<Items<AssetClassGroup>>(`${API}/admin/asset_classes`, {
        query,
        timeout: 10_000,
      });
      this.items = data.items;
    });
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
