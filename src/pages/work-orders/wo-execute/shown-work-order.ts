import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { Attachment } from '../../../providers/records/attachment';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { OpenPage } from '../../../providers/navigation/open-page';
import { Accepted, Delivery } from '../../../providers/offline/delivery';
import type { Waiting } from '../../../providers/offline/entries';
import { layEntry, WorkOrderRecords } from '../../../providers/offline/lay-entry';
import { Outbox } from '../../../providers/offline/outbox';
import { sameValue } from '../../../providers/same-value';
import { isNoTime } from '../../../providers/server/server-time';
import type { TaskGroup } from '../../../providers/records/work-order-task';
import { RIGHTS } from '../../../providers/records/site-config';
import {
  blankWorkOrder,
  DocumentLine,
  EmployeeLine,
  LinkedWorkOrder,
  PermitLine,
  SignatureRecord,
  SopOrderLine,
  SopPlanLine,
  SparePartLine,
  StoredWorkOrder,
} from '../work-order';
import { FINISHED, isClosed, ON_GOING } from '../work-order-status';
import { readExecutionConfig } from './execution-config';
import { EditedRecords, takeOver } from './shown-records';

/** What a list passes; the lists know a work order's id by the one name, its own screens by the other. */
interface Params {
  wo_id?: number;
  id?: number;
}

/**
 * A work order as its screen shows it: what the server has, with what waits laid over it. Each section of the screen
 * shows its part of the records.
 */
export class ShownWorkOrder {
  protected readonly page = inject(OpenPage);
  protected readonly outbox = inject(Outbox);
  private readonly auth = inject(AuthProvider);
  private readonly basicCtrl = inject(BasicDataProvider);

  /** The id is kept from the opening: the opener's record may change under the screen. */
  readonly wo_id = Number((this.page.params as Params).wo_id ?? (this.page.params as Params).id);

  wo = blankWorkOrder(this.wo_id);
  tasks: TaskGroup[] = [];
  attachments: Attachment[] = [];
  spare_parts: SparePartLine[] = [];
  employees: EmployeeLine[] = [];
  authorization: SignatureRecord = unsigned();
  acceptance: SignatureRecord = unsigned();
  permits: PermitLine[] = [];
  documents: DocumentLine[] = [];
  sop_plans: SopPlanLine[] = [];
  sop_wos: SopOrderLine[] = [];
  son_wos: LinkedWorkOrder[] = [];
  prev_wos: LinkedWorkOrder[] = [];
  have_nfc = false;
  trainings_ok = true;
  /** No action works before a record is there, and nothing of a blank one is handed to the list. */
  loaded = false;
  /** It was archived or cancelled before it came: there is nothing left to do here. */
  isClosed = false;

  /** The records without what waits, and with it as they were shown last. */
  protected stored?: StoredWorkOrder;
  protected shown?: EditedRecords;
  /** What was done here since they were read: the server may have any of it. */
  private done: Waiting[] = [];
  /** How much the server has taken: what was read before may lack it. */
  protected taken = 0;

  readonly config = readExecutionConfig(this.basicCtrl, this.auth.preferences.user.role);
  readonly freefields = this.basicCtrl.getFreefields('wo');
  readonly mayWork = this.auth.getUserRight(RIGHTS.execution) > 1;

  constructor() {
    inject(Delivery)
      .accepted.pipe(takeUntilDestroyed())
      .subscribe((accepted) => this.accept(accepted));
    this.outbox.changes.pipe(takeUntilDestroyed()).subscribe((entries) => {
      const own = entries.filter((entry) => this.isOwn(entry));
      this.done.push(...own.filter((entry) => this.outbox.has(entry) && !this.done.includes(entry)));
      if (own.length) this.show();
    });
  }

  get isOnGoing(): boolean {
    return this.wo.wo_status === ON_GOING;
  }

  get isFinished(): boolean {
    return this.wo.wo_status >= FINISHED;
  }

  /** Permits that are still on their way, and those that allow the work. */
  get nb_permit_open(): number {
    return this.permits.filter(({ permit_status }) => [0, 1, 2, 5].includes(Number(permit_status))).length;
  }

