import { Component, DoCheck, inject, NgZone, OnDestroy, viewChild } from '@angular/core';
import { CaptureBar } from '../../../components/attachments/capture-bar';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { pageParams } from '../../../providers/navigation/open-page';
import type { NewWorkOrder } from '../../../providers/offline/new-work-order';
import type { Queued } from '../../../providers/offline/entries';
import { TaskProvider } from '../../../providers/offline/task-provider';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { CONFIG, photoQuality } from '../../../providers/records/site-config';
import { QueuedWork } from './queued-work';
import { WorkOrderForm } from './work-order-form';

/** So long after a change the device has it, in milliseconds: a typed text isn't written letter by letter. */
const PAUSE = 300;

/** A work order that was created without network. Its record is the queue's own, and every change of it is kept. */
@Component({
  selector: 'queued-work-order',
  imports: [SCREEN_PARTS, CaptureBar, QueuedWork, WorkOrderForm],
  template: `
    <page-header heading="WORK_ORDER_NOT_SYNCED" />
    <ion-content>
      @if (item.queued.refusal; as refusal) {
        <p class="hint wrong" role="status">{{ refusal }}</p>
      }
      <work-order-form #form [wo]="item">
        <queued-work [wo]="item" />
      </work-order-form>
    </ion-content>
    <ion-footer>
      <div class="actions">
        <capture-bar [attachments]="item.attachments" [quality]="quality" (added)="form.askName()" />
      </div>
    </ion-footer>
  `,
  styles: ':host { display: contents; }',
})
export class QueuedWorkOrder implements DoCheck, OnDestroy {
  private readonly taskCtrl = inject(TaskProvider);
  private readonly zone = inject(NgZone);
  private readonly work = viewChild.required(QueuedWork);

  readonly item = pageParams<'WoCreatePage'>() as Queued<NewWorkOrder>;
  protected readonly quality = photoQuality(inject(BasicDataProvider).config(CONFIG.photo_quality));
  private stored = JSON.stringify(this.item);
  private timer?: ReturnType<typeof setTimeout>;

  ngDoCheck(): void {
    this.zone.runOutsideAngular(() => (this.timer ??= setTimeout(() => this.keep(), PAUSE)));
  }

  ngOnDestroy(): void {
    this.keep();
  }

  /** Text that was typed and not saved isn't given up. */
  leave(): void {
    this.work().saveFeedback();
    this.keep();
  }

  private keep(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
    const item = JSON.stringify(this.item);
    if (item === this.stored) return;
    this.stored = item;
    void this.taskCtrl.sync_new_wo.store();
  }
}
