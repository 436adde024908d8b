import { Component, inject, viewChild } from '@angular/core';
import { RecordFiles } from '../../../components/attachments/record-files';
import { DeclinedNote } from '../../../components/document/declined-note';
import type { DocumentStep } from '../../../components/document/document';
import { DOCUMENT_PARTS } from '../../../components/document/document-parts';
import { DocumentState } from '../../../components/document/document-state';
import type { LinePart } from '../../../components/document/spare-part-chooser';
import type { TextRow } from '../../../components/form/text-row';
import type { ValueRow } from '../../../components/value-rows';
import { DeviceInfo } from '../../../platform/device-info';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import type { CodeName } from '../../../providers/records/code-name';
import { DialogProvider } from '../../../providers/dialog-provider';
import { API, EamServer } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';
import { CONFIG, RIGHTS, WORKFLOWS } from '../../../providers/records/site-config';
import type { WorkOrderPick } from '../../pickers/picks';
import { Requisition, RequisitionDetail, REQUISITION_HEADERS, REQUISITIONS } from '../requisition';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    /** A new one without an id: it may be for a work order, or for a part that runs out. */
    PurchaseRequisitionsCreatePage: Opening<{
      id?: number | string;
      wo_id?: number | null;
      wo_name?: string;
      part?: LinePart;
    }>;
  }
}

const WRITE = { timeout: 20_000 };

/** A purchase requisition: parts that somebody needs, on their way to whoever may have them bought. */
@Component({
  selector: 'page-purchase-requisitions-create',
  imports: [DOCUMENT_PARTS, DeclinedNote, RecordFiles],
  templateUrl: './purchase-requisitions-create.page.html',
})
export class PurchaseRequisitionsCreatePage {
  private readonly server = inject(EamServer);
  private readonly auth = inject(AuthProvider);
  private readonly basicCtrl = inject(BasicDataProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly isAndroid = inject(DeviceInfo).isAndroid;
  private readonly params = pageParams<'PurchaseRequisitionsCreatePage'>();
  private readonly description = viewChild<TextRow<string>>('description');

  readonly ur_32 = this.auth.getUserRight(RIGHTS.requisitions);
  readonly hasWorkOrders = Number(this.basicCtrl.config(CONFIG.requisitions_of_work_orders).split(',')[0]) === 1;
  readonly quality = Number(this.basicCtrl.config(CONFIG.photo_quality)) || 70;

  readonly document: DocumentState<Requisition, RequisitionDetail> = new DocumentState({
    kind: 'requisition',
    path: REQUISITIONS,
    headers: REQUISITION_HEADERS,
    blank: () => this.blank(),
    form: (requisition) => ({
      requisition_description: requisition.requisition_description,
      requisition_wo_id: requisition.requisition_wo_id,
      requisition_location_id: requisition.requisition_location_id,
      // What is new is stored as created.
      requisition_status: Math.max(requisition.requisition_status, 0),
    }),
    newDocument: (requisition) => requisition,
    isComplete: ({ requisition_description }) => !!requisition_description,
    freefields: 'pur_requisition',
    workflow: WORKFLOWS.validate_requisitions,
    printed: ({ requisition_id }) => `${API}/print/purchase_requisition/${requisition_id}`,
    lines: {
      form: (line) => ({
        page: 'PurchaseRequisitionsSpPage',
        params: { ...line, part: this.document.details.length ? undefined : this.params.part },
      }),
    },
    created: () => this.goOn(),
  });

  ionViewDidEnter(): void {
    const { isNew, value } = this.document;
    if (this.isAndroid && isNew && !value.requisition_description) void this.description()?.setFocus();
  }

  /** Whoever can't validate it himself hands it on. */
  get submitsNext(): boolean {
    const { canGoOn, mayValidate, status } = this.document;
    return canGoOn && !mayValidate && status === 0;
  }

  get mayAttach(): boolean {
    return this.ur_32 > 1 && this.document.isOpen && !this.document.isNew;
  }

  get origin(): ValueRow[] {
    const { requisition_creator, requisition_creation_time } = this.document.value;
    return [
      ['CREATOR', requisition_creator],
      ['CREATION_TIME', this.auth.convertTime(requisition_creation_time)],
    ];
  }

  get steps(): DocumentStep[] {
    const { isOpen, details, mayValidate, value } = this.document;
    const isUnderWay = isOpen && details.length > 0;
    const order = `${this.dialogCtrl.text('WORK_ORDER')} ${value.requisition_wo_id} ${value.wo_name}`;
    return [
      ...(isUnderWay && !this.submitsNext ? [{ label: 'SUBMIT', icon: 'person', run: () => this.submit() }] : []),
      ...(isUnderWay && mayValidate > 0
        ? [{ label: 'DECLINE', icon: 'ban', color: 'danger' as const, run: () => this.decline() }]
        : []),
      ...(this.hasWorkOrders && value.requisition_wo_id && !this.document.isNew
        ? [{ label: order, icon: 'open-outline', run: () => this.openWorkOrder() }]
        : []),
    ];
  }

  setWorkOrder({ id, name }: WorkOrderPick): void {
    Object.assign(this.document.value, { requisition_wo_id: id, wo_name: name });
  }

  setLocation({ id, code, name }: CodeName): void {
    Object.assign(this.document.value, { requisition_location_id: id, location: `${code} ${name}` });
  }

  protected submit(): Promise<void> {
    const picker = { page: 'PurchaseRequisitionsSubmitPage', params: {} } as const;
    return this.document.submit(picker, ({ id: submit_to }) => this.put({ requisition_status: 5, submit_to }));
  }

  private decline(): Promise<void> {
    return this.document.decline((reason) =>
      this.put({ requisition_status: 9, requisition_cancel_description: reason }),
    );
  }

  /** Sends the whole record with what is to change. The server alone knows when a new one was created. */
  private put(change: Partial<Requisition>): Promise<unknown> {
    const { value, id } = this.document;
    const requisition_creation_time = value.requisition_creation_time || undefined;
    const body = { ...value, requisition_creation_time, ...change };
    return this.server.put(`${REQUISITION_HEADERS}/${encodeURIComponent(id)}`, body, WRITE);
  }

  private openWorkOrder(): Promise<void> {
    return this.navigation.push('WoExecutePage', { id: this.document.value.requisition_wo_id! });
  }

  /** What the requisition was begun for is its first line. */
  private goOn(): void {
    if (this.params.part) void this.document.openModalSP();
  }

  private blank(): Requisition {
    const { location } = this.auth.preferences;
    const { wo_id = null, wo_name = '', part } = this.params;
    return {
      requisition_id: '',
      requisition_description: part ? `${part.sp_code} ${part.sp_name}` : '',
      requisition_creator: '',
      requisition_creation_time: '',
      requisition_location_id: location.id,
      location: `${location.code} ${location.name}`,
      requisition_wo_id: wo_id,
      wo_name: wo_id === null ? '' : wo_name,
      requisition_cancel_description: '',
      submit_to: null,
      requisition_status: -1,
    };
  }
}
