import { Component, inject, viewChild } from '@angular/core';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Direction, OpenPage, pageParams } from '../../../providers/navigation/open-page';
import type { Either, Opening } from '../../../providers/navigation/pages';
import type { NewWorkOrder } from '../../../providers/offline/new-work-order';
import type { Queued } from '../../../providers/offline/entries';
import type { CreationOpener } from './proposed-work-order';
import { QueuedWorkOrder } from './queued-work-order';
import { WorkOrderCreation } from './wo-creation';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    /** An entry of the queue is opened again, anything else says for what a new work order is. */
    WoCreatePage: Opening<Either<Partial<CreationOpener>, Queued<NewWorkOrder>>>;
  }
}

/** Creates a work order; one that waits for the network is worked on here meanwhile. */
@Component({
  selector: 'page-wo-create',
  imports: [QueuedWorkOrder, WorkOrderCreation],
  template: `
    @if (isQueued) {
      <queued-work-order />
    } @else {
      <wo-creation />
    }
  `,
})
export class WoCreatePage {
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly page = inject(OpenPage);
  private readonly creation = viewChild(WorkOrderCreation);
  private readonly queued = viewChild(QueuedWorkOrder);
  protected readonly isQueued = pageParams<'WoCreatePage'>().queued !== undefined;
  private isOpened = false;

  ionViewDidEnter(): void {
    if (!this.isOpened) void this.creation()?.begin();
    this.isOpened = true;
  }

  canLeave(direction: Direction): boolean | Promise<boolean> {
    if (direction === 'forward') return true;
    this.queued()?.leave();
    return this.creation()?.mayLeave() ?? this.dialogCtrl.mayLeave(direction, this.page.unreadable.size > 0);
  }
}
