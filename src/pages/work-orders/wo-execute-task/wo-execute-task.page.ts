import { Component, inject, viewChild } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { IonTextarea } from '@ionic/angular/ion-textarea';
import { CaptureBar, CaptureKind } from '../../../components/attachments/capture-bar';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Action } from '../../../providers/action';
import { Attachment, captureName, extensionOf } from '../../../providers/records/attachment';
import { AttachmentProvider } from '../../../providers/records/attachment-provider';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { type Direction, pageParams } from '../../../providers/navigation/open-page';
import { attachmentEntry } from '../../../providers/offline/entries';
import { CONFIG, RIGHTS, WORKFLOWS } from '../../../providers/records/site-config';
import { TaskProvider } from '../../../providers/offline/task-provider';
import { TASK_RESULTS, type WoTask } from '../../../providers/records/work-order-task';
import { settings } from '../../../settings';
import { ScanCheck, QR_CODE } from '../tasks/scan-check';
import { type RecordOutcome, TaskRecorder } from '../tasks/task-recorder';
import {
  ACTION_DONE,
  hasParameter,
  ISSUE_FIXED,
  needsPicture,
  NOT_AVAILABLE,
  NOT_DONE,
  PROBLEM_FOUND,
} from '../tasks/task-result';
import { MeasuringDeviceBar } from './measuring-device-bar';
import { TaskInstructions } from './task-instructions';
import { TaskReading } from './task-reading';
import { TaskTagCheck } from './task-tag-check';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    WoExecuteTaskPage: Opening<WoTask>;
  }
}

/** So many waiting results tell that there is no network: the next ones don't try it. */
const OFFLINE_RESULTS = 5;
/**
 * And so long a result holds up the next task, in milliseconds: by then a quick server has answered, and a double tap
 * is over.
 */
const GLANCE = 300;

