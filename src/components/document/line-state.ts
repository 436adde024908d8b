import { inject } from '@angular/core';
import { Action } from '../../providers/action';
import type { Freefield } from '../../providers/records/basic-data';
import { BasicDataProvider } from '../../providers/records/basic-data-provider';
import { DialogProvider } from '../../providers/dialog-provider';
import { Draft } from '../../providers/draft';
import { Data, EamServer, Written } from '../../providers/server/eam-server';
import { Navigation } from '../../providers/navigation/navigation';
import { Direction, OpenPage, Page } from '../../providers/navigation/open-page';
import { RunningSaves } from '../../providers/running-saves';
import { sameValue } from '../../providers/same-value';
import { ChangedMeanwhile } from '../../providers/server/request-failure';
import type { SentOnce } from '../../providers/server/sent-once';
import { hasRequiredFields } from '../freefields/freefield-rows';
import type { DocumentKind, LineParams, Members } from './document';
import { findListed, newLine } from './lost-lines';
import type { ChosenPart, LinePart } from './spare-part-chooser';

const TIMEOUT = 20_000;

/** What storing a new line answers; the server may have split it into several. */
export interface StoredLine extends Omit<Written, 'id'> {
  id?: number | number[];
  [quantity: string]: unknown;
}

/** The part for a line; one that is still being looked up may give the reason why there is none. */
export type PartToTake<Line> = ChosenPart | Partial<Line> | Promise<ChosenPart | string>;

/** What a family's lines have of their own. */
export interface LineSettings<Line extends object> {
  kind: DocumentKind;
  /** Of the kind's documents; the lines lie under it, the document's id and "details". */
  path: string;
  blank: () => Line;
  /** What saving sends, beside the line's id and the site's own fields. */
  form: (line: Line) => object;
  /** The member that counts the parts, where the user goes on after the part. It has to be filled unless `quantityOptional`. */
  quantity: keyof Line & string;
  quantityOptional?: boolean;
  /** What a line takes over from its part beside what all do. */
  chosen?: (part: ChosenPart) => Partial<Line>;
  /** What belongs to part and quantity, so that one person's is never saved with another's. */
  together?: readonly (keyof Line)[];
  freefields?: string;
  /** More that has to be filled. */
  isComplete?: (line: Line) => boolean;
  /** The lines are a list resource of their own: the document itself gives only the first. */
  listed?: boolean;
  /** Of those: a part that has a line already goes on with that one. */
  oncePerPart?: boolean;
  /** Why the server would refuse the line, as a text; an alert tells it before anything is sent. */
  obstacle?: (line: Line) => string | undefined;
}

/**
 * The line on its screen, a copy until the server has it. Made as the screen's field. A scanned line is followed by
 * the next one: scan, quantity, next.
 */
export class LineState<Line extends LinePart> implements Page {
  private readonly server = inject(EamServer);
  private readonly saves = inject(RunningSaves);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly page = inject(OpenPage);
  private readonly params = this.page.params as LineParams<Line>;

  readonly freefields: Freefield[];
  readonly draft: Draft<Line>;
  readonly saving = new Action();
  /** What was stored since the screen was opened, the last one first. */
  stored: Line[] = [];

  private isScanned = false;
  /** A new line is stored, but not what was typed meanwhile. */
  private isUnfinished = false;
  private choosing?: symbol;
  private readonly adding: SentOnce<Line, Line, Line[]>;

  constructor(readonly settings: LineSettings<Line>) {
    this.page.parts.push(this);
    const { freefields } = settings;
    this.freefields = freefields ? inject(BasicDataProvider).getFreefields(freefields) : [];
    this.draft = new Draft({ ...settings.blank(), ...this.params.line });
    const content = (line: Line) => this.formOf({ ...line, [this.idName]: '' });
    this.adding = newLine(this.idName, ({ sp_code }) => this.lines(sp_code), settings.quantity, content);
  }

  get value(): Line {
    return this.draft.value;
  }

  get isNew(): boolean {
    return !this.id;
  }

