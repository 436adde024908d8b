import { NgTemplateOutlet } from '@angular/common';
import { Component, inject, OnDestroy, viewChild } from '@angular/core';
import { AssetRow } from '../../../components/asset-row/asset-row';
import { AttachmentList } from '../../../components/attachments/attachment-list';
import { CaptureBar } from '../../../components/attachments/capture-bar';
import { DateField } from '../../../components/date-field/date-field';
import { TextRow } from '../../../components/form/text-row';
import { sameContent } from '../../../providers/same-content';
import { FreefieldRow } from '../../../components/freefields/freefield-row';
import { hasRequiredFields, isRequired, readField, writeField } from '../../../components/freefields/freefield-rows';
import { PickerRow } from '../../../components/picker-row/picker-row';
import { QuickPickerRow } from '../../../components/picker-row/quick-picker-row';
import { RichText } from '../../../components/rich-text/rich-text';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { GeoLocation, Position } from '../../../platform/geo-location';
import { Action } from '../../../providers/action';
import type { Attachment } from '../../../providers/records/attachment';
import { AttachmentProvider } from '../../../providers/records/attachment-provider';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import type { CodeName } from '../../../providers/records/code-name';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Draft } from '../../../providers/draft';
import { Data, EamServer, Items } from '../../../providers/server/eam-server';
import type { ErrorMessagePick } from '../../pickers/picks';
import type { FailureCodePick } from '../../work-orders/failure/failure-levels';
import { Navigation } from '../../../providers/navigation/navigation';
import { Direction, pageParams } from '../../../providers/navigation/open-page';
import { AttachmentEntry, attachmentEntry, Queued } from '../../../providers/offline/entries';
import { Outbox } from '../../../providers/offline/outbox';
import { endsSession } from '../../../providers/offline/refusal';
import { RunningSaves } from '../../../providers/running-saves';
import { isOffline, refusedWith } from '../../../providers/server/request-failure';
import { CONFIG, hiddenRequestFields, photoQuality } from '../../../providers/records/site-config';
import { ImpactRow } from '../../work-orders/failure/impact-row';
import { MaintenanceRequest, RequestHandBack, RequestListItem, RequestRecords, REQUESTS } from '../request';
import {
  blankRequest,
  bodyOf,
  codeMembers,
  editableRequest,
  offeredTo,
  RequestForm,
  RequestOpener,
} from './request-form';
import type { Either, Opening } from '../../../providers/navigation/pages';
import { LOOKUP, SentOnce } from '../../../providers/server/sent-once';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    MrCreatePage: Opening<Either<Partial<RequestOpener>, RequestRecords>>;
  }
}

/** The id of an error message that the user has typed. */
const NEW_MESSAGE = -1;

