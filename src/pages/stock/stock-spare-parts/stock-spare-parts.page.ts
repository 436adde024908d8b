import { Component, inject } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { AttachmentList } from '../../../components/attachments/attachment-list';
import { FigurePipe } from '../../../components/figure.pipe';
import { LoadedRecord } from '../../../components/load-state/loaded-record';
import { RecordHead } from '../../../components/record-head';
import { RecordPicture } from '../../../components/record-picture/record-picture';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { freefieldRows, ValueRow } from '../../../components/value-rows';
import { AttachmentProvider } from '../../../providers/records/attachment-provider';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import type { Either, Opening } from '../../../providers/navigation/pages';
import { CONFIG, RIGHTS } from '../../../providers/records/site-config';
import {
  SparePart,
  SparePartData,
  SparePartTransaction,
  SpDataProvider,
} from '../../../providers/records/sp-data-provider';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    StockSparePartsPage: Opening<Either<{ code: string }, { sp_code: string }>>;
  }
}

type DocumentPage =
  'StockReceiptsCreatePage' | 'StockIssuesCreatePage' | 'StockReturnsCreatePage' | 'StockAdjustmentsCreatePage';

/** The documents that move spare parts, and the right that shows them. */
const DOCUMENTS = new Map<string, { page: DocumentPage; right: number }>([
  ['RECEIPT', { page: 'StockReceiptsCreatePage', right: RIGHTS.receipts }],
  ['ISSUE', { page: 'StockIssuesCreatePage', right: RIGHTS.issues }],
  ['RETURN', { page: 'StockReturnsCreatePage', right: RIGHTS.returns }],
  ['ADJUSTMENT', { page: 'StockAdjustmentsCreatePage', right: RIGHTS.adjustments }],
]);

/** One spare part: what it is, where it lies, and what moved it. */
@Component({
  selector: 'page-stock-spare-parts',
  imports: [SCREEN_PARTS, AttachmentList, IonBadge, RecordHead, RecordPicture],
  providers: [FigurePipe],
  templateUrl: './stock-spare-parts.page.html',
})
export class StockSparePartsPage {
  private readonly spCtrl = inject(SpDataProvider);
  private readonly attCtrl = inject(AttachmentProvider);
  private readonly basicCtrl = inject(BasicDataProvider);
  private readonly figure = inject(FigurePipe);
  private readonly navigation = inject(Navigation);
  private readonly auth = inject(AuthProvider);
  private readonly opened = pageParams<'StockSparePartsPage'>();
  readonly ur_14 = this.auth.getUserRight(RIGHTS.spare_parts);
  readonly ur_32 = this.auth.getUserRight(RIGHTS.requisitions);
  readonly hasStocks = Number(this.basicCtrl.config(CONFIG.several_stocks)) > 0;

  readonly record: LoadedRecord<SparePartData> = new LoadedRecord(
    () => this.spCtrl.getSpData(String(this.opened.sp_code ?? this.opened.code)),
    () => `sp ${this.record.value?.item.sp_id}`,
  );

  /** Also brings what the form has changed. */
  ionViewWillEnter(): void {
    void this.record.load();
  }

  protected rows(sp: SparePart): ValueRow[] {
    return [
      ['SPARE_PART_CODE', sp.sp_code],
      ['SPECIFICATIONS', sp.sp_specification],
      ['STOCK_LOCATION', ...(this.hasStocks ? [] : [sp.stock_code, sp.stock_name])],
      ['STORAGE_BIN', sp.sp_storage_bin],
      ...this.quantityRows(sp),
      ['CATEGORY', sp.sp_category_code, sp.sp_category_name],
      ['CLASS', sp.sp_class_code, sp.sp_class_name],
      ['CLASSIFICATION', sp.sp_classification_code, sp.sp_classification_name],
      ...freefieldRows(this.basicCtrl.getFreefields('sp_list'), sp),
    ];
  }

  async editSP(): Promise<void> {
    const now = await this.record.latest();
    if (now) await this.navigation.push('StockSparePartsCreatePage', { sp: now.item, attachments: now.attachments });
  }

  createSp(): void {
    void this.navigation.push('StockSparePartsCreatePage');
  }

  downloadPicture({ sp_id }: SparePart): void {
    if (sp_id) void this.attCtrl.downloadPicture(sp_id, 'sp');
  }

  /** The part runs out: its requisition begins with it. */
  async newRequisition(): Promise<void> {
    const now = await this.record.latest();
    if (!now) return;
    const { sp_code, sp_name, sp_specification, sp_storage_bin = '', sp_unit } = now.item;
    const part = { sp_code, sp_name, sp_specification, sp_storage_bin, sp_unit };
    await this.navigation.push('PurchaseRequisitionsCreatePage', { part });
  }

  /** Where the transaction's document is shown; nowhere for those who have no right to see it. */
  protected documentPage({ type }: SparePartTransaction): DocumentPage | undefined {
    const document = DOCUMENTS.get(type);
    return document && this.auth.getUserRight(document.right) > 0 ? document.page : undefined;
  }

  showTransaction(transaction: SparePartTransaction): void {
    const page = this.documentPage(transaction);
    if (page) void this.navigation.push(page, transaction);
  }

  /** A unit alone is no quantity. */
  private quantityRows(sp: SparePart): ValueRow[] {
    const quantities = [
      ['CURRENT_QUANTITY', sp.sp_current_quantity],
      ['MINIMUM_QUANTITY', sp.sp_minimum_quantity],
      ['MAXIMUM_QUANTITY', sp.sp_maximum_quantity],
    ] as const;
    return quantities
      .filter(([, quantity]) => quantity != null)
      .map(([label, quantity]) => [label, this.figure.transform(quantity), sp.sp_unit]);
  }
}
