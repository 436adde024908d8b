import { Component, inject } from '@angular/core';
import { DeclinedNote } from '../../../components/document/declined-note';
import type { DocumentStep } from '../../../components/document/document';
import { DOCUMENT_PARTS } from '../../../components/document/document-parts';
import { DocumentState } from '../../../components/document/document-state';
import type { ValueRow } from '../../../components/value-rows';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import type { CodeName } from '../../../providers/records/code-name';
import { DialogProvider } from '../../../providers/dialog-provider';
import { API, EamServer } from '../../../providers/server/eam-server';
import { LanguageProvider } from '../../../providers/language-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { Direction, pageParams } from '../../../providers/navigation/open-page';
import { toLocalIso } from '../../../providers/server/server-time';
import { WORKFLOWS } from '../../../providers/records/site-config';
import type { ContractPick, WorkOrderPick } from '../../pickers/picks';
import { openWorkOrder } from '../../work-orders/open-work-order';
import { ISSUES, ISSUES_BY_CODE, StockIssue, StockIssueDetail, TARGETS, TO_WORK_ORDER } from '../issue';
import { issueConfig } from '../issue-config';
import { IssueStep, issueSteps } from '../issue-workflow';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    /** Without an id it makes a new issue, for the work order if there is one. */
    StockIssuesCreatePage: Opening<{ id?: number | string; wo_id?: number; wo_name?: string }>;
  }
}

const WRITE = { timeout: 20_000 };
const NOBODY = { employee_id: '', employee_code: '', employee_name: '' } as const;
const { validate_issues: VALIDATORS, pre_approve_issues: PRE_APPROVERS } = WORKFLOWS;

/** For Chinese users only: no spare part has been added yet, leave anyway? */
const NO_LINES_YET = '您还没有为此出库单添加备件，是否确定离开？';