/** Reports a failure; until somebody has decided, its author can also correct the report here. */
@Component({
  selector: 'page-mr-create',
  imports: [
    SCREEN_PARTS,
    AssetRow,
    AttachmentList,
    CaptureBar,
    DateField,
    FreefieldRow,
    ImpactRow,
    NgTemplateOutlet,
    PickerRow,
    QuickPickerRow,
    RichText,
  ],
  templateUrl: './mr-create.page.html',
})
export class MrCreatePage implements OnDestroy {
  private readonly attCtrl = inject(AttachmentProvider);
  private readonly basicCtrl = inject(BasicDataProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly outbox = inject(Outbox);
  private readonly saves = inject(RunningSaves);
  private readonly server = inject(EamServer);
  private readonly nameInput = viewChild.required<TextRow<string>>('nameInput');
  private readonly captureBar = viewChild.required(CaptureBar);

  /** The request and its files when one is edited. The screen below keeps its own, and reads them again. */
  private readonly params = pageParams<'MrCreatePage'>();
  readonly freefields = this.basicCtrl.getFreefields('mr_list');
  private readonly draft = new Draft<RequestForm>(
    this.params.mr
      ? editableRequest(this.params.mr, this.freefields)
      : blankRequest(this.params, this.basicCtrl.basic_data),
  );
  readonly mr = this.draft.value;
  readonly mr_attachments = [...(this.params.mr_attachments ?? [])];

  readonly types = offeredTo(this.basicCtrl.basic_data, 'types');
  readonly priorities = offeredTo(this.basicCtrl.basic_data, 'priorities');
  readonly f_impacts = (this.basicCtrl.basic_data?.f_impacts ?? []).filter(({ can_request }) => Number(can_request));

  readonly show_spe = Number(this.basicCtrl.config(CONFIG.request_speciality));
  readonly f_impact_req = Number(this.basicCtrl.config(CONFIG.impact_required)) === 1;
  readonly description_req = Number(this.basicCtrl.config(CONFIG.request_description).split(',')[0]) === 2;
  protected readonly hidden = hiddenRequestFields(this.basicCtrl.config(CONFIG.hidden_request_fields));
  readonly quality = photoQuality(this.basicCtrl.config(CONFIG.photo_quality));

  protected readonly isRequired = isRequired;
  protected readonly readField = readField;
  protected readonly writeField = writeField;

  private position?: Position;
  readonly sending = new Action();
  private readonly removing = new Action();
  /** The files of the new request, from the moment when it has its number. */
  private kept: Queued<AttachmentEntry>[] = [];
  private isOpened = false;
  /** The server has it all. */
  isDone = false;
  private isGivenUp = false;
  private savedName?: string;
  /** Marks as saved what the last try to create the request has sent. */
  private sent: (given: Partial<RequestForm>) => void = () => undefined;
  private readonly creation = new SentOnce(
    'id',
    async ({ mr_name: q }: RequestForm) => {
      const request = { query: { p: 1, page_type: 'my_mr', q, mr_status: '' }, ...LOOKUP };
      return (await this.server.get<Items<RequestListItem>>(REQUESTS, request)).data.items;
    },
    (added, sent) => {
      const { mr_name: name, asset_code, mr_failure_time: time } = sent;
      const stored = added.find((item) => sameContent({ name, asset_code, time }, item));
      return stored && { ...sent, mr_id: stored.id };
    },
  );

  constructor() {
    if (!this.params.mr) this.propose();
    void inject(GeoLocation)
      .current({ maximumAge: 3_000, timeout: 5_000 })
      .then(
        (position) => (this.position = position),
        () => undefined,
      );
  }

  /** A photo says more than a name, and is taken while the phone is still in the hand. */
  async ionViewDidEnter(): Promise<void> {
    if (this.isOpened || this.params.mr) return;
    this.isOpened = true;
    if (this.basicCtrl.config(CONFIG.photo_first) !== '0') await this.captureBar().takePicture(1);
  }

  get isValid(): boolean {
    const { mr } = this;
    return Boolean(
      mr.asset_code &&
      mr.mr_name &&
      mr.mr_priority_id &&
      (Number(mr.mr_speciality_id) || this.show_spe !== 2) &&
      (mr.mr_impact_function || !this.f_impact_req) &&
      (mr.mr_description || !this.description_req) &&
      hasRequiredFields(this.freefields, mr),
    );
  }

  get hasOneType(): boolean {
    return this.types.flat().length === 1 && !!this.mr.mr_type_id;
  }

  /** The files that only this phone has. */
  get unsent(): Attachment[] {
    return this.mr_attachments.filter(({ id }) => id === undefined);
  }

  private get isChanged(): boolean {
    // The name of a scanned asset may come late.
    return this.draft.changedNames.some((name) => name !== 'asset_name') || this.unsent.length > 0;
  }

  setAsset({ code, name }: Pick<CodeName, 'code' | 'name'>): void {
    const isOther = code !== this.mr.asset_code;
    Object.assign(this.mr, { asset_code: code, asset_name: name });
    if (isOther) this.askName();
  }

  setCode(field: 'type' | 'priority' | 'speciality', entry: CodeName): void {
    Object.assign(this.mr, codeMembers(field, entry));
  }

  setFailureMode({ id, code, name }: FailureCodePick): void {
    Object.assign(this.mr, { mr_failure_mode_id: id, fm_code: code, fm_name: name });
  }

  setErrorMessage({ id, name }: ErrorMessagePick): void {
    Object.assign(this.mr, { mr_error_message_id: id, error_message: name });
  }

  /** Once the asset is there, only the name is missing. */
  askName(): void {
    if (this.mr.asset_code && !this.mr.mr_name) setTimeout(() => void this.nameInput().setFocus(), 150);
  }

  async removeAtt(attachment: Attachment): Promise<void> {
    await this.removing.run(async () => {
      const { id, name } = attachment;
      const deleted =
        id === undefined
          ? this.discard(name)
          : this.announce(this.server.delete(`${REQUESTS}/${this.mr.mr_id}/attachments/${id}`));
      await deleted.catch((failure: unknown) => {
        // An earlier deletion had no answer.
        if (!refusedWith(failure, 404)) throw failure;
      });
      this.mr_attachments.splice(this.mr_attachments.indexOf(attachment), 1);
    });
  }

  async onSubmit(): Promise<void> {
    if (!this.isValid || this.isDone) return;
    // A correction may be followed by the next one at once.
    const cover = this.params.mr ? undefined : 'UPLOADING';
    const isSent = await this.sending.run(async () => {
      let refusal: unknown;
      try {
        if (!this.mr.mr_id || this.draft.changed) await this.send();
      } catch (failure) {
        if (!this.mr.mr_id) throw failure;
        refusal = failure;
      }
      // Files are welcome also once the report itself can't be changed any more.
      await this.uploadAllAtt();
      if (refusal) throw refusal as Error;
      return true;
    }, cover);
    if (!isSent) return;
    if (this.params.mr) return this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
    // What came meanwhile has yet to be saved.
    if (this.isChanged) return this.dialogCtrl.presentToast('SUCCESSFULLY_SAVED');
    this.isDone = true;
    await this.dialogCtrl.stdAlert('SUCCESS', 'REQUEST_SUCCESSFULLY_CREATED', 'OK');
    await this.navigation.closePage(this);
  }

  async canLeave(direction: Direction): Promise<boolean> {
    if (direction === 'forward') return true;
    this.isGivenUp = this.isDone || !this.isChanged || (await this.dialogCtrl.confirmLeave());
    return this.isGivenUp;
  }

  /** For the view of the edited request: it has to read it again. */
  handBack(): RequestHandBack | undefined {
    const { mr } = this.params;
    return mr && { kind: 'mr', id: mr.mr_id, name: this.savedName ?? mr.mr_name };
  }

  ngOnDestroy(): void {
    if (this.isGivenUp) for (const { name } of this.unsent) void this.discard(name);
    else this.outbox.release(this.kept);
  }

  /** What the site wants a new request to begin with. */
  private propose(): void {
    const config = (id: number) => this.basicCtrl.config(id);
    if (Number(config(CONFIG.no_default_priority)) === 1) Object.assign(this.mr, codeMembers('priority'));
    const preferred = Number(config(CONFIG.request_default_speciality).split(',')[0]);
    const speciality = this.basicCtrl.basic_data?.specialities?.find(({ id }) => Number(id) === preferred);
    if (speciality) this.setCode('speciality', speciality);
    this.draft.saving()();
  }

  private async send(): Promise<void> {
    if (this.mr.mr_id) return this.announce(this.update());
    const { mr } = this;
    const body = this.bodyOf(mr);
    const saved = this.draft.saving();
    const post = async () => {
      this.sent = saved;
      return { mr_id: (await this.server.post<Data<{ id: number }>>(REQUESTS, body)).data.id };
    };
    const made = await this.creation.send(mr, post, async (earlier) => {
      // What was typed since the try that did arrive stays a change.
      this.sent({ mr_id: earlier.mr_id });
      await this.send();
    });
    if (!mr.mr_id) saved({ mr_id: made.mr_id });
  }

  /** The screen below has to read it again. */
  private announce<Result>(work: Promise<Result>): Promise<Result> {
    return this.saves.run(`mr ${this.mr.mr_id}`, work);
  }

  private async update(): Promise<void> {
    const { mr } = this;
    const path = `${REQUESTS}/${mr.mr_id}`;
    // The server makes a record of a new error message: sent as new again, it would be there twice.
    const isNewMessage = mr.mr_error_message_id === NEW_MESSAGE;
    let stored!: RequestForm;
    const read = async () => {
      const { data } = await this.server.get<Data<{ mr: MaintenanceRequest }>>(path);
      stored = editableRequest(data.mr, this.freefields);
      return {
        ...stored,
        ...(isNewMessage && { mr_error_message_id: NEW_MESSAGE }),
        // A description that the user has changed stays what it is here: a typed text, or HTML.
        ...(this.draft.changedNames.includes('mr_description') && { isFormatted: mr.isFormatted }),
      };
    };
    const send = (form: RequestForm) => {
      const isMade = isNewMessage && form.error_message === stored.error_message;
      const message = isMade && { mr_error_message_id: stored.mr_error_message_id };
      return this.server.put(path, this.bodyOf({ ...form, ...message }));
    };
    await this.draft.store(read, send);
    this.savedName = this.draft.toJSON().mr_name;
  }

  private bodyOf(form: RequestForm): object {
    const { latitude, longitude, altitude } = this.position ?? {};
    const position = { mr_latitude: latitude, mr_longitude: longitude, mr_altitude: altitude };
    return { ...bodyOf(form, this.freefields), ...(this.position && position) };
  }

  /** One after the other. What fails stays in the list, and goes with the next attempt. */
  private async uploadAllAtt(): Promise<void> {
    const { unsent } = this;
    const added = unsent.filter(({ name }) => !this.kept.some(({ file }) => file === name));
    this.kept.push(...this.attCtrl.keepForUpload(added.map((local) => attachmentEntry(local, 'mr', this.mr.mr_id!))));
    const failures: unknown[] = [];
    for (const local of unsent) {
      const entry = this.kept.find(({ file }) => file === local.name)!;
      try {
        const stored = await this.attCtrl.uploadKept(entry, { ...entry, loading: false });
        this.mr_attachments.splice(this.mr_attachments.indexOf(local), 1, stored);
        await this.discard(entry.file);
      } catch (failure) {
        failures.push(failure);
        if (isOffline(failure) || endsSession(failure)) break;
      }
    }
    if (failures.length) throw failures[0];
  }

  /** The server has the file, or nobody wants it any more. */
  private async discard(name: string): Promise<void> {
    const entries = this.kept.filter(({ file }) => file === name);
    this.kept = this.kept.filter((entry) => !entries.includes(entry));
    await this.outbox.remove(entries);
    await this.attCtrl.discard(name);
  }
}
