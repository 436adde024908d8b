import { looksSame, sameContent } from './same-content';
import { ChangedMeanwhile, isOffline } from './server/request-failure';

/** A record in a form, compared with what the server last had of it. */
export class Draft<Record extends object> {
  private saved: Record;
  /** Sent, but nobody knows whether it has arrived. */
  private lost: Record[] = [];

  constructor(public value: Record) {
    this.saved = copyOf(value);
  }

  get changed(): boolean {
    return Object.keys(this.changes).length > 0;
  }

  /** Puts another record into the form, unchanged. */
  load(value: Record): void {
    this.value = value;
    this.saved = copyOf(value);
  }

  /** The record as the server has it now; what the user has changed stays in the form. */
  follow(now: Record): void {
    const { changes } = this;
    // What only the form has, stays as it was.
    this.saved = copyOf({ ...this.saved, ...now });
    // Who has opened a picker still holds this very object.
    Object.assign(this.value, now, changes);
  }

  /**
   * Marks as saved what stands in the form now. Call the result once the server has taken it, with what the server
   * itself has set, such as a new code: what was typed in the meantime stays a change.
   */
  saving(): (given?: Partial<Record>) => void {
    const sent = copyOf(this.value);
    return (given = {}) => {
      this.saved = copyOf({ ...sent, ...given });
      Object.assign(this.value, given);
    };
  }

  /**
   * Saves a stored record: what the user has changed, laid over the record as it is now, so that nobody's work is
   * undone. When the answer is lost, the record itself tells whether it was taken. Members that say something only
   * `together`, such as a part and its quantity, aren't mixed with another's: then the form shows the record anew.
   * What is typed after the call hasn't passed the form's checks: it isn't sent, and stays a change.
   */
  async store(
    read: () => Promise<Record>,
    send: (record: Record) => Promise<unknown>,
    together: readonly (keyof Record)[] = [],
  ): Promise<void> {
    const { changes } = this;
    const checked = { ...this.value };
    const now = await read();
    const known = [this.saved, checked, ...this.lost];
    const isKnown = (name: keyof Record) => known.some((seen) => sameContent({ it: seen[name] }, { it: now[name] }));
    if (!together.every(isKnown)) {
      this.load(Object.assign(this.value, now));
      throw new ChangedMeanwhile();
    }
    this.follow(now);
    const sent = { ...checked, ...now, ...changes };
    try {
      await send({ ...sent });
    } catch (failure) {
      const then = isOffline(failure) ? await read().catch(() => undefined) : undefined;
      if (isOffline(failure)) this.lost.push(copyOf(sent));
      if (!then || !sameContent(changes, then)) throw failure;
    }
    this.saved = copyOf(sent);
    this.lost = [];
  }

  /** As the server last had it: what is typed is no part of the record yet. */
  toJSON(): Record {
    return copyOf(this.saved);
  }

  get changedNames(): (keyof Record)[] {
    const { value, saved } = this;
    const names = Object.keys(value) as (keyof Record)[];
    return names.filter((name) => !looksSame(value[name], saved[name]));
  }

  private get changes(): Partial<Record> {
    return Object.fromEntries(this.changedNames.map((name) => [name, this.value[name]])) as Partial<Record>;
  }
}

function copyOf<Value>(value: Value): Value {
  return JSON.parse(JSON.stringify(value)) as Value;
}
