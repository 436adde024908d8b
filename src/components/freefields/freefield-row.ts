import { booleanAttribute, Component, computed, inject, input, output } from '@angular/core';
import type { Freefield, FreefieldType } from '../../providers/records/basic-data';
import { NumberInput } from '../form/number-input';
import { SCREEN_PARTS } from '../screen-parts';
import { FreefieldInput } from './freefield-input';
import { FreefieldText } from './freefield-text';

/** How the fields are chosen that nobody has to type. */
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
 * form's to decide. It tells each key stroke, so that nothing typed is lost; who saves the value by itself waits for
 * `entered`.
 */
@Component({
  selector: 'freefield-row',
  imports: [SCREEN_PARTS, NumberInput],
  template: `
    @let isMissing = required() && text() === '';
    @let hint = required() ? ('REQUIRED' | translate) : '';
    @switch (kind()) {
      @case ('picked') {
        <ion-item [button]="!locked()" [detail]="false" [class.f_error]="isMissing" (click)="choose()">
          <ion-label>{{ field().description }}</ion-label>
          <span slot="end" class="value">{{ shown() || hint }} {{ field().unit }}</span>
          @if (!locked()) {
            <ion-icon slot="end" [name]="icon()" size="small" aria-hidden="true" />
          }
        </ion-item>
      }
      @case ('text') {
        <ion-item [class.f_error]="isMissing">
          <ion-textarea
            labelPlacement="stacked"
            autoGrow
            autocapitalize="sentences"
            [rows]="1"
            [label]="field().description"
            [placeholder]="hint"
            [readonly]="locked()"
            [value]="text()"
            (ionInput)="valueChange.emit($event.detail.value ?? '')"
            (ionChange)="entered.emit($event.detail.value ?? '')"
          />
          @if (field().unit) {
            <span slot="end" class="value">{{ field().unit }}</span>
          }
        </ion-item>
      }
      @case ('number') {
        <ion-item [class.f_error]="isMissing">
          <ion-input
            asText
            signed
            labelPlacement="stacked"
            enterkeyhint="done"
            [label]="field().description"
            [placeholder]="hint"
            [readonly]="locked()"
            [clearInput]="!locked()"
            [number]="text()"
            (numberChange)="valueChange.emit(String($event))"
            (numberEntered)="entered.emit($event)"
            (keydown.enter)="close($event)"
          >
            @if (field().unit) {
              <span slot="end" class="value">{{ field().unit }}</span>
            }
          </ion-input>
        </ion-item>
      }
      @default {
        <ion-item [class.f_error]="isMissing">
          <ion-input
            labelPlacement="stacked"
            enterkeyhint="done"
            [label]="field().description"
            [placeholder]="hint"
            [readonly]="locked()"
            [clearInput]="!locked()"
            [value]="text()"
            (ionInput)="valueChange.emit($event.detail.value ?? '')"
            (ionChange)="entered.emit($event.detail.value ?? '')"
            (keydown.enter)="close($event)"
          >
            @if (asks() && !locked()) {
              <ion-button
                slot="end"
                fill="clear"
                [attr.aria-label]="(field().type === 'scan' ? 'SCAN' : 'SEARCH') | translate"
                (click)="choose()"
              >
                <ion-icon slot="icon-only" [name]="icon() ?? 'list'" aria-hidden="true" />
              </ion-button>
            }
            @if (field().unit) {
              <span slot="end" class="value">{{ field().unit }}</span>
            }
          </ion-input>
        </ion-item>
      }
    }
  `,
})
export class FreefieldRow {
  private readonly input = inject(FreefieldInput);
  private readonly freefields = inject(FreefieldText);

  readonly field = input.required<Pick<Freefield, 'name' | 'description' | 'type' | 'unit'>>();
  readonly value = input<unknown>();
  readonly required = input(false, { transform: booleanAttribute });
  readonly locked = input(false, { transform: booleanAttribute });
  /** A label has to be scanned: its code can't be typed. */
  readonly scanOnly = input(false, { transform: booleanAttribute });
  /** A cascade offers the values that belong to this one; without it the field is only typed in. */
  readonly parent = input<string>();
  readonly valueChange = output<string>();
  /** The user is done with a new value. */
  readonly entered = output<string>();

  protected readonly String = String;
  protected readonly kind = computed(() => {
    const { type } = this.field();
    if (type === 'scan' ? this.scanOnly() : isPicked(type)) return 'picked';
    return type === 'text' || type === 'number' ? type : 'typed';
  });
  protected readonly icon = computed(() => PICKED[this.field().type]);
  protected readonly asks = computed(() => {
    const { type } = this.field();
    return type === 'scan' || (type === 'cascade' && this.parent() !== undefined);
  });
  protected readonly text = computed(() => String(this.value() ?? ''));
  protected readonly shown = computed(() => this.freefields.of(this.field(), this.text()));

  async choose(): Promise<void> {
    if (this.locked()) return;
    const value = await this.input.ask(this.field(), this.text(), this.parent());
    if (value === undefined) return;
    this.valueChange.emit(value);
    this.entered.emit(value);
  }

  /** "Done" on the keyboard puts it away, and sends no form. */
  protected close(event: Event): void {
    event.preventDefault();
    (event.target as HTMLElement).blur();
  }
}
