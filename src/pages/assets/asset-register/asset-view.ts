import { inject, Injectable } from '@angular/core';
import { LoadedRecord } from '../../../components/load-state/loaded-record';
import { Data, EamServer } from '../../../providers/server/eam-server';
import { pageParams } from '../../../providers/navigation/open-page';
import { Asset, AssetBundle, assetPath, assetSave } from '../asset';

/** The sections of which one at a time is open. */
export type Section =
  'characteristics' | 'parameters' | 'bom' | 'documents' | 'attachments' | 'mps' | 'requests' | 'wos';

/** The asset on the screen, with what is linked to it. Each view has its own. */
@Injectable()
export class AssetView {
  private readonly server = inject(EamServer);
  private readonly opened = pageParams<'AssetRegisterPage'>();

  readonly record = new LoadedRecord(
    async () => {
      const code = this.asset?.asset_code ?? this.opened.code ?? this.opened.asset_code ?? '';
      const { data } = await this.server.get<Data<AssetBundle>>(assetPath(code));
      this.have_calibrations ||= Number(data.calibrations) === 1;
      return data;
    },
    () => (this.asset ? assetSave(this.asset) : ''),
  );
  shownGroup?: Section;
  /** Once there were any, the way to them stays. */
  have_calibrations = false;

  /** With what is linked to it; unset until a load has succeeded. */
  get bundle(): AssetBundle | undefined {
    return this.record.value;
  }

  get asset(): Asset | undefined {
    return this.bundle?.item;
  }

  isGroupShown(section: Section): boolean {
    return this.shownGroup === section;
  }

  toggleGroup(section: Section): void {
    this.shownGroup = this.isGroupShown(section) ? undefined : section;
  }
}
