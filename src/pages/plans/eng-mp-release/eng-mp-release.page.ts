import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import dayjs, { Dayjs } from 'dayjs';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { LanguageProvider } from '../../../providers/language-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import { datePattern, formatTime, isNoTime, toLocalIso } from '../../../providers/server/server-time';
import { dateWheels, turned, Wheel } from './date-wheels';
import { WheelColumn } from './wheel-column';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    EngMpReleasePage: Opening<Partial<Params>, { value: string }>;
  }
}

interface Params {
  /** The value to start from: any date or time; without the member it is now, "" is none. */
  mp_next_date: string | null;
  /** The label of the field that asks, as it stands; a field can also be cleared, unless it needs a value. */
  title: string | null;
  required: boolean;
  /** Leaves the clock away. */
  dateOnly: boolean;
  /** The bounds of what may be chosen, to the minute; any date or time. */
  earliest: string | null;
  latest: string | null;
  /** For what has happened: nothing later than the present, whenever the choice is made. */
  past: boolean;
}

/** Asks for a date and time: for the release of a maintenance plan, and for every date field of the app. */
@Component({
  selector: 'page-eng-mp-release',
  imports: [IonButton, TranslatePipe, WheelColumn],
  templateUrl: './eng-mp-release.page.html',
  styleUrl: './eng-mp-release.page.css',
})
export class EngMpReleasePage {
  private readonly navigation = inject(Navigation);
  private readonly locale = inject(LanguageProvider).tag;
  private readonly pattern = inject(AuthProvider).preferences.time_format_picker;
  private readonly params = pageParams<'EngMpReleasePage'>();

  readonly title = this.params.title ?? '';
  readonly dateOnly = this.params.dateOnly ?? false;
  readonly canClear = !!this.title && !this.params.required;

  readonly earliest = bound(this.params.earliest);
  private latest = '';

  /** The wall clock, without an offset: that of the chosen day is added at the end. "" for none. */
  mp_next_date = '';
  /** Where the wheels stand, also while there is no value. */
  private time = dayjs();
  /** The day of the month that was chosen: a wheel that turns past February doesn't change it. */
  private day = 1;
  wheels: Wheel[] = [];

  constructor() {
    const start = startingTime(this.params.mp_next_date);
    this.choose(start ?? this.time);
    if (!start) this.clear();
  }

  /** The bound that the chosen time lies beyond; "" for none. */
  get broken(): string {
    const [time, earliest, latest] = [this.mp_next_date, this.earliest, this.latest].map((bound) =>
      bound.slice(0, this.dateOnly ? 10 : 16),
    );
    if (time && earliest > time) return `≥ ${this.shown(earliest)}`;
    return latest && latest < time ? `≤ ${this.shown(latest)}` : '';
  }

  /** In the user's own form. */
  protected shown(time: string): string {
    return formatTime(time, this.dateOnly ? datePattern(this.pattern) : this.pattern);
  }

  turn(wheel: Wheel, row: number): void {
    const time = turned(this.time, wheel, row, this.day);
    this.choose(time, wheel.unit === 'date' ? time.date() : this.day);
  }

  clear(): void {
    this.mp_next_date = '';
  }

  now(): void {
    this.choose(dayjs());
  }

  saveTime(): void {
    const value = this.mp_next_date && dayjs(this.mp_next_date).format();
    void this.navigation.closePage<'EngMpReleasePage'>(this, { value });
  }

  dismiss(): void {
    void this.navigation.closePage<'EngMpReleasePage'>(this);
  }

  private choose(time: Dayjs, day = time.date()): void {
    this.time = time;
    this.day = day;
    this.latest = bound(this.params.past ? new Date() : this.params.latest);
    this.mp_next_date = time.format('YYYY-MM-DDTHH:mm:ss');
    this.wheels = dateWheels(time, this.locale, this.dateOnly);
  }
}

function bound(time: string | Date | null | undefined): string {
  return toLocalIso(time).slice(0, 16);
}

function startingTime(time: string | null | undefined): Dayjs | undefined {
  if (time === null || (time !== undefined && isNoTime(time))) return undefined;
  const read = dayjs(time);
  return read.isValid() ? read : undefined;
}
