import { Draft } from '../../providers/draft';
import type { Direction, Page } from '../../providers/navigation/open-page';
import { LoadedRecord } from './loaded-record';

/**
 * A stored record in a form. What the user has typed outlives every reading, and saving sends only that, laid over the
 * record as it is by then. Who would lose it is asked before the screen closes. Made as the form's field; a form for a new
 * record puts its draft in as the `value`.
 */
export class LoadedForm<Item extends object> extends LoadedRecord<Draft<Item>> implements Page {
  constructor(
    private readonly item: () => Promise<Item>,
    savedAs?: () => string,
  ) {
    super(async () => new Draft<Item>(await item()), savedAs);
    this.page?.parts.push(this);
  }

  canLeave(direction: Direction): boolean | Promise<boolean> {
    return this.dialogCtrl.mayLeave(direction, this.value?.changed ?? false);
  }

  /** Fails like the request; run it in the form's `Action`. */
  async save(send: (item: Item) => Promise<unknown>): Promise<void> {
    const read = async () => {
      await this.earlierSaves;
      return this.item();
    };
    if (this.value) await this.announce(this.value.store(read, send));
  }

  protected override show(draft: Draft<Item>): void {
    if (this.value) this.value.follow(draft.toJSON());
    else super.show(draft);
  }

  /** What is typed mustn't go with it. */
  protected override hide(): void {
    if (!this.value?.changed) super.hide();
  }
}
