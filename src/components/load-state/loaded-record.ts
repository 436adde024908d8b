import { DestroyRef, inject } from '@angular/core';
import { DialogProvider } from '../../providers/dialog-provider';
import { Navigation } from '../../providers/navigation/navigation';
import { OpenPage } from '../../providers/navigation/open-page';
import { isOffline, RequestFailure } from '../../providers/server/request-failure';
import { RunningSaves } from '../../providers/running-saves';

/** After so long without an answer the user is told so, and may ask again. */
const PATIENCE = 15_000;

/** Moves by itself, and nobody decides by it: how much of a part is in stock. */
const VOLATILE = /current_quantity$/;

export interface Change<Value, Answer> {
  /** Asks the user whether, whom or why; without an answer nothing is sent. */
  ask?: () => Promise<Answer | false | undefined>;
  send: (answer: Answer) => Promise<unknown>;
  /** What the user decides about, when it isn't the whole record: only that has to be as it was seen. */
  about?: (value: Value) => unknown;
  /** It deletes what `about` gives: done as soon as that is undefined, whoever has deleted it. */
  deletes?: boolean;
  /**
   * Whether the record shows what is to be sent, beside how it stood before. Asked after an earlier try of which nobody
   * knows whether it has arrived: then it isn't sent again.
   */
  hasArrived?: (now: Value, before: Value) => boolean;
}

/**
 * A record that the server gives, as a screen shows it: what a `PagedList` is for rows. Made as a screen's field;
 * `<load-state>` stands in the record's place until it is there. What edits, prints or decides is offered only with a
 * `value`, and the way back is never barred. All that is done to the record goes through `change`.
 */
export class LoadedRecord<Value> {
  protected readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly saves = inject(RunningSaves);
  private readonly destroyRef = inject(DestroyRef);
  /** Typed so that a record with more members still passes for one with fewer. */
  private readonly shown?: (value: unknown) => void;
  protected readonly page = inject(OpenPage, { optional: true });

  /** Stays while it is loaded again, and when that fails. */
  value?: Value;
  busy = false;
  /** Why there is no record to show: a translation key or the server's own text. */
  failure = '';
  /** Each reading makes the answers of the earlier ones void: they tell what was before an edit. */
  private current = 0;
  private loading?: Promise<void>;
  /** It may bring what the user has just done on the screen above: what shows until then is no measure. */
  private isAwaited = false;
  /** The last reading hasn't brought anything yet, or has failed. */
  private isStale = false;
  /** How many saves of the record `value` knows of. */
  private savesRead?: number;
  /** What was last seen of a record that is hidden now: a form above goes by it. */
  private hidden?: Value;
  /** How the record stood before a change whose answer was lost, as long as nobody knows what came of it. */
  private lost?: Value;
  private isAsking = false;
  /** Changes under way, one after the other. */
  private changes = 0;
  /** What a change has read at its end, for the next one that waits for it. */
  private justRead?: Value;
  private lastChange: Promise<unknown> = Promise.resolve();
  /** What was still being saved of it when the screen opened: a save that overtook it would undo it, or be undone. */
  protected earlierSaves?: Promise<unknown>;

  /**
   * With a name for `RunningSaves` the record is read again once what was still being saved of it has ended. `shown` is
   * told each value that counts, for a form beside it.
   */
  constructor(
    private readonly request: () => Promise<Value>,
    private readonly savedAs?: () => string,
    shown?: (value: Value) => void,
  ) {
    this.shown = shown as typeof this.shown;
  }

  /** For the buttons that change it. */
  get isChanging(): boolean {
    return this.isAsking || this.changes > 0;
  }

  /** Reads the record; a change under way does so itself at its end. */
  async load(): Promise<void> {
    if (this.changes) return void (await this.lastChange);
    await (this.loading = this.loadNow());
  }

  /**
   * The record for a form that opens on it: as it is after all that the user has saved. Until then the tapped button
   * shows that it works. Undefined when it can't be read, which is told, or when the user has gone on.
   */
  latest(): Promise<Value | undefined> {
    return this.settled(() => this.lastChange.then(() => this.knowsAllSaves || this.catchUp()));
  }

