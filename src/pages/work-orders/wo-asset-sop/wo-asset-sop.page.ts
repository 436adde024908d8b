import { Component, inject } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { API, codeInPath } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import { pickerList } from '../../pickers/picker-list';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    WoAssetSopPage: Opening<{ asset_code: string; after_sop: 0 | 1 }, AssetSopPlan>;
  }
}

interface AssetSopPlan {
  mp_code: string;
  mp_name: string;
  /** 0 comes before the work order, 1 after it. */
  asset_sop_after_wo: number | string;
  asset_sop_remark: string;
}

/** Chooses one of the procedures that an asset asks for before or after work on it. */
@Component({
  selector: 'page-wo-asset-sop',
  imports: [SCREEN_PARTS, IonBadge],
  template: `
    <page-header heading="SOP" />
    <paged-list noSearch>
      <ion-item *listRow="let plan of plans" button [detail]="false" (click)="getItem(plan)">
        <ion-label>
          {{ plan.mp_code }} {{ plan.mp_name }}
          <p>{{ plan.asset_sop_remark }}</p>
        </ion-label>
        @if (badges[+plan.asset_sop_after_wo]; as badge) {
          <ion-badge slot="end" [color]="badge.color">{{ badge.text | translate }}</ion-badge>
        }
      </ion-item>
    </paged-list>
  `,
})
export class WoAssetSopPage {
  private readonly navigation = inject(Navigation);
  private readonly params = pageParams<'WoAssetSopPage'>();

  protected readonly badges = [
    { text: 'ASSET_P.SOP_BEFORE_WO', color: 'primary' },
    { text: 'ASSET_P.SOP_AFTER_WO', color: 'secondary' },
  ];
  readonly plans = pickerList<AssetSopPlan>(
    `${API}/assets/register/${codeInPath(this.params.asset_code ?? '')}/details/sop`,
    () => ({ after_sop: this.params.after_sop }),
    { onePage: true, lostOnRefresh: 'card' },
  );

  constructor() {
    void this.plans.initializeList();
  }

  getItem(plan: AssetSopPlan): void {
    void this.navigation.closePage<'WoAssetSopPage'>(this, plan);
  }
}
