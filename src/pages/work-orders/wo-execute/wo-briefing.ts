import { Component, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { HtmlText } from '../../../components/html-text';
import { WorkOrderExecution } from './execution';

/** What everybody has to read before the work: dangers first, then what is to be done. */
@Component({
  selector: 'wo-briefing',
  imports: [HtmlText, IonIcon, TranslatePipe],
  templateUrl: './wo-briefing.html',
  styleUrl: './wo-briefing.css',
})
export class WorkOrderBriefing {
  protected readonly execution = inject(WorkOrderExecution);

  /** What the asset asks for before the start; the signature has its own part of the screen. */
  get reminder(): string | undefined {
    return { 1: 'REMINDER_NEED_AUTHORIZATION', 3: 'REMINDER_NEED_PERMIT' }[
      Number(this.execution.wo.asset_authorisation_required)
    ];
  }
}
