import { Component, inject } from '@angular/core';
import type { DocumentStep } from '../../../components/document/document';
import { DOCUMENT_PARTS } from '../../../components/document/document-parts';
import { DocumentState } from '../../../components/document/document-state';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import type { CodeName } from '../../../providers/records/code-name';
import { API, EamServer } from '../../../providers/server/eam-server';
import { toLocalIso } from '../../../providers/server/server-time';
import { CONFIG, WORKFLOWS } from '../../../providers/records/site-config';
import { FROM_STOCK, FROM_SUPPLIER, RECEIPTS, StockReceipt, StockReceiptDetail } from '../receipt';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    /** Without an id it makes a new receipt. */
    StockReceiptsCreatePage: Opening<{ id?: number | string }>;
  }
}

/** A stock receipt: parts come in, from a supplier or from another stock. */
@Component({
  selector: 'page-stock-receipts-create',
  imports: [DOCUMENT_PARTS],
  templateUrl: './stock-receipts-create.page.html',
})
export class StockReceiptsCreatePage {
  private readonly server = inject(EamServer);
  private readonly auth = inject(AuthProvider);

  readonly origins = [
    { value: FROM_SUPPLIER, label: 'SUPPLIER' },
    { value: FROM_STOCK, label: 'OTHER_STOCK' },
  ];
  readonly needsSupplier = Number(inject(BasicDataProvider).config(CONFIG.receipt_supplier_required) || 1) === 1;

  readonly document = new DocumentState<StockReceipt, StockReceiptDetail>({
    kind: 'receipt',
    path: RECEIPTS,
    blank: () => this.blank(),
    form: (receipt) => ({
      receipt_origin: receipt.receipt_origin,
      receipt_from_stock_id: receipt.receipt_from_stock_id,
      supplier_id: receipt.supplier_id,
      receipt_location_id: receipt.receipt_location_id,
      receipt_time: receipt.receipt_time,
      receipt_delivery_note: receipt.receipt_delivery_note,
    }),
    together: ['receipt_origin', 'supplier_id', 'receipt_from_stock_id'],
    isComplete: (receipt) => !this.isOriginMissing(receipt) && !this.isStockMissing(receipt),
    freefields: 'sp_receipt',
    workflow: WORKFLOWS.validate_receipts,
    printed: ({ receipt_id }) => `${API}/print/receipt/${receipt_id}`,
    lines: {
      form: (line, { location_code }) => ({
        page: 'StockReceiptsSpPage',
        params: { ...line, stock_code: location_code },
      }),
    },
  });

  get steps(): DocumentStep[] {
    const { isOpen, details } = this.document;
    return isOpen && details.length ? [{ label: 'SUBMIT', icon: 'person', run: () => this.submit() }] : [];
  }

  get summary(): string {
    const { value } = this.document;
    const from = this.isFromStock(value)
      ? [value.from_stock_code, value.from_stock_name]
      : [value.supplier_code, value.supplier_name];
    const shown = (texts: string[]) => texts.filter(Boolean).join(' ');
    return [shown(from), shown([value.location_code, value.location_name])].filter(Boolean).join(' → ');
  }

  isFromStock({ receipt_origin }: StockReceipt): boolean {
    return Number(receipt_origin) === FROM_STOCK;
  }

  setSupplier({ id, code, name }: CodeName): void {
    Object.assign(this.document.value, { supplier_id: id, supplier_code: code, supplier_name: name });
  }

  setFromStock({ id, code, name }: CodeName): void {
    Object.assign(this.document.value, { receipt_from_stock_id: id, from_stock_code: code, from_stock_name: name });
  }

  setStock({ id, code, name }: CodeName): void {
    Object.assign(this.document.value, { receipt_location_id: id, location_code: code, location_name: name });
  }

  private submit(): Promise<void> {
    const picker = { page: 'ModalSearchEmployeePage', params: { workflow: WORKFLOWS.validate_receipts } } as const;
    return this.document.submit(picker, ({ id }) => {
      const path = `${API}/stock/receipts/${encodeURIComponent(this.document.code)}/submit`;
      return this.server.post(path, { submit_to: id }, { timeout: 20_000 });
    });
  }

  private isOriginMissing(receipt: StockReceipt): boolean {
    return this.isFromStock(receipt) ? !receipt.receipt_from_stock_id : this.needsSupplier && !receipt.supplier_id;
  }

  /** The user may have no stock of his own. */
  private isStockMissing({ receipt_location_id }: StockReceipt): boolean {
    return !(Number(receipt_location_id) > 0);
  }

  private blank(): StockReceipt {
    const { stock } = this.auth.preferences;
    return {
      receipt_id: '',
      receipt_code: '',
      receipt_status: -1,
      receipt_origin: FROM_SUPPLIER,
      supplier_id: null,
      supplier_code: '',
      supplier_name: '',
      receipt_from_stock_id: null,
      from_stock_code: '',
      from_stock_name: '',
      receipt_location_id: stock.id,
      location_code: stock.code,
      location_name: stock.name,
      receipt_time: toLocalIso(new Date()),
      submit_to: null,
    };
  }
}