  get isComplete(): boolean {
    const value = this.value as Members;
    const { quantity, quantityOptional, isComplete } = this.settings;
    const isFilled = !!this.value.sp_code && (quantityOptional || (value[quantity] ?? '') !== '');
    return isFilled && hasRequiredFields(this.freefields, value) && (isComplete?.(this.value) ?? true);
  }

  /** A part for the line is still being looked up. */
  get isChoosing(): boolean {
    return this.choosing !== undefined;
  }

  /** Another part would take the place of the one that is being stored. */
  get isPartLocked(): boolean {
    return this.saving.busy || this.isUnfinished;
  }

  /** Another part for the line. What is typed stays; a scan alone is nothing to lose, unless it changes a stored line. */
  choose(part: ChosenPart | Partial<Line>, isScanned = false): void {
    const { changed } = this.draft;
    Object.assign(this.value, this.settings.chosen?.(part as ChosenPart), part);
    if (isScanned && !changed && this.isNew) this.draft.load(this.value);
    this.isScanned = isScanned;
  }

  /**
   * Another part, which may have its line already. Its answers count only until another one is taken or the line is
   * saved: what the user sees is what is stored. `label` is what was read; mostly the part's very code, so that its line
   * is looked up together with it. Tells whether it was taken.
   */
  async take(asked: PartToTake<Line>, isScanned: boolean, label = ''): Promise<boolean> {
    const choosing = (this.choosing = Symbol());
    const isVoid = () => this.choosing !== choosing;
    const linesOf = (code: string) => findListed<Line>(this.server, this.documentPath, code);
    const labelled = this.settings.oncePerPart && label ? linesOf(label) : undefined;
    // The part's own answer says why there is none.
    labelled?.catch(() => undefined);
    try {
      const part = await asked;
      if (isVoid()) return false;
      if (typeof part === 'string') {
        void this.dialogCtrl.presentToast(part);
        return false;
      }
      if (!this.settings.oncePerPart) {
        this.choose(part, isScanned);
        return true;
      }
      const { sp_code = '' } = part;
      const [known] = await (labelled && sp_code === label ? labelled : linesOf(sp_code));
      return !isVoid() && this.chooseOnce(part, known, isScanned);
    } catch (failure) {
      if (!isVoid()) this.dialogCtrl.handle_error(failure);
      return false;
    } finally {
      if (!isVoid()) this.choosing = undefined;
    }
  }

  /** Stores the line. Tells whether the next one is to be scanned; else the screen closes, unless more was typed. */
  async save(): Promise<boolean> {
    let goesOn = false;
    await this.saving.run(async () => {
      if (!this.isComplete) return;
      const obstacle = this.settings.obstacle?.(this.value);
      if (obstacle) return void (await this.dialogCtrl.stdAlert('ALERT', obstacle, 'CLOSE'));
      this.choosing = undefined;
      const document = `${this.settings.kind} ${this.params.document}`;
      const lines = await this.saves.run(document, this.isNew ? this.add() : this.change());
      if (!lines.length) return;
      for (const line of lines) this.params.saved(line);
      const isAgain = (stored: Line) => lines.some((line) => sameValue(this.idOf(line), this.idOf(stored)));
      this.stored = [...lines, ...this.stored.filter((line) => !isAgain(line))];
      this.isUnfinished = this.draft.changed && !this.params.line;
      if (this.draft.changed) return;
      goesOn = this.isScanned && !this.params.line;
      this.draft.load(goesOn ? this.settings.blank() : this.value);
      this.isScanned = false;
      if (!goesOn) await this.navigation.closePage(this.page.instance ?? this);
    });
    return goesOn && this.navigation.mayGoOnFrom(this.page);
  }

  canLeave(direction: Direction): boolean | Promise<boolean> {
    return this.dialogCtrl.mayLeave(direction, this.draft.changed);
  }