  /** What a form above has saved already shows in `value`: no reading has to be waited for. */
  showsSave(): void {
    if (this.savesRead !== undefined) this.savesRead++;
  }

  /** For the question what became of something: gives the record as it is now, or fails like the request. */
  async look(): Promise<Value> {
    await this.lastChange;
    return this.readNow();
  }

  /**
   * The one way to change the record. Nothing is sent unless the server still has what the user has seen, and
   * afterwards the screen shows what the server has, whether an answer came or not. Tells whether it is done.
   */
  async change<Answer = true>(change: Change<Value, Answer>): Promise<boolean> {
    const { ask, send, about = (value) => value, deletes = false, hasArrived = () => false } = change;
    let seen: string | undefined;
    let answer: Answer | false | undefined = true as Answer;
    if (ask) {
      const value = await this.settled(async () => !this.isStale || this.catchUp());
      if (value === undefined) return false;
      seen = textOf(about(value));
      this.isAsking = true;
      answer = await ask().finally(() => (this.isAsking = false));
      if (!answer) return false;
    } else if (!this.isAwaited) {
      const value = this.value ?? this.hidden;
      if (value === undefined) return false;
      seen = textOf(about(value));
    }
    const given = answer;
    const work = this.lastChange.then(() =>
      this.carryOut(seen, { send: () => send(given), about, deletes, hasArrived }),
    );
    this.changes++;
    this.lastChange = work.finally(() => this.changes--);
    this.page?.track(work);
    void this.announce(work).then(() => this.value !== undefined && this.markRead());
    return work;
  }

  /** For a save beside `change`: whoever loads the same record meanwhile waits for it. */
  announce<Result>(work: Promise<Result>): Promise<Result> {
    return this.savedAs ? this.saves.run(this.savedAs(), work) : work;
  }

  protected show(value: Value): void {
    this.value = value;
  }

  /** Nobody knows how the record stands now: better none than an old one. */
  protected hide(): void {
    this.hidden = this.value ?? this.hidden;
    this.value = undefined;
  }

  /** What the user is to decide about or to edit; only on the screen that he sees. */
  private async settled(isReady: () => Promise<boolean>): Promise<Value | undefined> {
    // One question at a time.
    if (this.isAsking) return undefined;
    this.isAsking = true;
    const waiting = isReady().catch((failure: unknown) => void this.dialogCtrl.handle_error(failure));
    this.page?.showWork(waiting);
    const hasRecord = await waiting.finally(() => (this.isAsking = false));
    const isHere = !this.page || this.navigation.mayGoOnFrom(this.page);
    return hasRecord && isHere ? this.value : undefined;
  }

  private async catchUp(): Promise<boolean> {
    let asked: number;
    do {
      const reading = this.busy ? this.loading! : this.load();
      asked = this.current;
      await inTime(reading);
      // Another one may have taken its place: the form above has ended its save, or somebody has looked.
    } while (this.isStale && asked !== this.current);
    return !this.isStale;
  }

  /** A reading that only looks for what others have done needn't be waited for. */
  private get knowsAllSaves(): boolean {
    const name = this.savedAs?.();
    if (name === undefined) return !this.isStale;
    return !this.saves.isRunning(name) && this.savesRead === this.savesEnded;
  }

