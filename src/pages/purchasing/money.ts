import { inject, Injectable } from '@angular/core';
import { BasicDataProvider } from '../../providers/records/basic-data-provider';
import { LanguageProvider } from '../../providers/language-provider';
import { CONFIG } from '../../providers/records/site-config';

type Figure = number | string | null | undefined;

/** Sums in the site's currency, exact to its smallest coin, in the user's way of writing numbers. */
@Injectable({ providedIn: 'root' })
export class Money {
  private readonly language = inject(LanguageProvider);
  private readonly basicCtrl = inject(BasicDataProvider);

  /** As the site writes it: "EUR", "€". */
  get currency(): string {
    return this.basicCtrl.config(CONFIG.currency);
  }

  /** What the lines cost together; each one is rounded by itself, as on an invoice. */
  total(lines: { quantity: Figure; price: Figure }[]): string {
    const places = placesOf(this.currency);
    const coins = lines.reduce((sum, { quantity, price }) => sum + coinsOf(quantity, price, places), 0);
    const format = { minimumFractionDigits: places, maximumFractionDigits: places };
    const text = new Intl.NumberFormat(this.language.tag || undefined, format).format(coins / 10 ** places);
    return `${text}\u00a0${this.currency}`.trim();
  }
}

/** A product such as 1.005 * 100 lies just beside its decimal value: fifteen digits bring it back before rounding. */
function coinsOf(quantity: Figure, price: Figure, places: number): number {
  const exact = Number((Number(quantity) * Number(price) * 10 ** places || 0).toPrecision(15));
  return Math.sign(exact) * Math.round(Math.abs(exact));
}

/** The decimals of a currency; two where the site writes a sign in place of its international code. */
function placesOf(currency: string): number {
  try {
    const format = new Intl.NumberFormat('en', { style: 'currency', currency: currency.trim() });
    return format.resolvedOptions().maximumFractionDigits ?? 2;
  } catch {
    return 2;
  }
}
