import { inject } from '@angular/core';
import { Data, EamServer, Written } from '../../providers/server/eam-server';
import { SentOnce } from '../../providers/server/sent-once';
import { sameContent } from '../../providers/same-content';

/** A column of a table that the site adds to its records. */
export interface FreetableField {
  /** The rows' member with the value. */
  field_name: string;
  field_description: string;
  field_type: string;
  readonly: number | string | boolean;
  required: number | string;
  unit: string;
}

export type FreetableRow = Record<string, unknown>;

const TIMEOUT = 10_000;

/** One record's free table, as the server has it. Made as a screen's field, and passed on to the form of its rows. */
export class FreeTable {
  private readonly server = inject(EamServer);

  fields: FreetableField[] = [];
  items: FreetableRow[] = [];
  /** The new row that is being saved. */
  private newRow?: FreetableRow;
  private adding?: SentOnce<FreetableRow, FreetableRow>;

  /** `records` is the path of all records of the kind, `code` the one record's segment in it. */
  constructor(
    private readonly records: string,
    private readonly code: string | number,
    private readonly name: string,
  ) {}

  async load(): Promise<void> {
    const options = { timeout: TIMEOUT };
    const { data } = await this.server.get<Data<Pick<FreeTable, 'fields' | 'items'>>>(this.path(this.code), options);
    this.fields = data.fields;
    this.items = data.items;
  }

  isStored(row: FreetableRow): boolean {
    return row[this.idMember] != null;
  }

  /** Adds the row at the top, or gives the stored one its new values. Gives the member with its id. */
  async save(row: FreetableRow): Promise<FreetableRow> {
    if (!this.isStored(row)) return this.add(row);
    const sent = { ...row };
    await this.server.put(this.pathOf(sent), sent, { timeout: TIMEOUT });
    const before = this.find(sent);
    this.items = this.items.map((item) => (item === before ? sent : item));
    return { [this.idMember]: row[this.idMember] };
  }

  async remove(row: FreetableRow): Promise<void> {
    await this.server.delete(this.pathOf(row));
  }

  /** The stored row as the table last had it. */
  find(row: FreetableRow): FreetableRow | undefined {
    return this.items.find((item) => item[this.idMember] === row[this.idMember]);
  }

  private async add(row: FreetableRow): Promise<FreetableRow> {
    if (row !== this.newRow) this.adding = undefined;
    this.newRow = row;
    this.adding ??= this.newAdding();
    const sent = { ...row };
    const post = async (): Promise<FreetableRow> => {
      const { data } = await this.server.post<Data<Written>>(this.path(this.code), sent, { timeout: TIMEOUT });
      const identity = { [this.idMember]: data.id };
      this.items = [{ ...sent, ...identity }, ...this.items];
      return identity;
    };
    return this.adding.send(sent, post, (identity) => this.save({ ...sent, ...identity }));
  }

  private newAdding(): SentOnce<FreetableRow, FreetableRow> {
    const id = this.idMember;
    const list = async () => {
      await this.load();
      return this.items;
    };
    return new SentOnce(id, list, (added, { [id]: _, ...content }) => {
      const row = added.find((other) => sameContent(content, other));
      return row && { [id]: row[id] };
    });
  }

  private get idMember(): string {
    return `${this.name.replace('register_', '')}_id`;
  }

  /** The server takes a row's id where it otherwise takes the record's code. */
  private pathOf(row: FreetableRow): string {
    return this.path(String(row[this.idMember]));
  }

  private path(segment: string | number): string {
    return `${this.records}/${segment}/freetables/${this.name}`;
  }
}
