import { inject, Injectable } from '@angular/core';
import { LanguageProvider } from '../../providers/language-provider';
import type { Freefield } from '../../providers/records/basic-data';
import { datePattern, formatTime } from '../../providers/server/server-time';
import { AuthProvider } from '../../providers/session/auth-provider';
import { figureText } from '../figure.pipe';

/** Writes the value of a field that the site has defined as the user reads it. */
@Injectable({ providedIn: 'root' })
export class FreefieldText {
  private readonly auth = inject(AuthProvider);
  private readonly language = inject(LanguageProvider);

  of({ type }: Pick<Freefield, 'type'>, value: unknown): string {
    const text = String(value ?? '');
    const { time_format } = this.auth.preferences;
    if (type === 'number') return figureText(text, this.language.tag);
    if (type === 'datetime') return formatTime(text, time_format);
    return type === 'date' ? formatTime(text, datePattern(time_format)) : text;
  }
}
