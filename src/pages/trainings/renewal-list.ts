import { Component, computed, inject, input } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { SCREEN_PARTS } from '../../components/screen-parts';
import type { ValueRow } from '../../components/value-rows';
import { LanguageProvider } from '../../providers/language-provider';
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
        {{ 'CERTIFICATE_P.EXPIRATION_DATE' | translate }} {{ expiry.date }} ({{ away(expiry.days) }})
      </ion-badge>
    }
  `,
})
export class ExpiryBadge {
  private readonly words = new Intl.RelativeTimeFormat(inject(LanguageProvider).tag, { numeric: 'auto' });

  readonly renewals = input.required<Renewal[]>();
  protected readonly expiry = computed(() => expiryOf(this.renewals()));
  protected readonly SOON = SOON;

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
      ['CERTIFICATE_P.ISSUE_DATE', renewal.issue_date],
      ['CERTIFICATE_P.EXPIRATION_DATE', renewal.expiration_date],
      ['CERTIFICATE_P.REVIEW_DATE', renewal.review_date],
      ['CERTIFICATE_P.ISSUER', renewal.issuer],
      ['REMARKS', renewal.remarks],
    ];
  }
}
