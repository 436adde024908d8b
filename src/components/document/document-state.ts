import { inject } from '@angular/core';
import { Printer } from '../../platform/printer';
import { Action } from '../../providers/action';
import { AuthProvider } from '../../providers/session/auth-provider';
import type { Attachment } from '../../providers/records/attachment';
import type { Freefield } from '../../providers/records/basic-data';
import { BasicDataProvider } from '../../providers/records/basic-data-provider';
import { DialogProvider } from '../../providers/dialog-provider';
import { Draft } from '../../providers/draft';
import { Data, EamServer, Items, Written } from '../../providers/server/eam-server';
import { Navigation } from '../../providers/navigation/navigation';
import { Direction, HandBack, OpenPage, Page } from '../../providers/navigation/open-page';
import type { Given, PageName, ParamsOf, ResultOf } from '../../providers/navigation/pages';
import { ChangedMeanwhile, RequestFailure } from '../../providers/server/request-failure';
import { RunningSaves } from '../../providers/running-saves';
import { sameValue } from '../../providers/same-value';
import { LOOKUP, SentOnce } from '../../providers/server/sent-once';
import { isNoTime, toLocalIso } from '../../providers/server/server-time';
import { CONFIG } from '../../providers/records/site-config';
import { hasRequiredFields } from '../freefields/freefield-rows';
import { Change, LoadedRecord } from '../load-state/loaded-record';
import type { SignaturePad } from '../signature-pad/signature-pad';
import { checkTaken, DocumentData, DocumentSettings, isFinal, LineParams, Members } from './document';
import { sameContent } from '../../providers/same-content';

const WRITE = { timeout: 20_000 };

const NEW = -1;
const NOT_LOADED = -2;
const CREATED = 0;

interface DocumentRow {
  id: number;
  time: string;
}

/** What a document tells the list below it: nothing but its kind when nobody knows how it stands. */
export interface DocumentHandBack extends HandBack {
  status?: number;
  time?: string;
}

/**
 * A stock or purchase document on its screen: header, lines, and its way to the validation. Made as the screen's
 * field. The screen shows what the server last said, and what is typed into the header on top of it.
 */
