import { Component, ElementRef, inject, viewChild } from '@angular/core';
import { IonProgressBar } from '@ionic/angular/ion-progress-bar';
import { HelpComponent } from '../../../components/help/help.component';
import { RecordHead } from '../../../components/record-head';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { type Direction, OpenPage, pageParams } from '../../../providers/navigation/open-page';
import { TaskProvider } from '../../../providers/offline/task-provider';
import { ClosedWorkOrder } from '../closed-work-order';
import type { WorkOrderHandBack } from '../lists/work-order-list-item';
import { WorkOrderExecution } from './execution';
import { WorkOrderAssetActions } from './wo-asset-actions';
import { WorkOrderInformation } from './wo-information';
import { WorkOrderProcedures } from './wo-procedures';
import { WorkOrderAuthorization } from './wo-authorization';
import { WorkOrderLinkedRecords } from './wo-linked-records';
import { WorkOrderFiles } from './wo-files';
import { WorkOrderTasks } from './wo-tasks';
import { WorkOrderFollowUps } from './wo-follow-ups';
import { WorkOrderFeedback } from './wo-feedback';
import { WorkOrderSpareParts } from './wo-spare-parts';
import { WorkOrderEmployees } from './wo-employees';
import { WorkOrderFailureAnalysis } from './wo-failure-analysis';
import { WorkOrderMore } from './wo-more';
import { WorkOrderAcceptance } from './wo-acceptance';
import { WorkOrderClosing } from './wo-closing';
import { WorkOrderNextStep } from './wo-next-step';
import { WorkOrderBriefing } from './wo-briefing';
import { Closing } from './closing';
import { FeedbackRecorder } from './feedback-recorder';
import { Procedures } from './procedures';
import { Signatures } from './signatures';
import { StatusChange } from './status-change';
import { WorkedTime } from './worked-time';
import type { Either, Opening } from '../../../providers/navigation/pages';
import { RIGHTS } from '../../../providers/records/site-config';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    WoExecutePage: Opening<Either<{ id: number }, { wo_id: number }> & RowTold>;
  }
}

/** What a list already says of it shows until the rest is there. */
interface RowTold {
  name?: string;
  asset?: string;
}

/** Carries a work order from its start to its end, with and without network. A closed one is only to be read. */
@Component({
  selector: 'page-wo-execute',
  host: { '(document:visibilitychange)': 'onVisibilityChange()' },
  imports: [
    SCREEN_PARTS,
    IonProgressBar,
    HelpComponent,
    RecordHead,
    ClosedWorkOrder,
    WorkOrderAssetActions,
    WorkOrderBriefing,
    WorkOrderInformation,
    WorkOrderProcedures,
    WorkOrderAuthorization,
    WorkOrderLinkedRecords,
    WorkOrderFiles,
    WorkOrderTasks,
    WorkOrderFollowUps,
    WorkOrderFeedback,
    WorkOrderSpareParts,
    WorkOrderEmployees,
    WorkOrderFailureAnalysis,
    WorkOrderMore,
    WorkOrderAcceptance,
    WorkOrderClosing,
    WorkOrderNextStep,
  ],
  providers: [WorkOrderExecution, WorkedTime, Procedures, StatusChange, Signatures, Closing, FeedbackRecorder],
  templateUrl: './wo-execute.page.html',
  styleUrl: './wo-execute.page.css',
})
export class WoExecutePage {
  protected readonly execution = inject(WorkOrderExecution);
  private readonly statusChange = inject(StatusChange);
  private readonly signatures = inject(Signatures);
  private readonly closing = inject(Closing);
  private readonly navigation = inject(Navigation);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly taskCtrl = inject(TaskProvider);
  private readonly page = inject(OpenPage);
  private readonly tasks = viewChild(WorkOrderTasks, { read: ElementRef<HTMLElement> });
  protected readonly row = pageParams<'WoExecutePage'>();
  readonly ur_02 = inject(AuthProvider).getUserRight(RIGHTS.work_orders);

  /** Also on the way back from the screens above, which change the work order on the server. */
  ionViewWillEnter(): void {
    void this.execution.display_wo();
  }

  /** The system may end an app that nobody looks at, without a word. */
  protected onVisibilityChange(): void {
    if (document.hidden) void this.execution.keepCopy();
  }

  ionViewWillLeave(): void {
    this.execution.leave();
  }

  handBack(): WorkOrderHandBack | undefined {
    return this.execution.handBack();
  }

  editWO(): void {
    void this.navigation.push('WoEditPage', { wo_id: this.execution.wo_id });
  }

  /** The work has begun: what is to be done comes into view. */
  showTasks(): void {
    setTimeout(() => this.tasks()?.nativeElement.scrollIntoView({ behavior: 'smooth' }));
  }

  getAsset(): void {
    const { asset_code: code, asset_name: name } = this.execution.wo;
    void this.navigation.push('AssetRegisterPage', { code, name });
  }

  /** The screen closes with these steps: a field that is filled in meanwhile would come too late. */
  protected get isEnding(): boolean {
    return this.statusChange.isFinishing || this.signatures.saving.busy || this.closing.isArchiving;
  }

  /** What waits for the network takes the bottom of the screen. */
  get hidesTabBar(): boolean {
    return this.taskCtrl.nbToSync() > 0;
  }

  /** What waits for the network is safe on the device, but the user should know that the server lacks it. */
  canLeave(direction: Direction): boolean | Promise<boolean> {
    if (this.execution.newFeedback || this.page.unreadable.size) return this.dialogCtrl.mayLeave(direction, true);
    if (direction === 'forward' || !this.taskCtrl.nbToSync()) return true;
    return this.dialogCtrl.stdConfirm('CONFIRM', 'HAVE_OFF_LINE_DATA', 'OK', 'CANCEL');
  }
}