  /** `known` is the line that the part has already. */
  private chooseOnce(part: ChosenPart | Partial<Line>, known: Line | undefined, isScanned: boolean): boolean {
    const { blank, form } = this.settings;
    if (this.params.line) {
      const isOther = known && !sameValue(this.idOf(known), this.id);
      if (isOther) void this.dialogCtrl.stdAlert('ALERT', 'SP_HAS_LINE', 'CLOSE');
      else this.choose(part, isScanned);
      return !isOther;
    }
    // The line of another part that was taken before.
    if (!this.isNew) this.draft.load(blank());
    const typed = Object.fromEntries(Object.entries(form(this.value)).filter(([, value]) => value !== ''));
    if (known) {
      this.draft.load({ ...blank(), ...known });
      Object.assign(this.value, typed, { sp_code: known.sp_code });
      this.isScanned = isScanned;
    } else this.choose({ ...typed, ...part }, isScanned);
    return true;
  }

  private get id(): unknown {
    return this.idOf(this.value);
  }

  private idOf(line: Line): unknown {
    return (line as Members)[this.idName];
  }

  private get idName(): string {
    return `${this.settings.kind}_details_id`;
  }

  private get documentPath(): string {
    return `${this.settings.path}/${encodeURIComponent(String(this.params.document))}`;
  }

  private formOf(line: Line): object {
    return {
      ...this.settings.form(line),
      [this.idName]: this.idOf(line),
      ...Object.fromEntries(this.freefields.map(({ name }) => [name, (line as Members)[name]])),
    };
  }

  private async change(): Promise<Line[]> {
    await this.draft.store(
      () => this.read(),
      (line) => this.put(line),
      ['sp_code', this.settings.quantity, ...(this.settings.together ?? [])],
    );
    return [this.draft.toJSON()];
  }

  private put(line: Line): Promise<unknown> {
    const path = `${this.documentPath}/details/${encodeURIComponent(String(this.idOf(line)))}`;
    return this.server.put(path, this.formOf(line), { timeout: TIMEOUT });
  }

  /** One that is gone is the server's to refuse. */
  private async read(): Promise<Line> {
    const before = this.draft.toJSON();
    const now = (await this.lines(before.sp_code)).find((line) => sameValue(this.idOf(line), this.id));
    // They are found by their part: it has another one by now.
    if (!now && this.settings.listed) throw new ChangedMeanwhile();
    return { ...before, ...now };
  }

  /** Gives nothing when the server has not taken it. */
  private async add(): Promise<Line[]> {
    const sent = { ...this.value };
    const saved = this.draft.saving();
    const post = async () => {
      const path = `${this.documentPath}/details/`;
      const { data } = await this.server.post<Data<StoredLine>>(path, this.formOf(sent), { timeout: TIMEOUT });
      return data.rowCount !== undefined && Number(data.rowCount) === 0 ? [] : this.linesOf(sent, data);
    };
    const lines = await this.adding.send(sent, post, async (found) => {
      const [line] = found;
      if (found.length > 1) return this.tellSplit();
      await this.put({ ...sent, [this.idName]: this.idOf(line) });
      Object.assign(line, { ...sent, [this.idName]: this.idOf(line) });
    });
    if (!lines.length) return lines;
    saved({ [this.idName]: this.idOf(lines[0]) } as Partial<Line>);
    if (lines.length > 1 && this.draft.changed) {
      this.draft.load(this.value);
      await this.tellSplit();
    }
    return lines;
  }

  /** No single correction fits a line that the server has split: the user makes it on the document. */
  private async tellSplit(): Promise<void> {
    await this.dialogCtrl.stdAlert('ALERT', 'CHANGED_MEANWHILE', 'CLOSE');
  }

  private linesOf(sent: Line, { id, ...answer }: StoredLine): Line[] {
    const { quantity } = this.settings;
    const quantities = [answer[quantity] ?? sent[quantity]].flat();
    return [id].flat().map((line, at) => ({ ...sent, [this.idName]: line, [quantity]: quantities[at] }));
  }

  /** Fails when the document takes no lines any more. */
  private async lines(sp_code: string): Promise<Line[]> {
    const listed = this.settings.listed && findListed<Line>(this.server, this.documentPath, sp_code);
    const [lines, found] = await Promise.all([this.params.lines(), listed]);
    return found || lines;
  }
}
