import { inject } from '@angular/core';
import { AuthProvider } from '../providers/session/auth-provider';
import { FigurePipe } from './figure.pipe';

const DAY = /^\d{4}-\d\d-\d\d$/;
const TIME = /^\d{4}-\d\d-\d\d[ T]\d\d:\d\d/;
/** A whole number may be a code or a year, which has no thousands. */
const DECIMAL = /^-?\d+\.\d+$/;

/** Writes a value of which only the site knows what it is: a time or a decimal as the user does, all else as it is. */
export function serverValues(): (value: string | number | null | undefined) => string {
  const auth = inject(AuthProvider);
  const figure = new FigurePipe();
  return (value) => {
    const text = String(value ?? '');
    if (DAY.test(text)) return auth.convertDate(text);
    if (TIME.test(text)) return auth.convertTime(text);
    return DECIMAL.test(text) ? figure.transform(text) : text;
  };
}
