import { Component, inject } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Action } from '../../../providers/action';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { API, codeInPath, EamServer } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';
import { isNoTime } from '../../../providers/server/server-time';
import { RIGHTS } from '../../../providers/records/site-config';
import type { Asset } from '../asset';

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
    AssetRegisterLifecyclePage: Opening<Pick<Asset, 'asset_code' | LifeCycleDate>>;
  }
}

interface DateRow {
  field: LifeCycleDate;
  label: string;
  /** "YYYY-MM-DD", or "" for none. */
  date: string;
  saving: Action;
}

/** The dates in the life of an asset, each saved as soon as it is chosen. */
@Component({
  selector: 'page-asset-register-lifecycle',
  imports: [SCREEN_PARTS],
  template: `
    <page-header heading="ASSET_P.LIFE_CYCLE" />
    <ion-content>
      <ion-list class="block">
        @for (row of rows; track row.field) {
          <ion-item [button]="mayEdit" [detail]="false" [disabled]="row.saving.busy" (click)="choose(row)">
            <ion-label>{{ row.label | translate }}</ion-label>
            <span slot="end" class="value">{{ auth.convertDate(row.date) }}</span>
            @if (mayEdit) {
              <ion-icon slot="end" name="calendar" size="small" aria-hidden="true" />
            }
          </ion-item>
        }
      </ion-list>
    </ion-content>
  `,
})
export class AssetRegisterLifecyclePage {
  private readonly server = inject(EamServer);
  protected readonly auth = inject(AuthProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly asset = pageParams<'AssetRegisterLifecyclePage'>();
  readonly mayEdit = this.auth.getUserRight(RIGHTS.assets) > 1;

  readonly rows = (Object.keys(LABELS) as LifeCycleDate[]).map((field): DateRow => {
    const date = this.asset[field];
    return { field, label: LABELS[field], date: isNoTime(date) ? '' : date, saving: new Action() };
  });

  async choose(row: DateRow): Promise<void> {
    if (!this.mayEdit || row.saving.busy) return;
    const saved = row.date;
    const chosen = await this.navigation.openModal('EngMpReleasePage', {
      mp_next_date: saved || undefined,
      title: this.dialogCtrl.text(row.label),
      dateOnly: true,
      required: true,
    });
    const date = chosen?.value.slice(0, 10);
    if (!date || date === saved) return;
    row.date = date;
    const isSaved = await row.saving.run(() => this.patchItem(row.field, date));
    if (isSaved) void this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
    else row.date = saved;
  }

  private async patchItem(field: LifeCycleDate, value: string): Promise<true> {
    const path = `${API}/assets/register/${codeInPath(this.asset.asset_code)}`;
    await this.server.patch(path, { field, value });
    return true;
  }
}
