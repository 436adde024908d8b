import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonDatetime } from '@ionic/angular/ion-datetime';
import { TranslatePipe } from '@ngx-translate/core';
import dayjs from 'dayjs';
import { LanguageProvider } from '../../../providers/language-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import { isNoTime } from '../../../providers/server-time';

interface Params {
  /** The value to start from: any date or time; without the member it is now, "" is none. */
  mp_next_date: string | null;
  /** The label of the field that asks, as it stands; a field can also be cleared. */
  title: string | null;
  /** Leaves the clock away. */
  dateOnly: boolean;
}

const YEARS_AHEAD = 10;

/** Asks for a date and time: for the release of a maintenance plan, and for every date field of the app. */
@Component({
  selector: 'page-eng-mp-release',
  imports: [IonButton, IonDatetime, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.Eager,
  templateUrl: './eng-mp-release.page.html',
  styleUrl: './eng-mp-release.page.css',
})
export class EngMpReleasePage {
  private readonly navigation = inject(Navigation);
  private readonly params = pageParams<Params>();

  readonly locale = inject(LanguageProvider).tag;
  readonly title = this.params.title ?? '';
  readonly dateOnly = this.params.dateOnly ?? false;
  readonly latest = `${dayjs().year() + YEARS_AHEAD}-12-31T23:59:59`;

  /** The wall clock, without an offset: that of the chosen day is added at the end. */
  mp_next_date = startingTime(this.params.mp_next_date);

  clear(): void {
    this.mp_next_date = '';
  }

  now(): void {
    this.mp_next_date = startingTime(undefined);
  }

  saveTime(): void {
    const value = this.mp_next_date && dayjs(this.mp_next_date).format();
    void this.navigation.closePage(this, { value });
  }

  dismiss(): void {
    void this.navigation.closePage(this);
  }
}

function startingTime(time: string | null | undefined): string {
  if (time === null || (time !== undefined && isNoTime(time))) return '';
  const read = dayjs(time);
  return read.isValid() ? read.format('YYYY-MM-DDTHH:mm:ss') : '';
}
