import { inject } from '@angular/core';
import { Data, EamServer, Items } from '../../providers/eam-server';
import { isOffline } from '../../providers/request-failure';
import { sameContent } from '../document/same-content';

interface Row {
  /** Error messages have no code. */
  id: number;
  code: string;
  name: string;
}

export interface NewRecordOptions<Item> {
  /** The path of the register, which finds its records by their names, and what else it must be asked with. */
  list: string;
  query?: Record<string, string | number | boolean>;
  record: (row: Row) => string;
  name: keyof Item & string;
  /** What the server sets where the form has left it empty, such as the code. */
  given?: (keyof Item & string)[];
}

/** Without an answer after so long, the user is asked to try again. */
const TIMEOUT = 5_000;

/**
 * Adds a record to a register once, however often its answer is lost: before it is sent again, the server is asked
 * whether it has it. Made as a form's field.
 */
export class NewRecord<Item extends object> {
  private readonly server = inject(EamServer);
  /** What had no answer. */
  private lost?: Partial<Item>;
  /** What the server has made of it, once that is known. */
  private found?: Item;

  constructor(private readonly options: NewRecordOptions<Item>) {}

  /**
   * Gives what the server made of it. `isOutdated`: that was an earlier try, and what has been changed in the form since
   * then has yet to be saved.
   */
  async save(
    value: Partial<Item>,
    post: () => Promise<Partial<Item>>,
  ): Promise<{ stored: Partial<Item>; isOutdated: boolean }> {
    // Its changes may have failed since.
    if (this.found) return { stored: this.found, isOutdated: true };
    const text = JSON.stringify(value);
    const sent = JSON.parse(text) as Partial<Item>;
    const { lost } = this;
    this.found = lost && (await this.find(lost));
    this.lost = undefined;
    if (this.found) return { stored: this.found, isOutdated: JSON.stringify(lost) !== text };
    try {
      return { stored: await post(), isOutdated: false };
    } catch (failure) {
      if (!isOffline(failure)) throw failure;
      this.lost = sent;
      const stored = await this.find(sent).catch(() => undefined);
      if (!stored) throw failure;
      this.lost = undefined;
      return { stored, isOutdated: false };
    }
  }

  private async find(sent: Partial<Item>): Promise<Item | undefined> {
    const { list, query, record, given = [] } = this.options;
    const name = sent[this.options.name];
    const entries = Object.entries(sent).filter(([member, value]) => value || !(given as string[]).includes(member));
    const options = { query: { p: 1, q: String(name), ...query }, timeout: TIMEOUT };
    const { data } = await this.server.get<Items<Row>>(list, options);
    for (const row of data.items.filter((item) => item.name === name)) {
      const { item } = (await this.server.get<Data<{ item: Item }>>(record(row), { timeout: TIMEOUT })).data;
      if (sameContent(Object.fromEntries(entries), item)) return item;
    }
    return undefined;
  }
}
