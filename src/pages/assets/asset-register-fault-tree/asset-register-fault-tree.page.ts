import { Component, inject, viewChild } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { IonContent } from '@ionic/angular/ion-content';
import { IonToggle } from '@ionic/angular/ion-toggle';
import { RecordLabel } from '../../../components/record-label';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';
import { FaultTree, FaultTreeAsset, FaultTreeWorkOrder } from './fault-tree';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    AssetRegisterFaultTreePage: Opening<FaultTreeAsset>;
  }
}

/** What has failed on an asset, or on its like, and what helped: each tap leads one step closer to the work orders. */
@Component({
  selector: 'page-asset-register-fault-tree',
  imports: [SCREEN_PARTS, IonBadge, IonToggle, RecordLabel],
  templateUrl: './asset-register-fault-tree.page.html',
  styles: `
    .open {
      --color: var(--ion-color-danger);
    }

    .open::part(native) {
      box-shadow: inset 4px 0 var(--ion-color-danger);
    }
  `,
})
export class AssetRegisterFaultTreePage {
  private readonly navigation = inject(Navigation);
  private readonly content = viewChild.required(IonContent);

  readonly asset = pageParams<'AssetRegisterFaultTreePage'>();
  readonly tree = new FaultTree(this.asset);
  protected readonly sames = [
    { name: 'model', label: 'MODEL', value: this.asset.asset_model },
    { name: 'class', label: 'CLASS', value: this.asset.asset_class },
    { name: 'type', label: 'TYPE', value: this.asset.asset_type },
  ] as const;

  constructor() {
    void this.tree.load();
  }

  async open(...node: Parameters<FaultTree['open']>): Promise<void> {
    await this.tree.open(...node);
    if (this.tree.busy || this.tree.failure) return;
    // The new rows are drawn first.
    setTimeout(() => void this.content().scrollToBottom(300), 100);
  }

  openHistoryWO(wo: FaultTreeWorkOrder): void {
    void this.navigation.push('WoHistoryPage', { ...wo });
  }
}
