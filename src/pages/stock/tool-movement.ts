import { Directive, inject, viewChild } from '@angular/core';
import { DateField } from '../../components/date-field/date-field';
import { TextRow } from '../../components/form/text-row';
import { PickerRow } from '../../components/picker-row/picker-row';
import { SCREEN_PARTS } from '../../components/screen-parts';
import { Action } from '../../providers/action';
import { AuthProvider } from '../../providers/session/auth-provider';
import { BasicDataProvider } from '../../providers/records/basic-data-provider';
import type { CodeName } from '../../providers/records/code-name';
import { DialogProvider } from '../../providers/dialog-provider';
import { Draft } from '../../providers/draft';
import { EamServer } from '../../providers/server/eam-server';
import { Navigation } from '../../providers/navigation/navigation';
import { Direction, pageParams } from '../../providers/navigation/open-page';
import { RequestFailure } from '../../providers/server/request-failure';
import { sameValue } from '../../providers/same-value';
import { LOOKUP, SentOnce } from '../../providers/server/sent-once';
import { serverTime, toLocalIso } from '../../providers/server/server-time';
import { CONFIG } from '../../providers/records/site-config';
import { lastMovement, LastMovement, loadTool, MovementNature, ToolListItem, toolPath } from './tool';

export interface ToolToMove {
  tool: Pick<ToolListItem, 'code'>;
}

export const MOVEMENT_PARTS = [SCREEN_PARTS, DateField, PickerRow] as const;

const TEXTS = {
  0: { title: 'ISSUE_TOOL', time: 'ISSUE_TIME', refused: 'TOOL_P.TOOL_IS_ISSUED' },
  1: { title: 'RETURN_TOOL', time: 'RETURN_TIME', refused: 'TOOL_P.TOOL_IS_RETURNED' },
};

/** The form by which a tool is issued to somebody, or taken back. */
@Directive()
export abstract class ToolMovementForm {
  private readonly server = inject(EamServer);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly remarks = viewChild.required(TextRow);
  private readonly tool = pageParams<ToolToMove>().tool!;

  abstract readonly nature: MovementNature;

  private readonly basicCtrl = inject(BasicDataProvider);
  readonly config_40 = Number(this.basicCtrl.config(CONFIG.tool_holder));
  readonly config_84 = this.basicCtrl.config(CONFIG.tools_for_work_orders) || '1';

  employee: CodeName = [1, 2].includes(this.config_40)
    ? inject(AuthProvider).preferences.user
    : { id: 0, code: '', name: '' };
  wo: { id: number | ''; name: string } = { id: '', name: '' };
  readonly movement = new Draft({ time: toLocalIso(new Date()), remarks: '' });
  /** Whom or what for was chosen; the site's own choice doesn't count. */
  private isPicked = false;

  readonly saving = new Action();
  private readonly sending = new SentOnce<LastMovement, LastMovement>(
    'time',
    async () => [lastMovement(await loadTool(this.server, this.tool.code, LOOKUP)) ?? []].flat(),
    ([last], { nature, time }) => (sameValue(last.nature, nature) && last.time === time ? last : undefined),
  );

  get texts(): (typeof TEXTS)[MovementNature] {
    return TEXTS[this.nature];
  }

  get isIssue(): boolean {
    return this.nature === 0;
  }

  get needsWorkOrder(): boolean {
    return this.isIssue && Number(this.config_84) === 1;
  }

  get isValid(): boolean {
    return this.employee.code !== '' && (this.wo.id !== '' || !this.needsWorkOrder);
  }

  async openModalSearchEmp(): Promise<void> {
    if (this.config_40 === 2) return;
    const pick = await this.navigation.openModal('ModalSearchEmployeePage');
    if (!pick) return;
    this.employee = pick;
    if (this.isIssue) this.isPicked = true;
    else this.askRemarks();
  }

  async openModalSearchWO(): Promise<void> {
    const pick = await this.navigation.openModal('ModalSearchWoPage');
    if (!pick) return;
    this.wo = pick;
    this.isPicked = true;
    this.askRemarks();
  }

  async saveMovement(): Promise<void> {
    if (!this.isValid) return;
    await this.saving.run(async () => {
      const { id, code, name } = this.employee;
      const { time, remarks } = this.movement.value;
      const movement = {
        employee_id: id,
        employee_code: code,
        employee_name: name,
        ...(this.isIssue && { wo_id: this.wo.id }),
        time,
        quantity: 1,
        remarks,
        nature: this.nature,
      };
      let moved: LastMovement = {
        ...movement,
        time: serverTime(new Date(time)),
        employee: `${code} ${name}`,
        ...(this.isIssue ? { wo_name: this.wo.name, wo_status: 0 } : { wo_id: 0 }),
      };
      try {
        const post = () => this.server.post(`${toolPath(this.tool.code)}/movements`, movement);
        // The tool has moved by an earlier try: what was changed since comes too late.
        await this.sending.send(moved, post, async (last) => {
          moved = last;
          await this.dialogCtrl.stdAlert('ALERT', this.texts.refused, 'OK');
        });
      } catch (failure) {
        const isRefused = failure instanceof RequestFailure && (failure.code === 409 || failure.status === 409);
        if (!isRefused) throw failure;
        await this.dialogCtrl.stdAlert('ALERT', this.texts.refused, 'OK');
        return;
      }
      await this.navigation.closePage<'StockToolsIssuePage'>(this, moved);
    });
  }

  canLeave(direction: Direction): boolean | Promise<boolean> {
    return this.dialogCtrl.mayLeave(direction, this.isPicked || this.movement.changed);
  }

  private askRemarks(): void {
    if (!this.movement.value.remarks) setTimeout(() => void this.remarks().setFocus());
  }
}
