import { booleanAttribute, Component, computed, inject, input, output } from '@angular/core';
import type { Freefield, FreefieldType } from '../../providers/basic-data';
import { SCREEN_PARTS } from '../screen-parts';
import { FreefieldInput } from './freefield-input';

/** The fields that aren't typed in, and what their rows show for it. */
const PICKED: Partial<Record<FreefieldType, string>> = {
  select: 'chevron-forward',
  multiple: 'chevron-forward',
  date: 'calendar',
  datetime: 'calendar',
  time: 'timer-outline',
  scan: 'qr-code-outline',
};

export function isPicked(type: string): boolean {
  return type in PICKED;
}

/**
 * A form's row for a field that the site has defined: typed in, or asked for. Which fields show, and how, is the
 * form's to decide. It tells a new value once, when the user is done with it.
 */
@Component({
  selector: 'freefield-row',
  imports: [SCREEN_PARTS],
  template: `
    @let isMissing = required() && text() === '';
    @if (icon(); as icon) {
      <ion-item [button]="!locked()" [detail]="false" [class.f_error]="isMissing" (click)="choose()">
        <ion-label>{{ field().description }}</ion-label>
        <span slot="end" class="value">{{ isMissing ? ('REQUIRED' | translate) : text() }} {{ field().unit }}</span>
        @if (!locked()) {
          <ion-icon slot="end" [name]="icon" size="small" aria-hidden="true" />
        }
      </ion-item>
    } @else {
      <ion-item [class.f_error]="isMissing">
        <ion-input
          labelPlacement="stacked"
          enterkeyhint="done"
          [label]="field().description"
          [type]="field().type === 'number' ? 'number' : 'text'"
          [placeholder]="required() ? ('REQUIRED' | translate) : ''"
          [readonly]="locked()"
          [clearInput]="!locked()"
          [value]="text()"
          (ionChange)="valueChange.emit($event.detail.value ?? '')"
        >
          @if (field().type === 'cascade' && parent() !== undefined && !locked()) {
            <ion-button slot="end" fill="clear" [attr.aria-label]="'SEARCH' | translate" (click)="choose()">
              <ion-icon slot="icon-only" name="list" aria-hidden="true" />
            </ion-button>
          }
          @if (field().unit) {
            <span slot="end" class="value">{{ field().unit }}</span>
          }
        </ion-input>
      </ion-item>
    }
  `,
})
export class FreefieldRow {
  private readonly input = inject(FreefieldInput);

  readonly field = input.required<Pick<Freefield, 'name' | 'description' | 'type' | 'unit'>>();
  readonly value = input<unknown>();
  readonly required = input(false, { transform: booleanAttribute });
  readonly locked = input(false, { transform: booleanAttribute });
  /** A cascade offers the values that belong to this one; without it the field is only typed in. */
  readonly parent = input<string>();
  readonly valueChange = output<string>();

  protected readonly icon = computed(() => PICKED[this.field().type]);
  protected readonly text = computed(() => String(this.value() ?? ''));

  async choose(): Promise<void> {
    if (this.locked()) return;
    const value = await this.input.ask(this.field(), this.text(), this.parent());
    if (value !== undefined) this.valueChange.emit(value);
  }
}
