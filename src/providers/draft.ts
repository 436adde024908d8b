import { sameContent } from './same-content';
import { isOffline } from './server/request-failure';

/** A record in a form, compared with what the server last had of it. */
export class Draft<Record extends object> {
  private saved: string;

  constructor(public value: Record) {
    this.saved = JSON.stringify(value);
  }

  get changed(): boolean {
    return JSON.stringify(this.value) !== this.saved;
  }

  /** Puts another record into the form, unchanged. */
  load(value: Record): void {
    this.value = value;
    this.saved = JSON.stringify(value);
  }

  /** The record as the server has it now; what the user has changed stays in the form. */
  follow(now: Record): void {
    const { changes } = this;
    this.saved = JSON.stringify(now);
    // Who has opened a picker still holds this very object. It gets the members in their new order, and no old ones.
    for (const name of Object.keys(this.value)) delete this.value[name as keyof Record];
    Object.assign(this.value, now, changes);
  }

  /**
   * Marks as saved what stands in the form now. Call the result once the server has taken it, with what the server
   * itself has set, such as a new code: what was typed in the meantime stays a change.
   */
  saving(): (given?: Partial<Record>) => void {
    const sent = JSON.stringify(this.value);
    return (given = {}) => {
      this.saved = JSON.stringify({ ...(JSON.parse(sent) as Record), ...given });
      Object.assign(this.value, given);
    };
  }

  /**
   * Saves a stored record: what the user has changed, laid over the record as it is now, so that nobody's work is
   * undone. When the answer is lost, the record itself tells whether it was taken.
   */
  async store(read: () => Promise<Record>, send: (record: Record) => Promise<unknown>): Promise<void> {
    this.follow(await read());
    const { changes } = this;
    const saved = this.saving();
    try {
      await send({ ...this.value });
    } catch (failure) {
      const now = isOffline(failure) ? await read().catch(() => undefined) : undefined;
      if (!now || !sameContent(changes, now)) throw failure;
    }
    saved();
  }

  /** As the server last had it: what is typed is no part of the record yet. */
  toJSON(): Record {
    return JSON.parse(this.saved) as Record;
  }

  private get changes(): Partial<Record> {
    const before = this.toJSON();
    const isChanged = (name: keyof Record) => JSON.stringify(this.value[name]) !== JSON.stringify(before[name]);
    const names = (Object.keys(this.value) as (keyof Record)[]).filter(isChanged);
    return Object.fromEntries(names.map((name) => [name, this.value[name]])) as Partial<Record>;
  }
}
