import { inject, Injectable } from '@angular/core';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Data, EamServer } from '../../../providers/eam-server';
import { isOffline, RequestFailure } from '../../../providers/request-failure';
import { RunningSaves } from '../../../providers/running-saves';
import { Asset, AssetBundle, assetPath } from '../asset';

/** The sections of which one at a time is open. */
export type Section =
  'characteristics' | 'parameters' | 'bom' | 'documents' | 'attachments' | 'mps' | 'requests' | 'wos';

/** The asset on the screen, with what is linked to it. Each view has its own. */
@Injectable()
export class AssetView {
  private readonly server = inject(EamServer);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly saves = inject(RunningSaves);

  /** Unset until a load has succeeded. */
  bundle?: AssetBundle;
  have_calibrations = false;
  shownGroup?: Section;
  /** Why there is nothing to show. */
  failure = '';
  /** The answers of earlier loads are void: they may come late, and tell what was before an edit. */
  private current = 0;

  get asset(): Asset | undefined {
    return this.bundle?.item;
  }

  /** What is shown stays until the answer is there, and when none comes. */
  async getAsset(code: string): Promise<void> {
    const current = ++this.current;
    this.failure = '';
    try {
      const { data } = await this.server.get<Data<AssetBundle>>(assetPath(code));
      if (current !== this.current) return;
      this.bundle = data;
      this.have_calibrations ||= Number(data.calibrations) === 1;
      // The form may have been left while it was still saving.
      const isOld = await this.saves.ended(`asset ${data.item.asset_id}`);
      if (isOld && current === this.current) await this.getAsset(code);
    } catch (failure) {
      if (current !== this.current) return;
      this.dialogCtrl.handle_error(failure);
      const known = failure instanceof RequestFailure ? failure : {};
      this.failure = isOffline(failure) ? 'NO_NETWORK' : this.dialogCtrl.errorText(known);
    }
  }

  isGroupShown(section: Section): boolean {
    return this.shownGroup === section;
  }

  toggleGroup(section: Section): void {
    this.shownGroup = this.isGroupShown(section) ? undefined : section;
  }
}
