import { Component, inject, OnDestroy, viewChild } from '@angular/core';
import { CaptureBar } from '../../../components/attachments/capture-bar';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Action } from '../../../providers/action';
import { AttachmentProvider } from '../../../providers/records/attachment-provider';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { DataServiceProvider } from '../../../providers/server/data-service-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { OpenPage, pageParams } from '../../../providers/navigation/open-page';
import { CONFIG, photoQuality } from '../../../providers/records/site-config';
import { TaskProvider } from '../../../providers/offline/task-provider';
import { FAILURE_LEVELS } from '../failure/failure-levels';
import { proposedWorkOrder, CreationOpener } from './proposed-work-order';
import { FailureCodeRow } from './failure-code-row';
import { WorkOrderForm } from './work-order-form';

/** Reports a failure, or orders work, with a new work order. */
@Component({
  selector: 'wo-creation',
  imports: [SCREEN_PARTS, CaptureBar, FailureCodeRow, WorkOrderForm],
  template: `
    <page-header heading="CREATE_WORK_ORDER" />
    <ion-content>
      <work-order-form #form [wo]="item">
        @if (hasFailureMode) {
          <failure-code-row last [wo]="item" [level]="failureMode" />
        }
      </work-order-form>
    </ion-content>
    <form-footer label="CREATE" [disabled]="!form.isValid || creating.busy" (save)="createWO()">
      <capture-bar [attachments]="item.attachments" [quality]="quality" (added)="form.askName()" />
    </form-footer>
  `,
  styles: ':host { display: contents; }',
})
export class WorkOrderCreation implements OnDestroy {
  private readonly attCtrl = inject(AttachmentProvider);
  private readonly basicCtrl = inject(BasicDataProvider);
  private readonly dataService = inject(DataServiceProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly page = inject(OpenPage);
  private readonly taskCtrl = inject(TaskProvider);
  private readonly form = viewChild.required(WorkOrderForm);
  private readonly captureBar = viewChild.required(CaptureBar);

  readonly item = proposedWorkOrder(
    pageParams<'WoCreatePage'>() as Partial<CreationOpener>,
    this.basicCtrl.basic_data,
    inject(AuthProvider).preferences.speciality.id,
  );
  protected readonly failureMode = FAILURE_LEVELS[0];
  protected readonly hasFailureMode = Number(this.basicCtrl.config(CONFIG.failure_levels).split(',')[0] || 1) === 1;
  protected readonly quality = photoQuality(this.basicCtrl.config(CONFIG.photo_quality));

  readonly creating = new Action();
  private readonly untouched = this.typed;
  /** The user leaves, and the photos go. */
  private isGivenUp = false;

  /** A photo says more than a name, and is taken while the phone is still in the hand. */
  async begin(): Promise<void> {
    if (this.basicCtrl.config(CONFIG.photo_first) !== '0') await this.captureBar().takePicture(1);
  }

  async createWO(): Promise<void> {
    const { isValid, asksImpact } = this.form();
    if (!isValid) return;
    this.isGivenUp = false;
    await this.creating.run(async () => {
      const id = await this.taskCtrl.createWorkOrder(this.item, asksImpact);
      void this.dataService.clearGroup('searchWorkOrders');
      if (id) void this.dialogCtrl.presentToast(this.dialogCtrl.text('WORK_ORDER_NO_CREATED', { id: String(id) }));
      await this.navigation.closePage(this.page.instance ?? this);
    }, 'UPLOADING');
  }

  async mayLeave(): Promise<boolean> {
    this.isGivenUp = this.typed === this.untouched || (await this.dialogCtrl.confirmLeave());
    return this.isGivenUp;
  }

  ngOnDestroy(): void {
    if (this.isGivenUp) for (const { name } of this.item.attachments) void this.attCtrl.discard(name);
  }

  /** All but the files: the camera opens by itself. */
  private get typed(): string {
    return JSON.stringify({ ...this.item, attachments: undefined });
  }
}
