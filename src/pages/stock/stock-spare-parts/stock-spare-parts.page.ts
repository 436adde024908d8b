import { Component, inject } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { AttachmentList } from '../../../components/attachments/attachment-list';
import { RecordPicture } from '../../../components/record-picture/record-picture';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Action } from '../../../providers/action';
import type { Attachment } from '../../../providers/attachment';
import { AttachmentProvider } from '../../../providers/attachment-provider';
import { AuthProvider } from '../../../providers/auth-provider';
import { BasicDataProvider } from '../../../providers/basic-data-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import type { PageName } from '../../../providers/navigation/pages';
import { RIGHTS } from '../../../providers/site-config';
import { SparePart, SparePartStock, SparePartTransaction, SpDataProvider } from '../../../providers/sp-data-provider';
import type { Either, Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    StockSparePartsPage: Opening<Either<{ code: string }, { sp_code: string }>>;
  }
}

/** The documents that move spare parts. */
const DOCUMENT_PAGES = new Map<string, PageName>([
  ['RECEIPT', 'StockReceiptsCreatePage'],
  ['ISSUE', 'StockIssuesCreatePage'],
  ['RETURN', 'StockReturnsCreatePage'],
  ['ADJUSTMENT', 'StockAdjustmentsCreatePage'],
]);

/** One spare part: what it is, where it lies, and what moved it. */
@Component({
  selector: 'page-stock-spare-parts',
  imports: [SCREEN_PARTS, AttachmentList, IonBadge, RecordPicture],
  templateUrl: './stock-spare-parts.page.html',
})
export class StockSparePartsPage {
  private readonly spCtrl = inject(SpDataProvider);
  private readonly attCtrl = inject(AttachmentProvider);
  private readonly basicCtrl = inject(BasicDataProvider);
  private readonly navigation = inject(Navigation);
  private readonly loading = new Action();
  readonly ur_14 = inject(AuthProvider).getUserRight(RIGHTS.spare_parts);
  readonly ur_32 = inject(AuthProvider).getUserRight(RIGHTS.requisitions);
  readonly freefields = this.basicCtrl.getFreefields('sp_list');

  sp?: SparePart;
  stocks: SparePartStock[] = [];
  attachments: Attachment[] = [];
  /** Not every user is told of them. */
  transactions?: SparePartTransaction[];
  /** Above 0 a part may lie in several stocks. */
  config_71 = '';

  constructor() {
    const { sp_code, code } = pageParams<'StockSparePartsPage'>();
    void this.basicCtrl.getConfig(71).then((value) => (this.config_71 = value));
    void this.getSP(sp_code ?? code);
  }

  async getSP(code?: string): Promise<void> {
    if (code == null) return;
    await this.loading.run(async () => {
      const { item, stocks, attachments, transactions } = await this.spCtrl.getSpData(String(code));
      this.sp = item;
      this.stocks = stocks ?? [];
      this.attachments = attachments ?? [];
      this.transactions = transactions;
    }, 'LOADING');
  }

  rows(sp: SparePart): { label: string; value: string }[] {
    const join = (...values: unknown[]) => values.filter((value) => value != null && value !== '').join(' ');
    const place = { label: 'STOCK_LOCATION', value: join(sp.stock_code, sp.stock_name) };
    return [
      { label: 'SPARE_PART_CODE', value: sp.sp_code },
      { label: 'SPARE_PART_NAME', value: sp.sp_name },
      { label: 'SPECIFICATIONS', value: sp.sp_specification },
      ...(Number(this.config_71) === 0 ? [place] : []),
      { label: 'STORAGE_BIN', value: join(sp.sp_storage_bin) },
      { label: 'CURRENT_QUANTITY', value: join(sp.sp_current_quantity, sp.sp_unit) },
      { label: 'MINIMUM_QUANTITY', value: join(sp.sp_minimum_quantity, sp.sp_unit) },
      { label: 'MAXIMUM_QUANTITY', value: join(sp.sp_maximum_quantity, sp.sp_unit) },
      { label: 'CATEGORY', value: join(sp.sp_category_code, sp.sp_category_name) },
      { label: 'CLASS', value: join(sp.sp_class_code, sp.sp_class_name) },
      { label: 'CLASSIFICATION', value: join(sp.sp_classification_code, sp.sp_classification_name) },
    ];
  }

  /** The form puts what it has saved into these very objects. */
  editSP(): void {
    const { sp, attachments } = this;
    void this.navigation.push('StockSparePartsCreatePage', { sp, attachments });
  }

  createSp(): void {
    void this.navigation.push('StockSparePartsCreatePage');
  }

  downloadPicture(): void {
    if (this.sp?.sp_id) void this.attCtrl.downloadPicture(this.sp.sp_id, 'sp');
  }

  /** The part runs out: its requisition begins with it. */
  newRequisition(): void {
    if (!this.sp) return;
    const { sp_code, sp_name, sp_specification, sp_storage_bin = '', sp_unit } = this.sp;
    const part = { sp_code, sp_name, sp_specification, sp_storage_bin, sp_unit };
    void this.navigation.push('PurchaseRequisitionsCreatePage', { part });
  }

  showTransaction(transaction: SparePartTransaction): void {
    const page = DOCUMENT_PAGES.get(transaction.type);
    if (page) void this.navigation.push(page, transaction);
  }
}
