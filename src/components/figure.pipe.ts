import { inject, Pipe, PipeTransform } from '@angular/core';
import { LanguageProvider } from '../providers/language-provider';

/** A number of the server, which may come as text, as the user writes it; what is no number stays as it is. */
@Pipe({ name: 'figure' })
export class FigurePipe implements PipeTransform {
  // More decimals are only the noise of a subtraction.
  private readonly format = new Intl.NumberFormat(inject(LanguageProvider).tag || undefined, {
    maximumFractionDigits: 9,
  });

  transform(figure: unknown): string {
    const text = String(figure ?? '').trim();
    return text === '' || Number.isNaN(Number(text)) ? text : this.format.format(Number(text));
  }
}
