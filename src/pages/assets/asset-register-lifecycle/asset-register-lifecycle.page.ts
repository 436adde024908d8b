import { Component, inject } from '@angular/core';
import { LoadedRecord } from '../../../components/load-state/loaded-record';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { API, codeInPath, Data, EamServer } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';
import { isNoTime } from '../../../providers/server/server-time';
import { RIGHTS } from '../../../providers/records/site-config';
import { Asset, AssetBundle, assetPath, assetSave } from '../asset';

const LABELS = {
  asset_acquisition_date: 'ASSET_P.ACQUISITION_DATE',
  asset_manufacture_date: 'ASSET_P.MANUFACTURE_DATE',
  asset_installation_date: 'ASSET_P.INSTALLATION_DATE',
  asset_service_start_date: 'ASSET_P.SERVICE_START_DATE',
  asset_warranty_date: 'ASSET_P.WARRANTY_DATE',
} as const;
type LifeCycleDate = keyof typeof LABELS;

declare module '../../../providers/navigation/pages' {
  interface Pages {
    AssetRegisterLifecyclePage: Opening<LifeCycle>;
  }
}

type LifeCycle = Pick<Asset, 'asset_id' | 'asset_code' | LifeCycleDate>;

/** The dates in the life of an asset, each saved as soon as it is chosen. */
@Component({
  selector: 'page-asset-register-lifecycle',
  imports: [SCREEN_PARTS],
  template: `
    <page-header heading="ASSET_P.LIFE_CYCLE" />
    <ion-content>
      @if (record.value) {
        <ion-list class="block">
          @for (field of fields; track field) {
            <ion-item [button]="mayEdit" [detail]="false" [disabled]="field in saving" (click)="choose(field)">
              <ion-label>{{ LABELS[field] | translate }}</ion-label>
              <span slot="end" class="value">{{ auth.convertDate(dateOf(field)) }}</span>
              @if (mayEdit) {
                <ion-icon slot="end" name="calendar" size="small" aria-hidden="true" />
              }
            </ion-item>
          }
        </ion-list>
      } @else {
        <load-state [of]="record" />
      }
    </ion-content>
  `,
})
export class AssetRegisterLifecyclePage {
  private readonly server = inject(EamServer);
  protected readonly auth = inject(AuthProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly opened = pageParams<'AssetRegisterLifecyclePage'>();
  private readonly path = assetPath(this.opened.asset_code);
  readonly mayEdit = this.auth.getUserRight(RIGHTS.assets) > 1;

  protected readonly LABELS = LABELS;
  protected readonly fields = Object.keys(LABELS) as LifeCycleDate[];
  /** At first as the asset's own screen has shown it. */
  readonly record = new LoadedRecord<Pick<Asset, LifeCycleDate>>(
    async () => (await this.server.get<Data<AssetBundle>>(this.path)).data.item,
    () => assetSave(this.opened),
  );
  /** The chosen dates that are on their way. */
  protected readonly saving: Partial<Record<LifeCycleDate, string>> = {};

  constructor() {
    this.record.value = this.opened;
    void this.record.load();
  }

  /** "YYYY-MM-DD", or "" for none. */
  protected dateOf(field: LifeCycleDate): string {
    const date = this.saving[field] ?? this.record.value?.[field];
    return isNoTime(date) ? '' : date!;
  }

  async choose(field: LifeCycleDate): Promise<void> {
    if (!this.mayEdit || field in this.saving) return;
    const shown = this.dateOf(field);
    const chosen = await this.navigation.openModal('EngMpReleasePage', {
      mp_next_date: shown || undefined,
      title: this.dialogCtrl.text(LABELS[field]),
      dateOnly: true,
      required: true,
    });
    const value = chosen?.value.slice(0, 10);
    if (!value || value === shown) return;
    this.saving[field] = value;
    const isSaved = await this.record.change({
      send: () => this.server.patch(`${API}/assets/register/${codeInPath(this.opened.asset_code)}`, { field, value }),
      about: (asset) => asset[field],
    });
    delete this.saving[field];
    if (isSaved) void this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
  }
}
