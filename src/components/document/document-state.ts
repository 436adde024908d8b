import { inject } from '@angular/core';
import { Printer } from '../../platform/printer';
import { Action } from '../../providers/action';
import { AuthProvider } from '../../providers/session/auth-provider';
import type { Attachment } from '../../providers/records/attachment';
import type { Freefield } from '../../providers/records/basic-data';
import { BasicDataProvider } from '../../providers/records/basic-data-provider';
import { DialogProvider } from '../../providers/dialog-provider';
import { Data, EamServer, Items, Written } from '../../providers/server/eam-server';
import { Navigation } from '../../providers/navigation/navigation';
import { Direction, HandBack, OpenPage } from '../../providers/navigation/open-page';
import type { Given, PageName, ParamsOf, ResultOf } from '../../providers/navigation/pages';
import { isOffline, RequestFailure } from '../../providers/server/request-failure';
import { sameValue } from '../../providers/same-value';
import { LOOKUP, SentOnce } from '../../providers/server/sent-once';
import { isNoTime, toLocalIso } from '../../providers/server/server-time';
import { CONFIG } from '../../providers/records/site-config';
import { hasRequiredFields } from '../freefields/freefield-rows';
import { LoadedRecord } from '../load-state/loaded-record';
import type { SignaturePad } from '../signature-pad/signature-pad';
import { DocumentData, DocumentSettings, isFinal, LineParams, Members } from './document';
import { sameContent } from '../../providers/same-content';

const WRITE_TIMEOUT = 20_000;
/** How far the device's clock may be ahead of the server's. */
const CLOCK_DRIFT = 120_000;

const NEW = -1;
const NOT_LOADED = -2;
const CREATED = 0;
const VALIDATED = 6;

/** What a document tells the list below it. */
export interface DocumentHandBack extends HandBack {
  status: number;
  /** Absent when the document was left with a time that isn't saved. */
  time?: string;
}

/** Hands over each answer as soon as it counts, however it was asked for. */
class LoadedDocument<Value> extends LoadedRecord<Value> {
  private shown?: Value;

  constructor(
    request: () => Promise<Value>,
    private readonly taken: (value: Value) => void,
  ) {
    super(request);
  }

  override async load(): Promise<void> {
    await super.load();
    if (this.value === undefined || this.value === this.shown) return;
    this.shown = this.value;
    this.taken(this.value);
  }
}

/**
 * A stock or purchase document on its screen: header, lines, and its way to the validation. Made as the screen's
 * field. The screen shows what the server last said; a write without an answer is looked up there before it is
 * repeated, so that nothing is booked twice.
 */
