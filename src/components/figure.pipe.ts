import { inject, Pipe, PipeTransform } from '@angular/core';
import { LanguageProvider } from '../providers/language-provider';

/** A number of the server, which may come as text, as the user writes it; what is no number stays as it is. */
@Pipe({ name: 'figure' })
export class FigurePipe implements PipeTransform {
  private readonly language = inject(LanguageProvider);

  transform(figure: unknown): string {
    return figureText(figure, this.language.tag);
  }
}

export function figureText(figure: unknown, language: string): string {
  const text = String(figure ?? '').trim();
  if (text === '' || Number.isNaN(Number(text))) return text;
  return formatOf(language).format(Number(text));
}

/** Lists write thousands of figures, and making a format takes far longer than using it. */
const formats = new Map<string, Intl.NumberFormat>();

function formatOf(language: string): Intl.NumberFormat {
  // More decimals are only the noise of a subtraction.
  const format = formats.get(language) ?? new Intl.NumberFormat(language || undefined, { maximumFractionDigits: 9 });
  formats.set(language, format);
  return format;
}
