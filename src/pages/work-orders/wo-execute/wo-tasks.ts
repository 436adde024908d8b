import { Component, ElementRef, inject, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonItemOption } from '@ionic/angular/ion-item-option';
import { IonItemOptions } from '@ionic/angular/ion-item-options';
import { IonItemSliding } from '@ionic/angular/ion-item-sliding';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { OpenPage } from '../../../providers/navigation/open-page';
import { QrScannerProvider } from '../../../providers/qr-scanner-provider';
import { TaskProvider } from '../../../providers/offline/task-provider';
import { TASK_RESULTS, type TaskGroup, type WoTask } from '../../../providers/records/work-order-task';
import { ScanCheck } from '../tasks/scan-check';
import { TaskGroupHeading } from '../tasks/task-group-heading';
import { TaskLabel } from '../tasks/task-label';
import { ACTION_DONE, isDone, isOpen, NOT_AVAILABLE, PROBLEM_FOUND } from '../tasks/task-result';
import { TaskRecorder } from '../tasks/task-recorder';
import { WorkOrderExecution } from './execution';
import { FeedbackRecorder } from './feedback-recorder';
import { TaskOpener } from './task-opener';
import { assetCode } from './task-order';
import { RecordSection } from '../../../components/record-section/record-section';

/** Which assets show: all, those with open tasks, or the one whose label was scanned. */
const [ALL, NOT_DONE_ONLY, SCANNED] = [0, 1, 2];

/** What is to be done, by asset. */
@Component({
  selector: 'wo-tasks',
  imports: [SCREEN_PARTS, IonItemOption, IonItemOptions, IonItemSliding, TaskGroupHeading, TaskLabel, RecordSection],
  providers: [TaskOpener],
  templateUrl: './wo-tasks.html',
  styleUrl: './wo-tasks.css',
})
export class WorkOrderTasks {
  protected readonly execution = inject(WorkOrderExecution);
  protected readonly opener = inject(TaskOpener);
  protected readonly feedback = inject(FeedbackRecorder);
  private readonly recorder = inject(TaskRecorder);
  private readonly scanCheck = inject(ScanCheck);
  private readonly taskCtrl = inject(TaskProvider);
  private readonly qrscanner = inject(QrScannerProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly page = inject(OpenPage);

  private readonly section = viewChild(RecordSection);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  display_all_task = ALL;
  task_asset_code = '';
  /** The place of the open group among all; one at most. */
  shownGroup = this.nextGroup(0);
  protected search?: AbortController;

  protected readonly filters = [
    { mode: NOT_DONE_ONLY, text: 'NOT_DONE' },
    { mode: ALL, text: 'ALL' },
  ];
  protected readonly SCANNED = SCANNED;
  protected readonly ACTION_DONE = ACTION_DONE;
  protected readonly PROBLEM_FOUND = PROBLEM_FOUND;
  protected readonly RESULTS = TASK_RESULTS;

  protected get summary(): string {
    const tasks = this.execution.tasks.flatMap(({ asset_task }) => asset_task);
    return `${tasks.length - tasks.filter(isOpen).length} / ${tasks.length}`;
  }

  protected isGroupListed(group: TaskGroup): boolean {
    if (this.display_all_task === NOT_DONE_ONLY) return !isDone(group);
    return this.display_all_task === ALL || assetCode(group) === this.task_asset_code;
  }

  toggleGroup(index: number): void {
    this.shownGroup = this.shownGroup === index ? -1 : index;
  }

  constructor() {
    this.execution.unfinished.pipe(takeUntilDestroyed()).subscribe(() => this.showOpen());
  }

  /** Opens the first asset that has something left, in a list of such assets only. */
  private showOpen(): void {
    this.section()?.open.set(true);
    this.display_all_task = NOT_DONE_ONLY;
    this.shownGroup = this.nextGroup(0);
    setTimeout(() => this.element.scrollIntoView({ behavior: 'smooth' }));
  }

  async displayAllTask(mode: number): Promise<void> {
    this.display_all_task = mode;
    this.task_asset_code = '';
    if (mode === SCANNED) await this.showScannedAsset();
  }

  /** The task's screen may have gone on to the asset's last task: then the next asset is due. */
  async executeTask(task: WoTask): Promise<void> {
    await this.opener.executeTask(task);
    const group = this.execution.tasks[this.shownGroup];
    if (group && isDone(group)) this.shownGroup = this.nextGroup(this.shownGroup);
  }

  async feedabckTask(task: WoTask, row: IonItemSliding): Promise<void> {
    const message = `${this.dialogCtrl.text('TASK')}: ${task.task_name}`;
    const answer = await this.dialogCtrl.stdPrompt('REMARKS', message, 'SAVE', 'CANCEL');
    void row.close();
    if (!answer) return;
    const before = task.wo_task_remark;
    const typed = (task.wo_task_remark = answer.inputted_text);
    const isRefused = (await this.recorder.record(task)) === 'refused';
    // A colleague's may stand there by now.
    if (isRefused && task.wo_task_remark === typed) task.wo_task_remark = before;
  }

  /** The question doesn't wait for the network. */
  async eqpNotAvailable(task: WoTask, row: IonItemSliding): Promise<void> {
    void row.close();
    if (this.opener.needsPicture(task)) return this.executeTask(task);
    const recording = this.recorder.record(task, NOT_AVAILABLE);
    if ((await this.recorder.wantsForAsset()) && (await recording) !== 'refused') {
      await this.recorder.recordForAsset(task);
    }
  }

  openAsset({ asset }: TaskGroup): void {
    const [code, ...name] = asset.split(' ');
    void this.navigation.push('AssetRegisterPage', { code, name: name.join(' ') });
  }

  /** Finds a task by the tag on the equipment. A second tap, or another screen, ends the search. */
  async searchAssetNFC(): Promise<void> {
    if (this.search) return this.search.abort();
    const search = (this.search = new AbortController());
    const { signal } = search;
    this.page.element?.addEventListener('ionViewWillLeave', () => search.abort(), { signal });
    const code = await this.scanCheck.readNfcText(signal);
    this.search = undefined;
    if (code === undefined || signal.aborted) return;
    search.abort();
    const tasks = this.execution.tasks.flatMap(({ asset_task }) => asset_task);
    const task = tasks.find(({ rfid_code }) => rfid_code === code);
    if (!task) return;
    this.taskCtrl.last_nfc_code = code;
    await this.executeTask(task);
  }

  /** Its tasks need no second scan. */
  private async showScannedAsset(): Promise<void> {
    const text = await this.qrscanner.scanText(this.dialogCtrl.text('SCAN_QR_CODE_ASSET'));
    if (!text) return void this.displayAllTask(ALL);
    const code = this.qrscanner.getAssetCode(text).trim();
    this.task_asset_code = this.taskCtrl.last_qr_code = code;
    this.shownGroup = this.execution.tasks.findIndex((group) => assetCode(group) === code);
    if (this.shownGroup >= 0) return;
    if (await this.dialogCtrl.stdConfirm('ALERT', 'ASSET_NOT_FOUND_IN_WO', 'OPEN', 'CLOSE')) {
      await this.navigation.push('AssetRegisterPage', { code });
    }
  }

  /** The first one with open tasks, from the given place on and around. */
  private nextGroup(from: number): number {
    const { tasks } = this.execution;
    const next = tasks.findIndex((group, index) => index >= from && !isDone(group));
    return next >= 0 ? next : tasks.findIndex((group) => !isDone(group));
  }
}
