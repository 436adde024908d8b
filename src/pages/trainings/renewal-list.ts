import { Component, computed, inject, input } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { SCREEN_PARTS } from '../../components/screen-parts';
import { day, ValueRow } from '../../components/value-rows';
import { AuthProvider } from '../../providers/session/auth-provider';
import { LanguageProvider } from '../../providers/language-provider';
import { datePattern, formatTime } from '../../providers/server/server-time';
import { expiryOf, Renewal } from './renewal';

/** In days: time enough to book a renewal. */
const SOON = 60;

/** How long a test or certificate still holds, in words that need no calendar. */
@Component({
  selector: 'expiry-badge',
  imports: [SCREEN_PARTS, IonBadge],
  template: `
    @if (expiry(); as expiry) {
      <ion-badge [color]="expiry.days < 0 ? 'danger' : expiry.days < SOON ? 'warning' : 'success'">
        {{ 'CERTIFICATE_P.EXPIRATION_DATE' | translate }} {{ shown(expiry.date) }} ({{ away(expiry.days) }})
      </ion-badge>
    }
  `,
})
export class ExpiryBadge {
  private readonly pattern = datePattern(inject(AuthProvider).preferences.time_format);
  private readonly words = new Intl.RelativeTimeFormat(inject(LanguageProvider).tag, { numeric: 'auto' });

  readonly renewals = input.required<Renewal[]>();
  protected readonly expiry = computed(() => expiryOf(this.renewals()));
  protected readonly SOON = SOON;

  protected shown(date: string): string {
    return formatTime(date, this.pattern);
  }

  protected away(days: number): string {
    const months = Math.trunc(days / 30.4);
    if (Math.abs(months) < 3) return this.words.format(days, 'day');
    return Math.abs(months) < 24
      ? this.words.format(months, 'month')
      : this.words.format(Math.trunc(days / 365.25), 'year');
  }
}

/** The renewals of a test or certificate, in the server's order. */
@Component({
  selector: 'renewal-list',
  imports: [SCREEN_PARTS],
  template: `
    @for (renewal of renewals(); track $index) {
      <ion-list class="block">
        <value-rows [rows]="rows(renewal)" />
      </ion-list>
    }
  `,
})
export class RenewalList {
  readonly renewals = input.required<Renewal[]>();

  protected rows(renewal: Renewal): ValueRow[] {
    return [
      ['CERTIFICATE_P.ISSUE_DATE', day(renewal.issue_date)],
      ['CERTIFICATE_P.EXPIRATION_DATE', day(renewal.expiration_date)],
      ['CERTIFICATE_P.REVIEW_DATE', day(renewal.review_date)],
      ['CERTIFICATE_P.ISSUER', renewal.issuer],
      ['REMARKS', renewal.remarks],
    ];
  }
}