export class DocumentState<Header extends object, Line extends object = Members> implements Page {
  private readonly server = inject(EamServer);
  private readonly auth = inject(AuthProvider);
  private readonly basicCtrl = inject(BasicDataProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly page = inject(OpenPage);
  private readonly printer = inject(Printer);
  private readonly saves = inject(RunningSaves);

  readonly freefields: Freefield[];
  /** The user's part in the validation; 0 for none. A screen may take it away. */
  mayValidate: number;
  /** 0: no signature, 1: a signature is required, else it may be given. */
  readonly signatureMode: number;
  /** Where the user signs, as long as it shows. */
  pad?: Pick<SignaturePad, 'isEmpty' | 'toPicture'>;

  /** What was last signed with, until the server has it. */
  drawn = '';

  /** A new document has none until it is stored. */
  readonly record: LoadedRecord<DocumentData<Header, Line>>;
  private readonly header: Draft<Header>;
  /** Saves the header, or prints. */
  private readonly working = new Action();
  /** It was on the screen: the list below has to hear of it. */
  private wasLoaded = false;
  private isEdited = false;
  private readonly creation = new SentOnce<Members, DocumentRow, Written>(
    'id',
    async () => {
      const request = { query: { p: 1, q: '', status: CREATED }, ...LOOKUP };
      return (await this.server.get<Items<DocumentRow>>(this.settings.path, request)).data.items;
    },
    (added, sent) => this.findStored(added, sent),
  );
  /** Marks as saved what the last try to create the document has sent. */
  private sent: (given: Partial<Header>) => void = () => undefined;
  private reason = '';

  constructor(readonly settings: DocumentSettings<Header, Line>) {
    const { page } = this;
    page.parts.push(this);
    const { id } = page.params as { id?: number | string };
    const isNew = id == null || id === '';
    this.freefields = settings.freefields ? this.basicCtrl.getFreefields(settings.freefields) : [];
    this.mayValidate = this.auth.getWorkflow(settings.workflow);
    this.signatureMode = settings.signed ? Number(this.basicCtrl.config(CONFIG.document_signature)) || 0 : 0;
    const standing = this.named(isNew ? { id: '', status: NEW } : { id, status: NOT_LOADED });
    this.header = new Draft({ ...settings.blank(), ...standing });
    this.record = new LoadedRecord(
      () => this.read(),
      () => `${settings.kind} ${this.id}`,
      ({ item }) => this.showHeader(item),
    );
    if (!isNew) void this.record.load();
  }

  get value(): Header {
    return this.header.value;
  }

  get details(): Line[] {
    return this.record.value?.details ?? [];
  }

  /** As the server last counted its lines, where it doesn't give them all. */
  get detailsCount(): number {
    return this.record.value?.detailsCount ?? 0;
  }

  get attachments(): Attachment[] {
    return this.record.value?.attachments ?? [];
  }

  /** The stored signature. */
  get data_URI(): string {
    return this.record.value?.data_URI ?? '';
  }

  /** A stored document has to be there before anything can be done with it. */
  get loaded(): boolean {
    return this.isNew || this.record.value !== undefined;
  }

  /** Something is being done: one at a time. */
  get busy(): boolean {
    return this.working.busy || this.record.isChanging;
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
    return this.header.changed;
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

  /** For a screen that writes lines: reads them, and fails once the document is closed for them. */
  linesWhileOpen(): () => Promise<Line[]> {
    const { status } = this;
    return async () => (await this.readOpen(status)).details;
  }

  /** Drops what is typed into the header. */
  reset(): void {
    this.header.load(this.header.toJSON());
  }

  /** Creates the document, or changes its header. */
  async save(): Promise<void> {
    if (!this.isOpen || !this.isComplete || !(this.isNew || this.changed)) return;
    await this.working.run(async () => {
      const checked = this.formOf(this.value);
      if (this.isNew) await this.create();
      // The user may have typed on since a creation that had no answer. What he types after the tap, he saves himself.
      if (this.changed && sameContent(checked, this.formOf(this.value))) await this.saveHeader();
    });
  }

  /** Adds lines. */
  openModalSP(): Promise<void> {
    return this.openLine();
  }

  async editDetails(line: Line): Promise<void> {
    if (!this.hasOpenLines) return;
    const now = await this.record.latest();
    const stored = now?.details.find((other) => sameValue(this.lineId(other), this.lineId(line)));
    if (stored) await this.openLine(stored);
  }

  async deleteDetails(line: Line): Promise<void> {
    const id = this.lineId(line);
    await this.record.change({
      send: async () => {
        // As it has just been read.
        if (!this.hasOpenLines) throw new ChangedMeanwhile('DATA_NOT_UPDATED');
        await this.server.delete(`${this.path}/details/${encodeURIComponent(String(id))}`, WRITE);
      },
      about: ({ details }) => details?.find((other) => sameValue(this.lineId(other), id)),
    });
  }

  /** A step on the document's way. It is about all that the screen shows, but for the files. */
  step<Answer = true>(step: Omit<Change<DocumentData<Header, Line>, Answer>, 'about'>): Promise<boolean> {
    return this.record.change({
      ...step,
      // A line's form may have been left while it was saving.
      send: this.saves.unlessFailed(`${this.settings.kind} ${this.id}`, step.send),
      about: ({ attachments: _, item, ...shown }) => [{ ...item, wo_status: '' }, shown],
    });
  }

  /** Asks who is to judge the document, and sends it there. */
  async submit<Name extends PageName>(
    picker: { page: Name; params: ParamsOf<Name> },
    send: (person: NonNullable<ResultOf<Name>>) => Promise<unknown>,
  ): Promise<void> {
    if (!this.isOpen) return;
    const isDone = await this.step({
      ask: () => this.navigation.openModal(picker.page, ...([picker.params] as Given<Name>)),
      send: (person) => send(person as NonNullable<ResultOf<Name>>),
    });
    if (isDone) await this.dialogCtrl.presentToast('SUBMITTED_SUCCESSFULLY');
  }

  /** Asks for the reason, which stays for the next attempt when the server doesn't get it. */
  async decline(send: (reason: string) => Promise<unknown>): Promise<void> {
    const isDone = await this.step({
      ask: () => this.dialogCtrl.stdPrompt('REASON', 'INPUT_REASON', 'SAVE', 'CANCEL', '', this.reason),
      send: ({ inputted_text }) => send((this.reason = inputted_text)),
    });
    if (isDone) await this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
  }

  async validate(): Promise<void> {
    // One that was signed and is still open stays signed.
    const data_URI = this.pad && !this.pad.isEmpty ? this.pad.toPicture() : this.data_URI;
    if (this.signatureMode === 1 && !data_URI) {
      await this.dialogCtrl.stdAlert('ALERT', 'PLEASE_SIGN_SIGNATURE', 'OK');
      return;
    }
    this.drawn = data_URI;
    await this.step({
      ask: () => this.dialogCtrl.stdConfirm('CONFIRM', 'ARE_YOU_SURE_TO_VALID', 'OK', 'CANCEL'),
      send: () => this.server.patch(this.path, { a: '', ...(this.settings.signed && { data_URI }) }, WRITE),
    });
  }

  async print(): Promise<void> {
    const { printed, kind } = this.settings;
    if (!printed) return;
    await this.working.run(async () => {
      const { content } = await this.server.get<{ content: string }>(printed(this.value), WRITE);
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

  /** Says nothing of a document that was never there. The creation of a new one may have arrived all the same. */
  handBack(): DocumentHandBack | undefined {
    const { kind } = this.settings;
    if (!this.loaded || this.isNew) return this.isNew || this.wasLoaded ? { kind } : undefined;
    const time = this.get('time', this.header.toJSON()) as string | undefined;
    return { kind, id: this.id, status: this.status, time, ...(this.isEdited && { isEdited: true }) };
  }

  /** Opens a screen that changes lines: afterwards the document shows them as the server has them. */
  async openOver<Name extends PageName>(page: Name, params: ParamsOf<Name>): Promise<void> {
    await this.navigation.openModal(page, ...([params] as Given<Name>));
    await this.record.load();
  }

  /** Members by their names without the kind, as the header has them: `{status: 5}` is `{receipt_status: 5}`. */
  private named(members: Members): Partial<Header> {
    const { kind } = this.settings;
    return Object.fromEntries(
      Object.entries(members).map(([name, value]) => [`${kind}_${name}`, value]),
    ) as Partial<Header>;
  }

  private get(name: string, header = this.value): unknown {
    return (header as Members)[`${this.settings.kind}_${name}`];
  }

  lineId(line: Line): unknown {
    return (line as Members)[`${this.settings.kind}_details_id`];
  }

  private get path(): string {
    return `${this.settings.path}/${encodeURIComponent(String(this.id))}`;
  }

  /** What saving the header sends. */
  private formOf(header: Header): Members {
    const own = this.freefields.map(({ name }) => [name, (header as Members)[name]] as const);
    return { ...this.settings.form(header), ...Object.fromEntries(own) };
  }

  private async openLine(line?: Line): Promise<void> {
    const lines = this.linesWhileOpen();
    const opening: LineParams<Line> = { document: this.id, line, lines, saved: (stored) => this.takeLine(stored) };
    // Its lines belong to the header that the server has, whatever is typed into it.
    const { page, params } = this.settings.lines.form(opening, this.header.toJSON());
    await this.openOver(page, params as never);
  }

  /** Before something is written into it: others may have taken it further than the user has seen. */
  private async readOpen(status: number): Promise<DocumentData<Header, Line>> {
    const now = await this.record.look();
    if (this.status !== status && !this.hasOpenLines) throw new ChangedMeanwhile('DATA_NOT_UPDATED');
    return now;
  }

  /** Shows a line as soon as the server has stored it; the next reading confirms it. */
  private takeLine(line: Line): void {
    const { details } = this;
    const known = details.find((other) => sameValue(this.lineId(other), this.lineId(line)));
    if (known) Object.assign(known, line);
    else details.push(line);
    this.record.showsSave();
  }

  private async read(): Promise<DocumentData<Header, Line>> {
    const { data } = await this.server.get<Data<DocumentData<Header, Line>>>(this.path);
    if (!data.item) throw new RequestFailure({ status: 200, body: { error: { code: 404, message: 'NOT_FOUND' } } });
    const time = this.get('time', data.item) as string;
    // Date fields hold their clock in this form; a time that isn't one goes back as it came.
    const plain = this.named({
      status: Number(this.get('status', data.item)),
      ...(!isNoTime(time) && { time: toLocalIso(time) }),
    });
    return {
      ...data,
      item: { ...data.item, ...plain },
      details: data.details ?? [],
      attachments: data.attachments ?? [],
    };
  }

  /** What is typed stays, unless nothing can take it any more. */
  private showHeader(item: Header): void {
    this.wasLoaded = true;
    if (isFinal(this.get('status', item) as number)) this.header.load({ ...item });
    else this.header.follow(item);
  }

  private async saveHeader(): Promise<void> {
    const { headers = this.settings.path, together = [] } = this.settings;
    const path = `${headers}/${encodeURIComponent(String(this.id))}`;
    const send = async (header: Header) => {
      checkTaken((await this.server.put<Data<Written>>(path, this.formOf(header), WRITE)).data);
    };
    const { status } = this;
    const isChosen = together.some((name) => this.header.changedNames.includes(name));
    const seen = [this.header.toJSON(), { ...this.value }];
    const read = async () => {
      const { item } = await this.readOpen(status);
      const isSeen = (name: keyof Header) => seen.some((known) => sameContent({ it: known[name] }, { it: item[name] }));
      // The screen shows by now what a colleague has chosen beside it: the user may save that, or not.
      if (isChosen && !together.every(isSeen)) throw new ChangedMeanwhile();
      return item;
    };
    this.isEdited = true;
    try {
      await this.record.announce(this.header.store(read, send));
      void this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
    } finally {
      // Its lines may depend on it: what is in the stock, what the supplier calls a part. Or somebody has validated it.
      void this.record.load();
    }
  }

  private async create(): Promise<void> {
    const { headers = this.settings.path, newDocument } = this.settings;
    const form = this.formOf(this.value);
    const body = newDocument?.({ ...this.value }) ?? form;
    const saved = this.header.saving();
    const post = async () => {
      this.sent = saved;
      return (await this.server.post<Data<Written>>(`${headers}/`, body, WRITE)).data;
    };
    // What was typed since an earlier try that did arrive stays a change.
    const made = await this.creation.send(form, post, async () => undefined);
    this.sent(this.named({ id: made.id, status: CREATED, ...(made.code !== undefined && { code: made.code }) }));
    this.record.value = { item: this.value, details: [], attachments: [] };
    this.wasLoaded = true;
    void this.record.load();
    if (this.navigation.mayGoOnFrom(this.page)) this.settings.created?.();
  }

  /** The document whose creation had no answer, if it was created after all. */
  private async findStored(added: DocumentRow[], sent: Members): Promise<Written | undefined> {
    const { kind, path } = this.settings;
    const { name } = this.auth.preferences.user;
    for (const row of added) {
      type Reply = Data<DocumentData<Header, Line>>;
      const item = (await this.server.get<Reply>(`${path}/${row.id}`, LOOKUP)).data.item as Members;
      const isOwn = String(item[`${kind}_creator`] ?? name).includes(name);
      if (isOwn && sameContent(sent, this.formOf(item as Header))) {
        return { id: row.id, code: item[`${kind}_code`] as string, updated: row.time };
      }
    }
    return undefined;
  }
}
