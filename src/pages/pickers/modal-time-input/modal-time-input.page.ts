import { Component, inject } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import { DurationParams, DurationPick, padded, proposedDuration, typedHours, typedMinutes } from '../duration';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    ModalTimeInputPage: Opening<Partial<DurationParams>, DurationPick>;
  }
}

const TITLES: Record<string, string> = {
  wo_downtime: 'DOWNTIME',
  wo_allocated_hour: 'ALLOCATED_HOURS',
  wo_worked_hour: 'WORKED_HOURS',
};

/** Asks for hours and minutes. */
@Component({
  selector: 'page-modal-time-input',
  imports: [SCREEN_PARTS],
  templateUrl: './modal-time-input.page.html',
  styleUrl: './modal-time-input.page.css',
})
export class ModalTimeInputPage {
  private readonly navigation = inject(Navigation);
  private readonly data = pageParams<'ModalTimeInputPage'>();

  readonly title = TITLES[this.data.field ?? ''] || this.data.title || 'PRODUCTION_LOSSES';
  hours: string;
  minutes: string;

  constructor() {
    const [hours, minutes = ''] = this.data.current_value?.split(':') ?? [];
    [this.hours, this.minutes] = hours || minutes ? [hours, minutes] : proposedDuration(this.data);
  }

  /** A new digit replaces what stands there. */
  selectField({ target }: Event): void {
    (target as HTMLInputElement).select();
  }

  typeHours({ target }: Event): void {
    const input = target as HTMLInputElement;
    input.value = this.hours = typedHours(input.value);
  }

  checkHours(): void {
    if (this.hours || this.minutes) this.hours = padded(this.hours);
  }

  checkMinutes({ target }: Event): void {
    const input = target as HTMLInputElement;
    input.value = this.minutes = typedMinutes(input.value);
  }

  hourMore(): void {
    this.set(Number(this.hours) + 1, this.minutes);
  }

  hourLess(): void {
    this.set(Math.max(0, Number(this.hours) - 1), this.minutes);
  }

  minuteMore(): void {
    this.set(this.hours, (Number(this.minutes) + 1) % 60);
  }

  minuteLess(): void {
    this.set(this.hours, Math.max(0, Number(this.minutes) - 1));
  }

  clear(): void {
    this.hours = this.minutes = '';
  }

  saveTime(): void {
    const value = this.hours || this.minutes ? `${padded(this.hours)}:${padded(this.minutes)}` : '';
    const pick: DurationPick = { value, field: this.data.field ?? '' };
    void this.navigation.closePage<'ModalTimeInputPage'>(this, pick);
  }

  dismiss(): void {
    void this.navigation.closePage<'ModalTimeInputPage'>(this);
  }

  private set(hours: string | number, minutes: string | number): void {
    this.hours = padded(hours);
    this.minutes = padded(minutes);
  }
}