  private async carryOut(
    seen: string | undefined,
    { send, about, deletes, hasArrived }: Required<Omit<Change<Value, void>, 'ask'>>,
  ): Promise<boolean> {
    try {
      const { lost, justRead } = this;
      this.justRead = undefined;
      const standing = justRead ?? (await this.readNow());
      const before = about(standing);
      if (deletes && before === undefined) return true;
      if (lost && hasArrived(standing, lost)) {
        this.lost = undefined;
        return true;
      }
      const known = textOf(before);
      if (known !== (seen ?? known)) {
        void this.dialogCtrl.stdAlert('ALERT', 'CHANGED_MEANWHILE', 'CLOSE');
        return false;
      }
      const failure = await send().then(
        () => undefined,
        (reason: unknown) => reason,
      );
      this.lost = undefined;
      const now = await this.readNow().catch((reason: unknown) => {
        if (isOffline(failure)) this.lost = standing;
        this.hide();
        this.fail(reason);
      });
      if (now !== undefined && this.changes > 1) this.justRead = now;
      if (!failure) return true;
      // Without an answer the record itself tells.
      const isDone = (value: Value) =>
        deletes ? about(value) === undefined : isOffline(failure) && textOf(about(value)) !== known;
      if (now === undefined || !isDone(now)) throw failure as Error;
      return true;
    } catch (failure) {
      // Its reading has taken the place of the first load.
      if (this.value === undefined && !this.failure) this.fail(failure);
      this.dialogCtrl.handle_error(failure);
      return false;
    }
  }

  /** Void are also the loads under way. */
  private async readNow(): Promise<Value> {
    await this.earlierSaves;
    const current = ++this.current;
    this.busy = false;
    const value = await inTime(this.request()).finally(() => (this.isAwaited = false));
    if (current !== this.current) return value;
    this.take(value);
    this.markRead();
    // Compared is what the screen makes of it: a form keeps members of its own.
    return this.value!;
  }

  private async loadNow(): Promise<void> {
    const current = ++this.current;
    this.busy = this.isAwaited = this.isStale = true;
    this.failure = '';
    this.savesRead ??= this.savesEnded;
    const impatient = setTimeout(() => {
      if (current === this.current) this.failure = 'NO_ANSWER_YET';
    }, PATIENCE);
    try {
      const saving = this.isSaving();
      this.earlierSaves ??= inTime(saving).catch(() => undefined);
      await this.read(current);
      if (await this.isOld(saving)) await this.read(current);
      if (current === this.current) this.markRead();
    } catch (failure) {
      if (current === this.current) this.fail(failure);
    } finally {
      clearTimeout(impatient);
      if (current === this.current) this.busy = this.isAwaited = false;
    }
  }

  private async read(current: number): Promise<void> {
    if (current !== this.current) return;
    const value = await this.request();
    if (current === this.current) this.take(value);
  }

  private take(value: Value): void {
    this.show(value);
    this.shown?.(value);
    this.failure = '';
    this.isStale = false;
  }

  private markRead(): void {
    this.savesRead = this.savesEnded;
  }

  private get savesEnded(): number {
    return this.savedAs ? this.saves.count(this.savedAs()) : 0;
  }

  /** The answer may tell what was before a save that ran when it was asked for, or that has begun since. */
  private async isOld(saving: Promise<boolean>): Promise<boolean> {
    const hasWaited = await Promise.all([saving, this.isSaving()]);
    return hasWaited.includes(true) && !this.destroyRef.destroyed;
  }

  private async isSaving(): Promise<boolean> {
    return this.savedAs !== undefined && this.saves.ended(this.savedAs());
  }

  private fail(failure: unknown): void {
    const isKnown = failure instanceof RequestFailure;
    if (isKnown && failure.ended) return;
    if (this.savesRead !== this.savesEnded) this.hide();
    this.failure = isOffline(failure) ? 'NO_NETWORK' : this.dialogCtrl.errorText(isKnown ? failure : {});
    // An expired login ends the session, and a fault of the app belongs into the console.
    if (!isKnown || failure.code === 401) this.dialogCtrl.handle_error(failure);
    else if (this.value !== undefined && isOffline(failure)) void this.dialogCtrl.presentToast('NO_NETWORK');
    else if (this.value !== undefined) this.dialogCtrl.handle_error(failure);
  }
}

function textOf(value: unknown): string {
  return JSON.stringify(value, (name, member: unknown) => (VOLATILE.test(name) ? undefined : member)) ?? '';
}

async function inTime<Result>(reading: Promise<Result>): Promise<Result> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const late = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new RequestFailure({ timedOut: true })), PATIENCE);
  });
  return Promise.race([reading, late]).finally(() => clearTimeout(timer));
}
