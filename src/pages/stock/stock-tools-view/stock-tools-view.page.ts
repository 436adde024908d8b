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
import { EamServer } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';
import { RIGHTS } from '../../../providers/records/site-config';
import { assetSave } from '../../assets/asset';
import { openWorkOrder } from '../../work-orders/open-work-order';
import { MovementIcon } from '../movement-icon';
import { lastMovement, LastMovement, loadTool, Tool, ToolBundle, ToolListItem } from '../tool';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    StockToolsViewPage: Opening<ToolListItem>;
  }
}

/** One tool: what it is, who has it, who wants it next; from here it is issued and returned. */
@Component({
  selector: 'page-stock-tools-view',
  imports: [SCREEN_PARTS, HelpComponent, MovementIcon, RecordHead, RecordPicture],
  templateUrl: './stock-tools-view.page.html',
  styleUrl: './stock-tools-view.page.css',
})
export class StockToolsViewPage {
  private readonly server = inject(EamServer);
  private readonly attCtrl = inject(AttachmentProvider);
  private readonly auth = inject(AuthProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly freefields = inject(BasicDataProvider).getFreefields('sp_tool');
  readonly ur_45 = this.auth.getUserRight(RIGHTS.tools);

  readonly tool_to_see = pageParams<'StockToolsViewPage'>();
  readonly record: LoadedRecord<ToolBundle> = new LoadedRecord(
    () => loadTool(this.server, this.tool_to_see.code),
    () => (this.record.value ? assetSave(this.record.value.item) : ''),
  );

  protected readonly lastMovement = lastMovement;

  /** Also brings what the form and the bookings have changed. */
  ionViewWillEnter(): void {
    void this.record.load();
  }

  rows(tool: Tool): ValueRow[] {
    return [
      ['STATUS', tool.status],
      ['STOCK_LOCATION', tool.location],
      ['STORAGE_BIN', tool.asset_ff_1],
      ['MODEL', tool.asset_model],
      ['TOOL_P.SERIAL_NUMBER', tool.asset_serial_number],
      ...freefieldRows(this.freefields, tool),
    ];
  }

  companies(tool: Tool): { label: string; code: string; name: string }[] {
    return [
      { label: 'SUPPLIER', code: tool.supplier_code, name: tool.supplier_name },
      { label: 'MANUFACTURER', code: tool.manufacturer_code, name: tool.manufacturer_name },
    ].filter(({ code }) => code);
  }

  /** For whom the tool is kept, now or later. */
  bookingText({ booking }: ToolBundle): string {
    if (!booking || (Number(booking.booked_now) !== 1 && Number(booking.booked_later) !== 1)) return '';
    return this.dialogCtrl.text('TOOL_HAS_BEEN_BOOKED', {
      employee: booking.employee,
      start: this.auth.convertTime(booking.tool_booking_start_time),
      end: this.auth.convertTime(booking.tool_booking_end_time),
    });
  }

  downloadPicture({ asset_id }: Tool): void {
    void this.attCtrl.downloadPicture(asset_id, 'asset');
  }

  async editTool(): Promise<void> {
    const now = await this.record.latest();
    if (now) await this.navigation.push('StockToolsCreatePage', { asset: now.item });
  }

  openSupplier(supplier_code: string): void {
    void this.navigation.push('PurchaseSuppliersPage', { supplier_code });
  }

  async openBookings({ asset_code }: Tool): Promise<void> {
    if (!(await this.navigation.mayOpen('StockToolsBookingsEditPage'))) return;
    await this.navigation.push('StockToolsBookingsPage', { tool_code: asset_code });
  }

  openWO({ wo_id, wo_status }: LastMovement): void {
    if (wo_status !== undefined) void openWorkOrder(this.navigation, { id: Number(wo_id), status: wo_status });
  }

  async move(page: 'StockToolsIssuePage' | 'StockToolsReturnPage'): Promise<void> {
    const movement = await this.navigation.openModal(page, { tool: this.tool_to_see });
    if (!movement) return;
    // Shows at once; the reading makes the answers void that tell what was before.
    if (this.record.value) this.record.value.movement = movement;
    await this.record.load();
  }
}