/** A stock issue: parts go out to a work order, another stock, a supplier, an asset or a contract. */
@Component({
  selector: 'page-stock-issues-create',
  imports: [DOCUMENT_PARTS, DeclinedNote],
  templateUrl: './stock-issues-create.page.html',
})
export class StockIssuesCreatePage {
  private readonly server = inject(EamServer);
  private readonly auth = inject(AuthProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly language = inject(LanguageProvider);
  private readonly params = pageParams<'StockIssuesCreatePage'>();
  private readonly wf_24 = this.auth.getWorkflow(PRE_APPROVERS);

  readonly config = issueConfig(inject(BasicDataProvider), this.auth.preferences.user.role);

  readonly document = new DocumentState<StockIssue, StockIssueDetail>({
    kind: 'issue',
    path: ISSUES,
    blank: () => this.blank(),
    form: (issue) => ({
      issue_location_id: issue.issue_location_id,
      employee_id: issue.employee_id,
      issue_cost_center_id: issue.issue_cost_center_id,
      issue_destination: issue.issue_destination,
      wo_id: issue.wo_id,
      issue_to_asset_id: issue.issue_to_asset_id,
      issue_to_stock_id: issue.issue_to_stock_id,
      issue_to_contract_id: issue.issue_to_contract_id,
      issue_to_supplier_id: issue.issue_to_supplier_id,
      issue_time: issue.issue_time,
    }),
    together: ['issue_destination', ...TARGETS.map(({ id }) => id)],
    isComplete: (issue) =>
      !!issue.employee_id &&
      Number(issue.issue_location_id) > 0 &&
      this.isOffered(issue) &&
      !!issue[this.targetOf(issue).id],
    freefields: 'sp_issue',
    workflow: VALIDATORS,
    signed: true,
    printed: ({ issue_code }) => `${API}/print/issue/${encodeURIComponent(issue_code)}`,
    lines: {
      form: (line, { location_code }) => ({
        page: 'StockIssuesSpPage',
        params: { ...line, stock_code: location_code },
      }),
    },
  });

  readonly isOpenedNew = this.document.isNew;

  get choices(): { value: number; label: string }[] {
    return this.config.destinations.map((value) => ({ value, label: TARGETS[value].choice }));
  }

  get target() {
    return this.targetOf(this.document.value);
  }

  /**
   * A new issue may begin with a destination that the site doesn't offer; the work order that it was opened for stands
   * all the same.
   */
  isOffered({ issue_id, issue_destination }: StockIssue): boolean {
    const destination = Number(issue_destination);
    const isGiven = this.params.wo_id !== undefined && destination === TO_WORK_ORDER;
    return issue_id !== '' || isGiven || this.config.destinations.includes(destination);
  }

  get summary(): string {
    const { value } = this.document;
    const { code, name } = this.target;
    const target = [value[code], value[name]].filter(Boolean).join(' ');
    const requester = [value.employee_code, value.employee_name].filter(Boolean).join(' ');
    return [requester, target].filter(Boolean).join(' → ');
  }

  get approvals(): ValueRow[] {
    const { issue_prevalidated_by, issue_prevalidated_time, issue_validation_time } = this.document.value;
    return [
      ['ISSUE_P.PRE_VALIDATED_BY', issue_prevalidated_by],
      ['ISSUE_P.PRE_VALIDATED_TIME', this.auth.convertTime(issue_prevalidated_time)],
      ['VALIDATED', this.auth.convertTime(issue_validation_time)],
    ];
  }

  /** The planned parts of the work order can be taken over at once. */
  get canBrowse(): boolean {
    return this.document.isOpen && this.isForWorkOrder;
  }

  /** A work order that was chosen before another destination stays in the record. */
  private get isForWorkOrder(): boolean {
    const { isNew, value } = this.document;
    return !isNew && Number(value.issue_destination) === TO_WORK_ORDER && value.wo_id != null;
  }

  get steps(): DocumentStep[] {
    const { status, details, mayValidate: wf_12, value } = this.document;
    const { wf_24 } = this;
    const standing = { status, hasLines: details.length > 0, mode: this.config.approval, wf_12, wf_24 };
    const looks: Record<IssueStep, Omit<DocumentStep, 'label'>> = {
      PRE_SUBMIT: { icon: 'person', run: () => this.submit(PRE_APPROVERS) },
      'ISSUE_P.PRE_VALIDATE': { icon: 'checkmark', run: () => this.pre_approve() },
      SUBMIT: { icon: 'person', run: () => this.submit(VALIDATORS) },
      DECLINE: { icon: 'ban', color: 'danger', run: () => this.decline() },
    };
    const order = `${this.dialogCtrl.text('WORK_ORDER')} ${value.wo_id} ${value.wo_name}`;
    return [
      ...(this.canBrowse ? [{ label: 'BROWSE_SP_WO', icon: 'list', run: () => this.openSPwo() }] : []),
      ...issueSteps(standing).map((label) => ({ label, ...looks[label] })),
      ...(this.isForWorkOrder ? [{ label: order, icon: 'open-outline', run: () => this.openWorkOrder() }] : []),
    ];
  }

  setRequester({ id, code, name }: CodeName): void {
    Object.assign(this.document.value, { employee_id: id, employee_code: code, employee_name: name });
  }

  setStock({ id, code, name }: CodeName): void {
    Object.assign(this.document.value, { issue_location_id: id, location_code: code, location_name: name });
  }

  setCostCenter({ id, code, name }: CodeName): void {
    const cost_center_code = `${code} ${name}`;
    Object.assign(this.document.value, { issue_cost_center_id: id, cost_center_code, cost_center_name: '' });
  }

  /** A contract comes with one text, a work order with its number for a code. */
  setTarget(pick: CodeName | ContractPick | WorkOrderPick): void {
    const { id, code, name } = this.target;
    const [shownCode, shownName] = 'label' in pick ? [pick.label, ''] : [pick.code, pick.name];
    Object.assign(this.document.value, { [code]: shownCode, [name]: shownName, [id]: pick.id });
    if (id === 'wo_id') this.document.value.wo_status = undefined;
  }

  async canLeave(direction: Direction): Promise<boolean> {
    if (!(await this.document.canLeave(direction))) return false;
    const { isNew, changed, details } = this.document;
    const isForgotten = this.isOpenedNew && !isNew && !changed && !details.length;
    if (direction === 'forward' || !isForgotten || this.language.current !== 'cn') return true;
    return this.dialogCtrl.stdConfirm('CONFIRM', NO_LINES_YET, 'OK', 'CANCEL');
  }

  private targetOf({ issue_destination }: StockIssue) {
    return TARGETS[Number(issue_destination)] ?? TARGETS[TO_WORK_ORDER];
  }

  private async openSPwo(): Promise<void> {
    const now = await this.document.record.latest();
    const { id: issue_id, value } = this.document;
    if (!now || value.wo_id === null) return;
    await this.document.openOver('StockIssuesSpWoPage', { issue_id, wo_id: value.wo_id, details: now.details });
  }

  private async openWorkOrder(): Promise<void> {
    const { wo_id, wo_status: status = 0 } = this.document.value;
    if (wo_id !== null) await openWorkOrder(this.navigation, { id: wo_id, status });
  }

  private submit(workflow: number): Promise<void> {
    const { document } = this;
    const params = { stock_code: document.value.location_code, workflow };
    const picker = { page: 'StockIssuesSubmitPage', params } as const;
    if (workflow === VALIDATORS) {
      const path = `${ISSUES}/${document.id}/submit`;
      return document.submit(picker, ({ code }) => this.server.post(path, { employee_code: code, workflow }, WRITE));
    }
    const path = `${ISSUES_BY_CODE}/${encodeURIComponent(document.code)}/presubmit`;
    return document.submit(picker, ({ id }) => this.server.post(path, { issue_presubmitted_to: id, workflow }, WRITE));
  }

  private async pre_approve(): Promise<void> {
    const path = `${ISSUES_BY_CODE}/${encodeURIComponent(this.document.code)}`;
    const isDone = await this.document.step({
      send: () => this.server.patch(path, { field: 'issue_status', value: 2 }, WRITE),
    });
    if (!isDone) return;
    await this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
    if (this.config.approval === 1) await this.submit(VALIDATORS);
  }

  private decline(): Promise<void> {
    const path = `${ISSUES}/${this.document.id}/decline`;
    return this.document.decline((issue_decline_reason) => this.server.put(path, { issue_decline_reason }, WRITE));
  }

  private blank(): StockIssue {
    const { stock, user } = this.auth.preferences;
    const { wo_id = null, wo_name = '' } = this.params;
    return {
      ...{ issue_id: '', issue_code: '', issue_status: -1, issue_time: toLocalIso(new Date()) },
      issue_destination: wo_id === null ? this.config.destination : TO_WORK_ORDER,
      ...{ issue_location_id: stock.id, location_code: stock.code, location_name: stock.name },
      ...(wo_id === null && !this.config.requester ? NOBODY : requesterOf(user)),
      ...{ issue_cost_center_id: null, cost_center_code: '', cost_center_name: '' },
      ...{ wo_id, wo_name },
      ...{ issue_to_stock_id: null, to_stock_code: '', to_stock_name: '' },
      ...{ issue_to_supplier_id: null, supplier_code: '', supplier_name: '' },
      ...{ issue_to_asset_id: null, to_asset_code: '', to_asset_name: '' },
      ...{ issue_to_contract_id: null, to_contract_code: '', to_contract_name: '' },
      ...{ issue_prevalidated_by: '', issue_prevalidated_time: '', issue_validation_time: '' },
      ...{ issue_decliner: '', issue_decline_time: '', issue_decline_reason: '' },
    };
  }
}

function requesterOf({ id, code, name }: CodeName) {
  return { employee_id: id, employee_code: code, employee_name: name };
}