/** Carries out the tasks on an asset one after the other. */
@Component({
  selector: 'page-wo-execute-task',
  imports: [SCREEN_PARTS, CaptureBar, IonBadge, MeasuringDeviceBar, TaskInstructions, TaskReading, TaskTagCheck],
  templateUrl: './wo-execute-task.page.html',
  styleUrl: './wo-execute-task.page.css',
})
export class WoExecuteTaskPage {
  private readonly taskCtrl = inject(TaskProvider);
  private readonly attCtrl = inject(AttachmentProvider);
  private readonly basicCtrl = inject(BasicDataProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly scanCheck = inject(ScanCheck);
  private readonly recorder = inject(TaskRecorder);
  private readonly site_id = inject(AuthProvider).preferences.user.site_id;
  private readonly ur_01 = inject(AuthProvider).getUserRight(RIGHTS.requests);
  private readonly wf_05 = inject(AuthProvider).getWorkflow(WORKFLOWS.create_work_orders);
  private readonly remark = viewChild(IonTextarea);
  private readonly reading = viewChild(TaskReading);
  private readonly instructions = viewChild(TaskInstructions);

  task = pageParams<'WoExecuteTaskPage'>();
  /** The tag that has to be read before the form shows; 0 for none. */
  scanningTag = 0;
  /** What the main button records: the usual result, or the one that was chosen and still lacks something. */
  result = ACTION_DONE;
  protected showsResults = false;
  /** As the server has it, or will: what was typed since goes only with a result. */
  private recordedRemark = '';
  /** The result needs no second photo. */
  private hasPicture = false;

  /** Takes a file for the task that shows. The phone may need a while for it, and the next task be there by then. */
  protected keepFile!: (file: Attachment) => void;
  protected readonly recording = new Action();
  protected readonly RESULTS = TASK_RESULTS;
  protected readonly hasParameter = hasParameter;

  protected readonly kinds: CaptureKind[] =
    this.basicCtrl.config(CONFIG.no_photo_library) === '1'
      ? ['camera', 'video', 'audio']
      : ['camera', 'library', 'video', 'audio'];
  protected readonly config_43 = this.basicCtrl.config(CONFIG.measuring_device) === '1';
  protected readonly config_82 = Number(this.basicCtrl.config(CONFIG.photo_quality)) || 70;

  constructor() {
    this.showTask(this.taskCtrl.getTask(this.task.wo_task_id) ?? this.task, true);
  }

  protected get no_task(): number {
    return this.allTasks.indexOf(this.task) + 1;
  }

  protected get total_task(): number {
    return this.allTasks.length;
  }

  /** The choice among the task's free fields takes the place of the usual results. */
  protected get hasChoice(): boolean {
    return Number(this.task.mp_task_ff_clickable) === 1;
  }

  protected get otherResults(): number[] {
    const results = this.hasChoice
      ? [ACTION_DONE, NOT_AVAILABLE]
      : [ACTION_DONE, ISSUE_FIXED, PROBLEM_FOUND, NOT_AVAILABLE, NOT_DONE];
    return results.filter((result) => result !== this.result);
  }

  protected get needsPicture(): boolean {
    return needsPicture(this.task, this.taskCtrl.wo_type_code, this.basicCtrl);
  }

  protected get needsRemark(): boolean {
    if (Number(this.task.req_remarks) === 1 || [ISSUE_FIXED, PROBLEM_FOUND].includes(this.result)) return true;
    return this.result === NOT_AVAILABLE && settings.sites_with_remarks.includes(String(this.site_id));
  }

  protected get suffix(): string {
    return `${this.task.asset_code} ${this.task.asset_name}`;
  }

  async canLeave(direction: Direction): Promise<boolean> {
    const { task, recordedRemark } = this;
    const mayLeave = await this.dialogCtrl.mayLeave(direction, task.wo_task_remark !== recordedRemark);
    if (mayLeave && direction === 'back') task.wo_task_remark = recordedRemark;
    return mayLeave;
  }

  async dismiss(): Promise<void> {
    await this.navigation.closePage(this);
  }

  /** Records a result, or leads the user to what it still needs. */
  async feedbackTask(result: number): Promise<void> {
    await this.recording.run(async () => {
      this.result = result;
      this.showsResults = false;
      // A choice that is still on its way may be refused: then another one stands, which the user hasn't judged by.
      const { wo_task_result } = this.task;
      await this.instructions()?.choosing;
      if (this.task.wo_task_result !== wo_task_result || (await this.reading()?.isSettled()) === false) return;
      const lack = this.lackOf(result);
      if (lack) return void this.dialogCtrl.stdAlert('ALERT', lack, 'CLOSE');
      if (this.needsRemark && !this.task.wo_task_remark) return this.remark()?.setFocus();
      if (this.needsPicture && !this.hasPicture && !(await this.takeNeededPicture())) return;
      await (result === NOT_AVAILABLE ? this.recordNotAvailable() : this.recordFeedbackTask(result));
    });
  }

  private upload(file: Attachment, { wo_id, wo_task_id }: WoTask): void {
    this.hasPicture ||= file.source === 1 && wo_task_id === this.task.wo_task_id;
    void this.taskCtrl.uploadFile(attachmentEntry(file, 'wo_task', wo_task_id), wo_id);
  }

  private lackOf(result: number): string {
    const reading = this.reading();
    if (reading?.isMissing && [ACTION_DONE, ISSUE_FIXED, PROBLEM_FOUND].includes(result)) {
      return 'PLEASE_INPUT_PARAMETER_TASK';
    }
    if (reading?.isUnsaved) return 'PARAMETER_TASK_NOT_SAVED';
    const lacksChoice = this.hasChoice && result === ACTION_DONE && this.task.wo_task_result === '';
    return lacksChoice ? 'WO_P.DIALOG.TASK_BUTTON_NOT_PRESSED' : '';
  }

  private async takeNeededPicture(): Promise<boolean> {
    const options = { name: captureName(this.suffix), source: 1, quality: this.config_82 };
    const name = await this.attCtrl.takePicture(options).catch(() => undefined);
    if (name) this.keepFile({ name, ext: extensionOf(name), source: 1 });
    else void this.dialogCtrl.stdAlert('ALERT', 'PICTURE_REQUIRED', 'CLOSE');
    return !!name;
  }

  private async recordFeedbackTask(result: number): Promise<void> {
    const { task } = this;
    if (this.taskCtrl.sync_task.entries.filter(({ queued }) => !queued.refusal).length >= OFFLINE_RESULTS) {
      task.task_result_code = result;
      await this.taskCtrl.keepTaskResult(task);
      return this.checkNextTask();
    }
    const outcome = await this.record(task, result);
    if (outcome === 'refused') return;
    const isTaken = outcome === 'sent' || this.taskCtrl.isSlow;
    if (result === PROBLEM_FOUND && isTaken && (await this.followUp(task))) return;
    await this.checkNextTask();
  }

  private async recordNotAvailable(): Promise<void> {
    const { task } = this;
    const outcome = await this.record(task, NOT_AVAILABLE);
    if (outcome === 'refused') return;
    if (!(await this.recorder.wantsForAsset())) return this.checkNextTask();
    if (await this.dialogCtrl.whileLoading(this.recorder.recordForAsset(task))) await this.dismiss();
  }

  private async record(task: WoTask, result: number): Promise<RecordOutcome> {
    const { recordedRemark } = this;
    const typed = task.wo_task_remark;
    const recording = this.recorder.record(task, result);
    // What was typed would have to come back, and to the others belongs a question.
    const isTap = typed === recordedRemark && ![PROBLEM_FOUND, NOT_AVAILABLE].includes(result);
    const glance = new Promise<RecordOutcome>((resolve) => setTimeout(() => resolve('waiting'), GLANCE));
    const outcome = await (isTap ? Promise.race([recording, glance]) : this.dialogCtrl.whileLoading(recording));
    this.recordedRemark = task.wo_task_remark;
    if (outcome === 'refused' && typed !== recordedRemark) {
      // What was typed stays, behind what a colleague has written meanwhile.
      const theirs = this.recordedRemark === recordedRemark ? '' : this.recordedRemark;
      task.wo_task_remark = [theirs, typed].filter(Boolean).join('\n');
    }
    return outcome;
  }

  /** Offers to have the problem solved; true when the user is on his way to do so. */
  private async followUp(task: WoTask): Promise<boolean> {
    const { asset_code, asset_name, wo_id, wo_task_remark } = task;
    const asset = { asset_code, asset_name };
    const ask = (question: string) => this.dialogCtrl.stdConfirm('CONFIRM', question, 'OK', 'NO');
    if (this.wf_05 > 0) {
      if (!(await ask('WANT_TO_CREATE_FOLLOW_UP_WO'))) return false;
      await this.navigation.push('WoCreatePage', { ...asset, wo_previous_wo_id: wo_id, wo_name: wo_task_remark });
      return true;
    }
    if (this.ur_01 <= 1 || !(await ask('WANT_TO_CREATE_FOLLOW_UP_REQUEST'))) return false;
    await this.navigation.push('MrCreatePage', {
      asset,
      mr_previous_wo_id: wo_id,
      mr_name: wo_task_remark,
      mr_description: this.dialogCtrl.text('REQUEST_CREATED_FROM_WO', { wo_id: String(wo_id) }),
    });
    return true;
  }

  /** The next asset is the list's affair: there the technician has to walk first. */
  private async checkNextTask(): Promise<void> {
    const next = this.taskCtrl.getNextTask(this.task.wo_task_id);
    if (!next) return this.dismiss();
    if (Number(next.wo_task_man_scan) === QR_CODE && !(await this.scanCheck.scanQRcode(next))) return this.dismiss();
    this.showTask(next, false);
  }

  private showTask(task: WoTask, isFirst: boolean): void {
    this.task = task;
    this.scanningTag = this.scanCheck.dueTag(task, isFirst);
    this.result = ACTION_DONE;
    this.hasPicture = false;
    this.recordedRemark = task.wo_task_remark;
    this.keepFile = (file) => this.upload(file, task);
  }

  private get allTasks(): WoTask[] {
    return this.taskCtrl.task_data.flatMap(({ asset_task }) => asset_task);
  }
}
