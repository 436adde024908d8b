import { booleanAttribute, Component, computed, input, output } from '@angular/core';
import type { BasicCodeEntry } from '../../providers/records/basic-data';
import type { PageName, ParamsOf, ResultOf } from '../../providers/navigation/pages';
import { sameValue } from '../../providers/same-value';
import { PickerRow } from './picker-row';

/** More of them are faster found in the picker. */
const MOST_CHIPS = 6;

/** A picker's row with the likely choices below it, one tap away: those of the group that the chosen one is in. */
@Component({
  selector: 'quick-picker-row',
  imports: [PickerRow],
  template: `
    <picker-row
      [lines]="chips().length ? 'none' : undefined"
      [label]="label()"
      [code]="code()"
      [name]="name()"
      [required]="required()"
      [picker]="picker()"
      [params]="params()"
      (picked)="picked.emit($event)"
    />
    @if (chips().length) {
      <div class="chips">
        @for (entry of chips(); track entry.id) {
          <button type="button" [attr.aria-pressed]="isChosen(entry)" (click)="choose(entry)">{{ entry.name }}</button>
        }
      </div>
    }
  `,
  styleUrl: './quick-picker-row.css',
})
export class QuickPickerRow<Name extends PageName> {
  readonly label = input.required<string>();
  readonly chosen = input.required<number | null>();
  readonly code = input<string | null>();
  readonly name = input<string | null>();
  readonly required = input(false, { transform: booleanAttribute });
  readonly picker = input.required<Name>();
  readonly params = input<ParamsOf<Name>>();
  readonly groups = input.required<BasicCodeEntry[][]>();
  readonly picked = output<ResultOf<Name>>();

  protected readonly chips = computed(() => {
    const groups = this.groups();
    const group = groups.find((entries) => entries.some((entry) => this.isChosen(entry))) ?? groups[0] ?? [];
    return group.length <= MOST_CHIPS ? group : [];
  });

  protected isChosen({ id }: BasicCodeEntry): boolean {
    return sameValue(id, this.chosen());
  }

  protected choose({ id, code, name }: BasicCodeEntry): void {
    this.picked.emit({ id, code, name });
  }
}
