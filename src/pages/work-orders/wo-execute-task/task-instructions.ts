import { Component, inject, input, OnInit, OnDestroy } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import type { Freefield } from '../../../providers/records/basic-data';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { TaskProvider } from '../../../providers/offline/task-provider';
import { TASK_RESULTS, type WoTask } from '../../../providers/records/work-order-task';
import { TaskPictures } from './task-pictures';

/** What is to be done: the task's texts, its reference picture, and the choices that it may offer as its result. */
@Component({
  selector: 'task-instructions',
  imports: [SCREEN_PARTS, IonBadge],
  templateUrl: './task-instructions.html',
  styleUrl: './task-instructions.css',
})
export class TaskInstructions implements OnInit, OnDestroy {
  private readonly taskCtrl = inject(TaskProvider);
  private readonly basicCtrl = inject(BasicDataProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly pictures = inject(TaskPictures);
  /** Settled once the last choice stands, or is taken back. */
  choosing?: Promise<void>;

  readonly task = input.required<WoTask>();
  /** Any result needs a photo. */
  readonly needsPicture = input(false);

  protected picture = '';
  private isClosed = false;

  async ngOnInit(): Promise<void> {
    const file = await this.pictures.find(this.task().mp_task_attachment);
    if (file && !this.isClosed) this.picture = URL.createObjectURL(file);
  }

  ngOnDestroy(): void {
    this.isClosed = true;
    URL.revokeObjectURL(this.picture);
  }

  protected get result() {
    return TASK_RESULTS[Number(this.task().task_result_code)];
  }

  /** Fields without a value aren't meant for this task. */
  protected get freefields(): Freefield[] {
    return this.basicCtrl.getFreefields('eng_mp_task').filter(({ name }) => (this.task()[name] ?? '') !== '');
  }

  /** The fields can be chosen; whether that takes the place of the usual results is another question. */
  protected get canChoose(): boolean {
    return Number(this.task().mp_task_ff_clickable ?? 0) !== 0;
  }

  /** The choice shows at once, and is taken back when the server refuses it. */
  recordFreefield({ name }: Freefield): Promise<void> {
    return (this.choosing = this.choose(this.task(), name));
  }

  private async choose(task: WoTask, name: string): Promise<void> {
    const before = task.wo_task_result;
    task.wo_task_result = name;
    try {
      const reply = await this.taskCtrl.recordFreefield(task.wo_id, task.wo_task_id, name);
      if (reply) void this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
    } catch (failure) {
      if (task.wo_task_result === name) task.wo_task_result = before;
      this.dialogCtrl.handle_error(failure);
    }
  }

  openTaskAttachment(): void {
    void this.navigation.openModal('ModalImageViewer64Page', {
      file: this.pictures.fileOf(this.task().mp_task_attachment),
    });
  }
}