export class DocumentState<Header extends object, Line extends object = Members> {
  private readonly server = inject(EamServer);
  private readonly auth = inject(AuthProvider);
  private readonly basicCtrl = inject(BasicDataProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly printer = inject(Printer);

  readonly freefields: Freefield[];
  /** The user's part in the validation; 0 for none. A screen may take it away. */
  mayValidate: number;
  /** 0: no signature, 1: a signature is required, else it may be given. */
  readonly signatureMode: number;

  value: Header;
  details: Line[] = [];
  /** As the server last counted its lines, where it doesn't give them all. */
  detailsCount = 0;
  attachments: Attachment[] = [];
  /** The stored signature. */
  data_URI = '';
  /** Where the user signs, as long as it shows. */
  pad?: Pick<SignaturePad, 'isEmpty' | 'toPicture'>;

  /** A stored document has to be there before anything can be done with it. */
  loaded = false;
  /** For `<load-state>`, until the document is there. */
  readonly record: LoadedRecord<unknown>;
  /** Every write: one at a time. */
  readonly working = new Action();
  private readonly openedAt = Date.now();

  /** The header as the server has it. */
  private stored = '';
  private storedTime?: string;
  private readonly creation = new SentOnce((sent: Members) => this.findStored(sent));
  /** What is sent about a stored document is known to have arrived when that has moved. */
  private readonly writing = new SentOnce(async (before: string) => {
    await this.recheck();
    return this.progress !== before;
  });
  private reason = '';

  constructor(readonly settings: DocumentSettings<Header, Line>) {
    const { id } = inject(OpenPage).params as { id?: number | string };
    this.freefields = settings.freefields ? this.basicCtrl.getFreefields(settings.freefields) : [];
    this.mayValidate = this.auth.getWorkflow(settings.workflow);
    this.value = settings.blank();
    this.signatureMode = settings.signed ? Number(this.basicCtrl.config(CONFIG.document_signature)) || 0 : 0;
    this.record = new LoadedDocument<DocumentData<Header, Line>>(
      () => this.read(),
      (data) => this.show(data),
    );
    if (id == null || id === '') {
      this.set({ id: '', status: NEW });
      this.loaded = true;
    } else {
      this.set({ id, status: NOT_LOADED });
      void this.load();
    }
    this.stored = JSON.stringify(this.form);
  }

  /** "" until the document is stored. */
  get id(): number | string {
    return (this.get('id') as number | string | null) ?? '';
  }

  /** By which some resources know the document. */
  get code(): string {
    return String(this.get('code') ?? '');
  }

  get status(): number {
    return Number(this.get('status'));
  }

  get isNew(): boolean {
    return this.id === '';
  }

  /** Whether it can still be changed. */
  get isOpen(): boolean {
    return this.loaded && !isFinal(this.status);
  }

  get changed(): boolean {
    return JSON.stringify(this.form) !== this.stored;
  }

  get isComplete(): boolean {
    return this.settings.isComplete(this.value) && hasRequiredFields(this.freefields, this.value);
  }

  /** What takes the document further waits until the header is saved, and needs a line. */
  get canGoOn(): boolean {
    return this.isOpen && !this.isNew && !this.changed && (this.details.length > 0 || this.detailsCount > 0);
  }

  /** Whether lines can be added, changed and deleted. */
  get hasOpenLines(): boolean {
    return this.isOpen && !this.isNew && (this.settings.lines.isOpen?.(this.value) ?? true);
  }

  /** Loads the document; what was typed into its header is dropped. */
  load(): Promise<void> {
    return this.record.load();
  }

  /** Creates the document, or changes its header. */
  async save(): Promise<void> {
    if (!this.isOpen || !this.isComplete || !(this.isNew || this.changed)) return;
    await this.working.run(async () => {
      if (!this.isNew) return this.change();
      await this.create();
      // The user has typed on since the creation that had no answer.
      if (this.changed) await this.change();
    });
  }

  /** Adds lines. */
  openModalSP(): Promise<void> {
    return this.openLine();
  }

  async editDetails(line: Line): Promise<void> {
    if (this.hasOpenLines) await this.openLine(line);
  }

  async deleteDetails(line: Line): Promise<void> {
    const id = this.lineId(line);
    await this.write(async () => {
      const path = `${this.path}/details/${encodeURIComponent(String(id))}`;
      const { data } = await this.server.delete<Data<Written>>(path, { timeout: WRITE_TIMEOUT });
      // The line stays when the server has kept it.
      if (Number(data.rowCount) !== 0) this.details = this.details.filter((other) => this.lineId(other) !== id);
    });
  }

  /** Takes over a line that the server has stored: a new one, or one that is known by its id. */
  takeLine(line: Line): void {
    const known = this.details.find((other) => sameValue(this.lineId(other), this.lineId(line)));
    if (known) Object.assign(known, line);
    else this.details = [...this.details, line];
  }

  /** Takes over members of the header that the user hasn't typed: what the server has set, or what is preset. */
  take(members: Partial<Header>): void {
    const { changed } = this;
    Object.assign(this.value, members);
    if (!changed) this.keepStored(this.form);
  }

  /**
   * Another step of the document's way. The work sends it, and gives what it changes in the header. Tells whether it
   * was done just now.
   */
  async step(work: () => Promise<Partial<Header>>): Promise<boolean> {
    let isDone = false;
    await this.write(async () => {
      this.take(await work());
      isDone = true;
    });
    return isDone;
  }

  /** Asks who is to judge the document, and sends it there. */
  async submit<Name extends PageName>(
    picker: { page: Name; params: ParamsOf<Name> },
    status: number,
    send: (person: NonNullable<ResultOf<Name>>) => Promise<unknown>,
  ): Promise<void> {
    if (!this.isOpen) return;
    const person = await this.navigation.openModal(picker.page, ...([picker.params] as Given<Name>));
    if (!person) return;
    const isDone = await this.step(async () => {
      await send(person);
      return this.named({ status });
    });
    if (isDone) await this.dialogCtrl.presentToast('SUBMITTED_SUCCESSFULLY');
  }

  /** Asks for the reason, which stays for the next attempt when the server doesn't get it. */
  async decline(send: (reason: string) => Promise<Partial<Header>>): Promise<void> {
    const answer = await this.dialogCtrl.stdPrompt('REASON', 'INPUT_REASON', 'SAVE', 'CANCEL', '', this.reason);
    if (!answer) return;
    this.reason = answer.inputted_text;
    if (await this.step(() => send(this.reason))) await this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
  }

  async validate(): Promise<void> {
    const data_URI = this.pad && !this.pad.isEmpty ? this.pad.toPicture() : '';
    if (this.signatureMode === 1 && !data_URI) {
      await this.dialogCtrl.stdAlert('ALERT', 'PLEASE_SIGN_SIGNATURE', 'OK');
      return;
    }
    const reading = this.read(LOOKUP.timeout).catch(() => undefined);
    if (!(await this.dialogCtrl.stdConfirm('CONFIRM', 'ARE_YOU_SURE_TO_VALID', 'OK', 'CANCEL'))) return;
    // The server books its own lines: they have to be those that the user has seen.
    const current = await this.working.run(() => reading);
    if (current && !this.hasShown(current)) {
      this.show(current);
      await this.dialogCtrl.stdAlert('ALERT', 'LINES_CHANGED_MEANWHILE', 'CLOSE');
      return;
    }
    await this.step(async () => {
      const body = { a: '', ...(this.settings.signed && { data_URI }) };
      const { data } = await this.server.patch<Data<{ status?: number }>>(this.path, body, { timeout: WRITE_TIMEOUT });
      this.data_URI = data_URI;
      return this.named({ status: Number(data.status ?? VALIDATED) });
    });
  }

  async print(): Promise<void> {
    const { printed, kind } = this.settings;
    if (!printed) return;
    await this.working.run(async () => {
      const { content } = await this.server.get<{ content: string }>(printed(this.value), { timeout: WRITE_TIMEOUT });
      try {
        await this.printer.print(`${kind} ${this.id}`, content);
      } catch (failure) {
        const text = JSON.stringify(failure instanceof Error ? failure.message : failure);
        await this.dialogCtrl.stdAlert('ERROR', `Printer L700: ${text}`, 'CLOSE');
      }
    });
  }

  canLeave(direction: Direction): boolean | Promise<boolean> {
    return this.dialogCtrl.mayLeave(direction, this.loaded && this.changed);
  }

  /** Says nothing of a document that was never loaded or never stored. */
  handBack(): DocumentHandBack | undefined {
    const { id, status, storedTime: time, settings } = this;
    return this.loaded && !this.isNew ? { kind: settings.kind, id, status, time } : undefined;
  }

  /** Members by their names without the kind, as the header has them: `{status: 5}` is `{receipt_status: 5}`. */
  private named(members: Members): Partial<Header> {
    const { kind } = this.settings;
    return Object.fromEntries(
      Object.entries(members).map(([name, value]) => [`${kind}_${name}`, value]),
    ) as Partial<Header>;
  }

  private get(name: string): unknown {
    return (this.value as Members)[`${this.settings.kind}_${name}`];
  }

  private set(members: Members): void {
    Object.assign(this.value, this.named(members));
  }

  private lineId(line: Line): unknown {
    return (line as Members)[`${this.settings.kind}_details_id`];
  }

  private hasShown({ details = [] }: DocumentData<Header, Line>): boolean {
    const { kind } = this.settings;
    const quantities = (lines: Line[]) =>
      (lines as Members[]).map((line) => [
        String(line[`${kind}_details_id`]),
        line[`${kind}_qty`] ?? line[`${kind}_qty_counted`],
      ]);
    return (
      details.length === this.details.length &&
      sameContent(Object.fromEntries(quantities(this.details)), Object.fromEntries(quantities(details)))
    );
  }

  private get path(): string {
    return `${this.settings.path}/${encodeURIComponent(String(this.id))}`;
  }

  /** What saving the header sends. */
  private get form(): Members {
    return this.formOf(this.value);
  }

  private formOf(header: Header): Members {
    const own = this.freefields.map(({ name }) => [name, (header as Members)[name]] as const);
    return { ...this.settings.form(header), ...Object.fromEntries(own) };
  }

  private async openLine(line?: Line): Promise<void> {
    const opening: LineParams<Line> = {
      document: this.id,
      line,
      details: this.details,
      saved: (stored) => this.takeLine(stored),
      refused: () => void this.recheck().catch(() => undefined),
    };
    const { page, params } = this.settings.lines.form(opening, this.value);
    await this.navigation.openModal(page, params as never);
  }

  private async read(timeout?: number): Promise<DocumentData<Header, Line>> {
    const { data } = await this.server.get<Data<DocumentData<Header, Line>>>(this.path, { timeout });
    if (!data.item) throw new RequestFailure({ status: 200, body: { error: { code: 404, message: 'NOT_FOUND' } } });
    return data;
  }

  private show(data: DocumentData<Header, Line>): void {
    this.value = data.item;
    // Date fields hold their clock in this form; a time that isn't one goes back as it came.
    const time = this.get('time') as string | undefined;
    if (!isNoTime(time)) this.set({ time: toLocalIso(time) });
    this.showProgress(data);
    this.settings.loaded?.(data);
    this.keepStored(this.form);
    this.loaded = true;
  }

  private showProgress({
    item,
    details = [],
    detailsCount = 0,
    attachments = [],
    data_URI,
  }: DocumentData<Header, Line>): void {
    this.take(this.named({ status: Number((item as Members)[`${this.settings.kind}_status`]) }));
    this.details = details;
    this.detailsCount = detailsCount;
    this.attachments = attachments;
    this.data_URI = data_URI ?? '';
  }

  private keepStored(form: Members): void {
    this.stored = JSON.stringify(form);
    this.storedTime = this.get('time') as string | undefined;
  }

  private async change(): Promise<void> {
    const { form } = this;
    const { headers = this.settings.path } = this.settings;
    const path = `${headers}/${encodeURIComponent(String(this.id))}`;
    const { data } = await this.server.put<Data<Written>>(path, form, { timeout: WRITE_TIMEOUT });
    if (data?.rowCount !== undefined && Number(data.rowCount) === 0) {
      await this.dialogCtrl.stdAlert('ALERT', 'DATA_NOT_UPDATED', 'CLOSE');
      // Somebody may have validated it.
      await this.recheck().catch(() => undefined);
      return;
    }
    this.keepStored(form);
    await this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
  }

  private async create(): Promise<void> {
    const { headers = this.settings.path, newDocument } = this.settings;
    let { form } = this;
    const post = async () => {
      const body = newDocument?.(this.value) ?? form;
      return (await this.server.post<Data<Written>>(`${headers}/`, body, { timeout: WRITE_TIMEOUT })).data;
    };
    const made = await this.creation.send(form, post, async () => {
      // What is typed now has yet to be saved.
      form = {};
    });
    this.keepStored(form);
    this.take(this.named({ id: made.id, status: CREATED, ...(made.code !== undefined && { code: made.code }) }));
    this.settings.created?.(made);
  }

  /**
   * The document whose creation had no answer, if it was created after all. It is known by its own time, which was
   * taken when the form was opened. Kinds without one are known by their creator, who has made it since then.
   */
  private async findStored(sent: Members): Promise<Written | undefined> {
    const { kind, path } = this.settings;
    const time = toLocalIso(sent[`${kind}_time`] as string).slice(0, 19);
    const since = toLocalIso(new Date(this.openedAt - CLOCK_DRIFT));
    const { user } = this.auth.preferences;
    const request = { query: { p: 1, q: '', status: CREATED }, ...LOOKUP };
    const { data } = await this.server.get<Items<{ id: number; time: string }>>(path, request);
    for (const row of data.items) {
      const made = toLocalIso(row.time);
      if (time ? made.slice(0, 19) !== time : made < since) continue;
      type Reply = Data<DocumentData<Header, Line>>;
      const item = (await this.server.get<Reply>(`${path}/${row.id}`, LOOKUP)).data.item as Members;
      const isOwn = !!time || String(item[`${kind}_creator`]).includes(user.name);
      if (isOwn && sameContent(sent, this.formOf(item as Header))) {
        return { id: row.id, code: item[`${kind}_code`] as string, updated: row.time };
      }
    }
    return undefined;
  }

  private async write(work: () => Promise<void>): Promise<void> {
    await this.working.run(async () => {
      try {
        await this.writing.send(this.progress, work);
      } catch (failure) {
        // Somebody else may have been quicker: the screen shows what stands now.
        if (!isOffline(failure)) await this.recheck().catch(() => undefined);
        throw failure;
      }
    });
  }

  /** How far the document is. */
  private get progress(): string {
    const lines = this.details.map((line) => this.lineId(line));
    return JSON.stringify([this.status, lines, this.settings.progress?.(this.value)]);
  }

  /** Shows how the document stands on the server; what is typed stays, unless nothing can take it any more. */
  private async recheck(): Promise<void> {
    const data = await this.read(LOOKUP.timeout);
    const status = (data.item as Members)[`${this.settings.kind}_status`];
    if (this.changed && !isFinal(status as number | string)) this.showProgress(data);
    else this.show(data);
  }
}
