import { Component, input, viewChild } from '@angular/core';
import { FreefieldRows } from '../freefields/freefield-rows';
import { TextRow } from '../form/text-row';
import { SCREEN_PARTS } from '../screen-parts';
import type { Members } from './document';
import type { LineState, PartToTake } from './line-state';
import { LinePart, SparePartChooser } from './spare-part-chooser';

/**
 * The screen of a document's line: its part, its quantity, what the family puts in between (`facts`) and after, and
 * the site's own fields. Lines whose part comes from elsewhere than the register bring their own row for it (`part`).
 */
@Component({
  selector: 'line-editor',
  imports: [SCREEN_PARTS, FreefieldRows, SparePartChooser],
  templateUrl: './line-editor.html',
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class LineEditor<Line extends LinePart> {
  readonly of = input.required<LineState<Line>>();
  readonly heading = input('SPARE_PART');
  readonly quantityLabel = input('QUANTITY');
  /** What the part picker is opened with. */
  readonly parts = input<object>({});

  private readonly quantity = viewChild.required<TextRow<string | number | null>>('quantity');
  protected readonly chooser = viewChild(SparePartChooser);

  async choose(part: PartToTake<Line>, label?: string): Promise<void> {
    if (await this.of().take(part, label !== undefined, label)) this.goToQuantity();
  }

  /** After the part comes its quantity; the picker has to be gone first. */
  goToQuantity(): void {
    setTimeout(() => void this.quantity().startOver(), 150);
  }

  async save(): Promise<void> {
    if (await this.of().save()) await this.chooser()?.scanQRcode();
  }

  protected get quantityValue(): string | number | null {
    return this.members[this.of().settings.quantity] as string | number | null;
  }

  protected set quantityValue(quantity: string | number | null) {
    this.members[this.of().settings.quantity] = quantity;
  }

  /** The site names its members. */
  protected get members(): Members {
    return this.of().value as Members;
  }
}
