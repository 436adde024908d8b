import { Component, DoCheck, inject, OnDestroy, viewChild } from '@angular/core';
import { NgTemplateOutlet } from '@angular/common';
import { IonInput } from '@ionic/angular/ion-input';
import { IonSelect } from '@ionic/angular/ion-select';
import { IonSelectOption } from '@ionic/angular/ion-select-option';
import dayjs from 'dayjs';
import { AssetRow } from '../../../components/asset-row/asset-row';
import { AttachmentList } from '../../../components/attachments/attachment-list';
import { CaptureBar } from '../../../components/attachments/capture-bar';
import { DateField } from '../../../components/date-field/date-field';
import { PickerRow } from '../../../components/picker-row/picker-row';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Action } from '../../../providers/action';
import type { Attachment } from '../../../providers/attachment';
import { AttachmentProvider } from '../../../providers/attachment-provider';
import { AuthProvider } from '../../../providers/auth-provider';
import { BasicDataProvider } from '../../../providers/basic-data-provider';
import { DataServiceProvider } from '../../../providers/data-service-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import type { CodeName } from '../../../providers/login';
import { Navigation } from '../../../providers/navigation/navigation';
import { Direction, pageParams } from '../../../providers/navigation/open-page';
import type { NewWorkOrder } from '../../../providers/offline/new-work-order';
import type { Queued } from '../../../providers/offline/offline-queue';
import { serverTime, toLocalIso } from '../../../providers/server-time';
import { TaskProvider } from '../../../providers/task-provider';
import { WorkOrderCodeRow } from '../code-row';
import { FAILURE_LEVELS } from '../failure-levels';
import { blankWorkOrder, CreationOpener } from './blank-work-order';
import { FailureCodeRow } from './failure-code-row';
import { QueuedWork } from './queued-work';
import type { Either, Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    WoCreatePage: Opening<Either<Partial<CreationOpener>, Queued<NewWorkOrder>>>;
  }
}

/**
 * Creates a work order. One that was created without network is opened here again: its record is the queue's own, and
 * every change of it is kept at once.
 */
@Component({
  selector: 'page-wo-create',
  imports: [
    SCREEN_PARTS,
    AssetRow,
    AttachmentList,
    CaptureBar,
    DateField,
    FailureCodeRow,
    IonSelect,
    IonSelectOption,
    NgTemplateOutlet,
    PickerRow,
    QueuedWork,
    WorkOrderCodeRow,
  ],
  templateUrl: './wo-create.page.html',
})
export class WoCreatePage implements DoCheck, OnDestroy {
  private readonly attCtrl = inject(AttachmentProvider);
  private readonly basicCtrl = inject(BasicDataProvider);
  private readonly dataService = inject(DataServiceProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly taskCtrl = inject(TaskProvider);
  private readonly nameInput = viewChild.required<IonInput>('nameInput');
  private readonly queuedWork = viewChild(QueuedWork);
  private readonly captureBar = viewChild.required(CaptureBar);

  private readonly params = pageParams<'WoCreatePage'>();
  readonly isQueued = this.params.queued !== undefined;
  readonly item = this.isQueued
    ? (this.params as Queued<NewWorkOrder>)
    : blankWorkOrder(this.params, this.basicCtrl.basic_data, inject(AuthProvider).preferences.speciality.id);

  readonly f_impacts = this.basicCtrl.basic_data?.f_impacts ?? [];
  readonly failureMode = FAILURE_LEVELS[0];
  asksImpact = false;
  f_impact_req = false;
  responsible_req = false;
  display_fm = true;
  /** The quality of photos, in percent. */
  config_82 = 90;

  readonly creating = new Action();
  private readonly configured = this.readConfig();
  private saved = JSON.stringify(this.item);
  private readonly untouched = this.typed;
  private isOpened = false;
  /** The user leaves, and the photos go. */
  private isGivenUp = false;

  /** A photo says more than a name, and is taken while the phone is still in the hand. */
  async ionViewDidEnter(): Promise<void> {
    if (this.isOpened || this.isQueued) return;
    this.isOpened = true;
    await this.configured;
    if ((await this.basicCtrl.getConfig(93)) !== '0') await this.captureBar().takePicture(1);
  }

  ngDoCheck(): void {
    if (!this.isQueued) return;
    const item = JSON.stringify(this.item);
    if (item === this.saved) return;
    this.saved = item;
    void this.taskCtrl.sync_new_wo.store();
  }

  get isValid(): boolean {
    const { asset_code, wo_name, wo_responsible_id, wo_impact_function } = this.item;
    return Boolean(
      asset_code &&
      wo_name &&
      (wo_responsible_id || !this.responsible_req) &&
      (wo_impact_function || !this.asksImpact || !this.f_impact_req),
    );
  }

  /** To the minute. */
  get now(): string {
    return serverTime().slice(0, 16);
  }

  get targetProposal(): string {
    const { wo_schedule_time } = this.item;
    return wo_schedule_time && toLocalIso(dayjs(wo_schedule_time).add(2, 'hours').toDate());
  }

  setAsset({ code, name }: Pick<CodeName, 'code' | 'name'>): void {
    const isOther = code !== this.item.asset_code;
    this.item.asset_code = code;
    this.item.wo_asset_name = name;
    if (isOther) this.askName();
  }

  setResponsible({ id, code, name }: CodeName): void {
    this.item.wo_responsible_id = id;
    this.item.wo_responsible = `${code} ${name}`;
  }

  removeAtt(attachment: Attachment): void {
    this.item.attachments.splice(this.item.attachments.indexOf(attachment), 1);
    void this.attCtrl.discard(attachment.name);
  }

  /** Once the asset is there, only the name is missing. */
  askName(): void {
    if (this.item.asset_code && !this.item.wo_name) void this.nameInput().setFocus();
  }

  async createWO(): Promise<void> {
    if (this.isQueued) return this.navigation.closePage(this);
    if (!this.isValid) return;
    this.isGivenUp = false;
    await this.creating.run(async () => {
      const id = await this.taskCtrl.createWorkOrder(this.item, this.asksImpact);
      void this.dataService.clearGroup('searchWorkOrders');
      if (id) void this.dialogCtrl.presentToast(this.dialogCtrl.text('WORK_ORDER_NO_CREATED', { id: String(id) }));
      await this.navigation.closePage(this);
    }, 'UPLOADING');
  }

  async canLeave(direction: Direction): Promise<boolean> {
    if (direction === 'forward') return true;
    // Text that was typed and not saved isn't given up.
    this.queuedWork()?.saveFeedback();
    this.isGivenUp = !this.isQueued && (this.typed === this.untouched || (await this.dialogCtrl.confirmLeave()));
    return this.isQueued || this.isGivenUp;
  }

  ngOnDestroy(): void {
    if (this.isGivenUp) for (const { name } of this.item.attachments) void this.attCtrl.discard(name);
  }

  /** All but the files: the camera opens by itself. */
  private get typed(): string {
    return JSON.stringify({ ...this.item, attachments: undefined });
  }

  private async readConfig(): Promise<void> {
    const config = (number: number) => this.basicCtrl.getConfig(number);
    this.asksImpact = [1, 3].includes(Number(await config(48)));
    this.f_impact_req = Number(await config(33)) === 1;
    this.responsible_req = Number(await config(56)) === 1;
    this.display_fm = Number((await config(11)).split(',')[0] || 1) === 1;
    const quality = await config(82);
    if (quality) this.config_82 = Number(quality) || 70;
  }
}
