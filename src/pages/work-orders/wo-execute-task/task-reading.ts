import { AfterViewInit, Component, inject, input, OnDestroy, OnInit, output, viewChild } from '@angular/core';
import { IonInput } from '@ionic/angular/ion-input';
import { FigurePipe } from '../../../components/figure.pipe';
import { LimitBanner } from '../../../components/limit-banner';
import { NumberInput } from '../../../components/form/number-input';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Action } from '../../../providers/action';
import { DialogProvider } from '../../../providers/dialog-provider';
import { MeasuringDevice } from '../../../providers/measuring-device';
import { Navigation } from '../../../providers/navigation/navigation';
import { OpenPage } from '../../../providers/navigation/open-page';
import type { Data } from '../../../providers/server/eam-server';
import { RequestFailure } from '../../../providers/server/request-failure';
import { ReadingResult, TaskProvider } from '../../../providers/offline/task-provider';
import type { WoTask } from '../../../providers/records/work-order-task';

const LIMITS: Record<string, { text: string; isAlarm: boolean }> = {
  warning_high: { text: 'WARNING_HIGH_REACHED', isAlarm: false },
  warning_low: { text: 'WARNING_LOW_REACHED', isAlarm: false },
  alarm_high: { text: 'ALARM_HIGH_REACHED', isAlarm: true },
  alarm_low: { text: 'ALARM_LOW_REACHED', isAlarm: true },
};

/** How long the screen needs until a field can take the focus. */
const FOCUS_DELAY = 500;

/** Takes the value of the parameter that a task asks for: typed, or from the measuring device. */
@Component({
  selector: 'task-reading',
  imports: [SCREEN_PARTS, LimitBanner, NumberInput],
  providers: [FigurePipe],
  templateUrl: './task-reading.html',
  styleUrl: './task-reading.css',
})
export class TaskReading implements OnInit, AfterViewInit, OnDestroy {
  private readonly taskCtrl = inject(TaskProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly page = inject(OpenPage);
  private readonly device = inject(MeasuringDevice);
  private readonly figure = inject(FigurePipe);
  private readonly field = viewChild.required(IonInput);

  readonly task = input.required<WoTask>();
  /** The server doesn't know the parameter: the task can't be done. */
  readonly unknown = output();

  protected reading?: number | string | null;
  /** The limit that the last reading has passed. */
  protected limit?: { text: string; isAlarm: boolean };
  protected readonly saving = new Action();
  private lastSave = Promise.resolve(true);
  private ble_prompting = false;
  private focusing?: ReturnType<typeof setTimeout>;
  private readonly measured = this.device.readings.subscribe((value) => void this.confirmReading(value));

  ngOnInit(): void {
    this.reading = this.task().reading;
  }

  ngAfterViewInit(): void {
    if (!this.device.connected) this.focusing = setTimeout(() => void this.field().setFocus(), FOCUS_DELAY);
  }

  ngOnDestroy(): void {
    clearTimeout(this.focusing);
    this.measured.unsubscribe();
  }

  get isMissing(): boolean {
    return !isReading(this.reading);
  }

  get isUnsaved(): boolean {
    const saved = this.task().reading;
    return !this.isMissing && !(isReading(saved) && Number(saved) === Number(this.reading));
  }

  /** Waits for a reading on its way. False when it tells what the user hasn't judged by. */
  async isSettled(): Promise<boolean> {
    return !this.saving.busy || this.lastSave;
  }

  async saveReading(): Promise<void> {
    if (this.isMissing) return this.field().setFocus();
    if (!this.saving.busy) await (this.lastSave = this.save());
  }

  private async save(): Promise<boolean> {
    const task = this.task();
    const value = Number(this.reading);
    this.limit = undefined;
    const result = await this.saving.run(() => this.send(task, value));
    if (!result) return Number(task.reading) === value;
    void this.dialogCtrl.presentToast('SUCCESSFULLY_SAVED');
    await this.tellLimit(task, result);
    return !this.limit;
  }

  private async send(task: WoTask, value: number): Promise<ReadingResult | undefined> {
    try {
      const late = ({ data }: Partial<Data<ReadingResult>>) => void (data && this.tellLimit(task, data));
      const reply = await this.taskCtrl.saveTaskReading(task.parameter_code, value, task, late);
      task.reading = value;
      return reply?.data;
    } catch (failure) {
      if (failure instanceof RequestFailure && failure.code === 404) this.unknown.emit();
      throw failure;
    }
  }

  private async tellLimit(task: WoTask, { result_reading = '', level = '', wo_issued }: ReadingResult): Promise<void> {
    const limit = LIMITS[result_reading];
    task.in_alarm = limit?.isAlarm;
    if (!limit) return;
    const text = this.dialogCtrl.text(limit.text, { level: String(level), unit: ` ${task.parameter_unit}` });
    this.limit = { ...limit, text };
    await this.dialogCtrl.stdAlert('ALERT', text, 'CLOSE');
    if (!limit.isAlarm || Number(wo_issued) !== 0 || !this.navigation.mayGoOnFrom(this.page)) return;
    if (!(await this.dialogCtrl.stdConfirm('CONFIRM', 'WANT_TO_CREATE_FOLLOW_UP_WO', 'OK', 'CANCEL'))) return;
    const { asset_code, asset_name, wo_id } = task;
    await this.navigation.push('WoCreatePage', { asset_code, asset_name, wo_previous_wo_id: wo_id });
  }

  /** A value that arrives while another is asked about, or another screen is in front, is dropped. */
  private async confirmReading(value: number): Promise<void> {
    if (this.ble_prompting || !this.navigation.mayGoOnFrom(this.page)) return;
    this.ble_prompting = true;
    const reading = `${this.figure.transform(value)} ${this.task().parameter_unit}`;
    const message = this.dialogCtrl.text('CONFIRM_READING', { reading });
    const isRight = await this.dialogCtrl.stdConfirm('ALERT', message, 'OK', 'CANCEL');
    this.ble_prompting = false;
    if (!isRight) return;
    this.reading = value;
    await this.saveReading();
  }
}

function isReading(value: unknown): boolean {
  return value !== null && value !== undefined && value !== '' && !Number.isNaN(Number(value));
}
