/*
 * Shows a mould with its data, its companies and the machine it is on, and leads to the form that
 * starts, edits or ends a use. The record is loaded at each entering through getAsset, which
 * closes the page if the server knows no such mould. The server's several ways of saying "no use"
 * are reduced to undefined in useOf, and modalUsedIn relies on that when it compares the wanted
 * action with the latest state.
 */
import { Component, inject } from '@angular/core';
import { HelpComponent } from '../../../components/help/help.component';
import { LoadedRecord } from '../../../components/load-state/loaded-record';
import { RecordHead } from '../../../components/record-head';
import { RecordPicture } from '../../../components/record-picture/record-picture';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { freefieldRows, ValueRow } from '../../../components/value-rows';
import { AttachmentProvider } from '../../../providers/records/attachment-provider';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Data, EamServer } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';
import { refusedWith } from '../../../providers/server/request-failure';
import { RIGHTS } from '../../../providers/records/site-config';
import { Mould, mouldPath, mouldSave, MouldUse, UseAction } from '../mould';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    AssetMouldPage: Opening<{ code: string }>;
  }
}

interface MouldBundle {
  item: Mould;
  /** Absent or empty while the mould is on no machine. */
  used_in?: MouldUse | null;
}

/** A mould, and the machine that it is mounted on. */
@Component({
  selector: 'page-asset-mould',
  imports: [SCREEN_PARTS, HelpComponent, RecordHead, RecordPicture],
  templateUrl: './asset-mould.page.html',
})
export class AssetMouldPage {
  private readonly server = inject(EamServer);
  private readonly attCtrl = inject(AttachmentProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  /**
   * Read once while the page is created; rows then uses the same definitions for each drawing.
   */
  private readonly freefields = inject(BasicDataProvider).getFreefields('moulds');
  readonly code = pageParams<'AssetMouldPage'>().code;
  /**
   * Seeing the page takes no more than a right of 1, using the mould takes 2 or more.
   */
  readonly mayUse = inject(AuthProvider).getUserRight(RIGHTS.moulds) > 1;

  /**
   * The loader is passed as a function, so nothing is requested until load is called by the hook
   * below.
   */
  readonly record = new LoadedRecord(
    () => this.getAsset(),
    () => mouldSave(this.code),
  );

  /** Also brings what the form has saved. */
  ionViewWillEnter(): void {
    void this.record.load();
  }

  /**
   * The loose comparison catches null and undefined alike: no used_in, a null one, and one whose
   * used_in_id is null all give undefined. An id of 0 would still count as a use.
   */
  protected useOf({ used_in }: MouldBundle): MouldUse | undefined {
    return used_in?.used_in_id == null ? undefined : used_in;
  }

  protected rows(mould: Mould): ValueRow[] {
    return [
      ['STATUS', mould.status],
      ['STOCK_LOCATION', mould.location],
      ['STORAGE_BIN', mould.asset_ff_1],
      ['MODEL', mould.asset_model],
      ['SERIAL_NUMBER', mould.asset_serial_number],
      ...freefieldRows(this.freefields, mould),
    ];
  }

  /** Both are kept in the register of suppliers. */
  protected companies(mould: Mould): { label: string; code: string; name: string }[] {
    // The filter drops a company without a code, since the code is what openSupplier needs. A
    // mould with an empty supplier_code and a manufacturer thus gives one entry.
    return [
      { label: 'SUPPLIER', code: mould.supplier_code, name: mould.supplier_name },
      { label: 'MANUFACTURER', code: mould.manufacturer_code, name: mould.manufacturer_name },
    ].filter(({ code }) => code);
  }

  openSupplier(supplier_code: string): void {
    void this.navigation.push('PurchaseSuppliersPage', { supplier_code });
  }

  downloadPicture({ asset_id }: Mould): void {
    void this.attCtrl.downloadPicture(asset_id, 'asset');
  }

  openHistory({ asset_code }: Mould): void {
    void this.navigation.push('AssetMouldHistoryPage', { asset_code });
  }

  async modalUsedIn(action: UseAction): Promise<void> {
    // Asks for the latest state and not for what is on the screen, as someone else may have
    // started or ended the use meanwhile.
    const known = await this.record.latest();
    const used_in = known && this.useOf(known);
    // Who hasn't seen the last change yet may want what is no longer to be done.
    if (!known || (action === 'start') === !!used_in) return;
    // Passes on the code from the loaded record along with the use, which is undefined when a new
    // one is started.
    await this.navigation.push('AssetUsedInPage', { asset_code: known.item.asset_code, action, used_in });
  }

  private async getAsset(): Promise<MouldBundle> {
    try {
      return (await this.server.get<Data<MouldBundle>>(mouldPath(this.code))).data;
    } catch (failure) {
      // A label may name what is no mould.
      if (refusedWith(failure, 404)) {
        // With nothing loaded yet the alert is raised here. Once a record is there, a second alert
        // would come on top of the one the failed reload brings.
        if (!this.record.value) this.dialogCtrl.handle_error(failure);
        void this.navigation.closePage(this);
      }
      // Thrown on even after closing, so that the record counts the loading as failed and takes no
      // value from it.
      throw failure;
    }
  }
}
