import { booleanAttribute, Component, computed, inject, input, output } from '@angular/core';
import { Navigation } from '../../providers/navigation/navigation';
import type { Given, PageName, ParamsOf, ResultOf } from '../../providers/navigation/pages';
import { SCREEN_PARTS } from '../screen-parts';

/**
 * A form's row for a record that is chosen elsewhere: it shows code and name, and a tap opens the picker. Without a
 * picker the form itself listens to the tap.
 */
@Component({
  selector: 'picker-row',
  imports: [SCREEN_PARTS],
  template: `
    @if (shown() || required() || !locked()) {
      <ion-item [button]="!locked()" [lines]="lines()" [class.f_error]="required() && !shown()" (click)="choose()">
        <ion-label>{{ label() | translate }}</ion-label>
        <span slot="end" class="value">{{ shown() || (required() ? ('REQUIRED' | translate) : '') }}</span>
      </ion-item>
    }
  `,
})
export class PickerRow<Name extends PageName> {
  private readonly navigation = inject(Navigation);

  readonly label = input.required<string>();
  readonly code = input<string | null>();
  readonly name = input<string | null>();
  readonly required = input(false, { transform: booleanAttribute });
  /** Only shows what was chosen. */
  readonly locked = input(false, { transform: booleanAttribute });
  readonly lines = input<'none'>();
  readonly picker = input<Name>();
  readonly params = input<ParamsOf<Name>>();
  /** Says nothing when the picker is closed without a choice. */
  readonly picked = output<NonNullable<ResultOf<Name>>>();

  protected readonly shown = computed(() => [this.code(), this.name()].filter(Boolean).join(' '));

  async choose(): Promise<void> {
    const picker = this.locked() ? undefined : this.picker();
    const pick = picker && (await this.navigation.openModal(picker, ...([this.params()] as Given<Name>)));
    if (pick) this.picked.emit(pick);
  }
}
