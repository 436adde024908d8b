import { booleanAttribute, Component, forwardRef, inject, input } from '@angular/core';
import { ControlValueAccessor, NG_VALUE_ACCESSOR } from '@angular/forms';
import { AuthProvider } from '../../providers/session/auth-provider';
import { DialogProvider } from '../../providers/dialog-provider';
import { Navigation } from '../../providers/navigation/navigation';
import { datePattern, formatTime, isNoTime, toLocalIso } from '../../providers/server/server-time';
import { SCREEN_PARTS } from '../screen-parts';

/**
 * A form's row for a date, or a date and time. It holds the wall clock as text, "YYYY-MM-DDTHH:mm:ss.SSS" or
 * "YYYY-MM-DD", takes the server's own forms too, and changes only when the user confirms a choice.
 */
@Component({
  selector: 'date-field',
  imports: [SCREEN_PARTS],
  template: `
    <ion-item [button]="!disabled" [detail]="false" [class.f_error]="required() && !shown" (click)="choose()">
      <ion-label>{{ label() | translate }}</ion-label>
      <span slot="end" class="value">{{ shown || (required() ? ('REQUIRED' | translate) : '') }}</span>
      @if (!disabled) {
        <ion-icon slot="end" name="calendar" size="small" aria-hidden="true" />
      }
    </ion-item>
  `,
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: forwardRef(() => DateField), multi: true }],
})
export class DateField implements ControlValueAccessor {
  private readonly auth = inject(AuthProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);

  readonly label = input.required<string>();
  readonly dateOnly = input(false, { transform: booleanAttribute });
  readonly required = input(false, { transform: booleanAttribute });
  /** What an empty field offers in place of the present. */
  readonly proposal = input<string>();
  readonly earliest = input<string | null>();
  readonly latest = input<string | null>();
  /** For what has happened: nothing later than the present. */
  readonly past = input(false, { transform: booleanAttribute });

  protected disabled = false;
  private value = '';
  private changed: (value: string) => void = () => undefined;
  private touched: () => void = () => undefined;

  protected get shown(): string {
    const { time_format } = this.auth.preferences;
    return formatTime(this.value, this.dateOnly() ? datePattern(time_format) : time_format);
  }

  async choose(): Promise<void> {
    if (this.disabled) return;
    const chosen = await this.navigation.openModal('EngMpReleasePage', {
      mp_next_date: isNoTime(this.value) ? this.proposal() || undefined : this.value,
      title: this.dialogCtrl.text(this.label()),
      dateOnly: this.dateOnly(),
      required: this.required(),
      earliest: this.earliest(),
      latest: this.latest(),
      past: this.past(),
    });
    this.touched();
    if (!chosen) return;
    this.value = chosen.value && (this.dateOnly() ? chosen.value.slice(0, 10) : toLocalIso(chosen.value));
    this.changed(this.value);
  }

  writeValue(value: string | null): void {
    this.value = value ?? '';
  }

  registerOnChange(changed: (value: string) => void): void {
    this.changed = changed;
  }

  registerOnTouched(touched: () => void): void {
    this.touched = touched;
  }

  setDisabledState(disabled: boolean): void {
    this.disabled = disabled;
  }
}