  get nb_permit_finished(): number {
    return this.permits.filter(({ permit_status }) => Number(permit_status) === 6).length;
  }

  /** Whether somebody has to sign for the finished work. */
  get needsAcceptance(): boolean {
    if (this.wo.type_type === 'CORR') return this.config.cm_to_be_accepted;
    return this.config.config_01 !== '0';
  }

  get wo_authorized(): boolean {
    return this.authorization.uploader !== '';
  }

  /** The lowest status at which the work order can be archived. */
  get min_status_archive(): number {
    const { config_28 } = this.config;
    const family = ['CORR', 'PREV', 'IMP'].indexOf(this.wo.type_type);
    // A family that the site leaves out of its list can't be archived.
    return config_28 && family >= 0 ? parseInt(config_28.split(',')[family], 10) : 6;
  }

  statesOf(about: (records: WorkOrderRecords) => unknown): string[] | undefined {
    if (!this.stored) return undefined;
    const records = this.editedOf(this.stored);
    const states = [JSON.stringify(about(records))];
    for (const entry of this.done) {
      layEntry(records, entry);
      states.push(JSON.stringify(about(records)));
    }
    return states;
  }

  /** The server has taken something: an answer that is still under way may lack it, and is asked for again. */
  outdate(): void {
    this.taken++;
  }

  protected display(bundle: StoredWorkOrder): void {
    const { wo, authorization, acceptance } = bundle;
    wo.wo_status = Number(wo.wo_status);
    wo.wo_error_message_id ||= null;
    const speciality = this.basicCtrl.basic_data?.specialities.find(({ code }) => code === wo.speciality_code);
    if (speciality) wo.wo_speciality_id = speciality.id;
    for (const line of bundle.employees) if (isNoTime(line.wo_worked_time)) line.wo_worked_time = 0;

    this.attachments = bundle.attachments;
    this.spare_parts = bundle.spare_parts.map((line) => ({ ...line, issued_qty: Number(line.issued_qty) || 0 }));
    this.permits = bundle.permits ?? this.permits;
    this.documents = bundle.documents ?? this.documents;
    this.sop_plans = bundle.sop_plans ?? this.sop_plans;
    this.sop_wos = bundle.sop_wos ?? this.sop_wos;
    this.son_wos = bundle.son_wos ?? this.son_wos;
    this.prev_wos = bundle.prev_wos ?? this.prev_wos;
    this.have_nfc ||= Number(bundle.have_nfc) === 1;
    this.trainings_ok = bundle.trainings_ok ?? this.trainings_ok;
    this.stored = {
      ...bundle,
      authorization: authorization.base64 ? authorization : unsigned(),
      // An acceptance counts only on a finished work order.
      acceptance: acceptance.base64 && wo.wo_status >= FINISHED ? acceptance : unsigned(),
    };
    this.loaded = true;
    this.isClosed = isClosed(wo.wo_status);
    this.done = this.outbox.entries.filter((entry) => this.isOwn(entry));
    this.show();
  }

  /** Lays over the records what the server doesn't have yet. */
  protected show(): void {
    if (!this.stored) return;
    const records = this.editedOf(this.stored);
    const { laid } = this.stored;
    for (const entry of this.outbox.entries) {
      if (this.isOwn(entry) && !laid?.includes(entry.queued.id)) layEntry(records, entry);
    }
    takeOver(this, records, this.shown);
    this.shown = records;
  }

  private editedOf({ wo, tasks, employees, authorization, acceptance, current }: StoredWorkOrder) {
    return structuredClone({ wo, tasks, employees, authorization, acceptance, attachments: [], current });
  }

  private accept({ entry, reply }: Accepted): void {
    if (!this.isOwn(entry)) return;
    this.outdate();
    if (!this.stored) return;
    if (!this.stored.laid?.includes(entry.queued.id)) layEntry(this.stored, entry, reply);
    this.stored.current = Date.now();
  }

  protected isOwn({ queued }: Waiting): boolean {
    const isUnknown = queued.wo_id === undefined && queued.queue !== 'sync_attachment';
    return isUnknown || sameValue(queued.wo_id, this.wo_id);
  }
}

function unsigned(): SignatureRecord {
  return { uploader: '', time: '', base64: '' };
}
