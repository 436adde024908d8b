import { Component, inject } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Navigation } from '../../../providers/navigation/navigation';
import type { AssetWorkRow } from '../asset';
import { AssetView } from './asset-view';

/** From here on nothing more is to be done. */
const DONE = 6;

/** The work orders and requests of the asset: the open ones in sight, the others a tap away. */
@Component({
  selector: 'asset-work',
  imports: [SCREEN_PARTS],
  templateUrl: './asset-work.html',
  styles: `
    div {
      display: flex;
      align-items: center;
      justify-content: space-between;
      gap: 10px;
      margin-top: 4px;
      color: var(--ion-color-medium);
      font-size: 0.9375rem;
    }
  `,
})
export class AssetWork {
  protected readonly view = inject(AssetView);
  private readonly navigation = inject(Navigation);

  protected get lists() {
    const { wos = [], requests = [] } = this.view.bundle ?? {};
    return [
      {
        section: 'wos' as const,
        kind: 'work_order' as const,
        title: 'WORK_ORDERS',
        all: wos,
        open: (row: AssetWorkRow) => this.openWO(row),
      },
      {
        section: 'requests' as const,
        kind: 'request' as const,
        title: 'REQUESTS',
        all: requests,
        open: (row: AssetWorkRow) => this.openMR(row),
      },
    ].map((list) => {
      const open = list.all.filter(({ status }) => Number(status) < DONE);
      const rows = this.view.isGroupShown(list.section) ? list.all : open;
      return { ...list, rows, rest: list.all.length - open.length };
    });
  }

  openWO(wo: AssetWorkRow): void {
    void this.navigation.push('WoExecutePage', { ...wo });
  }

  openMR(request: AssetWorkRow): void {
    void this.navigation.push('MrViewPage', { ...request });
  }
}
