import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';

const PATTERN: Partial<Record<Intl.DateTimeFormatPartTypes, string>> = {
  day: 'D',
  month: 'M',
  year: 'Y',
  hour: 'H',
  minute: 'm',
};

/** The language and the date forms that the device is set to. */
@Injectable({ providedIn: 'root' })
export class DeviceLocale {
  /** A language tag such as zh-TW or fr-FR; fails where the device doesn't tell. */
  async preferredLanguage(): Promise<string> {
    if (!Capacitor.isNativePlatform()) return navigator.language;
    const { Device } = await import('@capacitor/device');
    return (await Device.getLanguageTag()).value;
  }

  /** The web view's own language tag. */
  get webViewLanguage(): string {
    return navigator.language;
  }

  /** The device's short date-and-time pattern on the 24-hour clock, for example D/M/YY HH:mm. */
  shortPattern(): string {
    const short = new Intl.DateTimeFormat(undefined, { dateStyle: 'short', timeStyle: 'short', hourCycle: 'h23' });
    return short
      .formatToParts(new Date(2001, 1, 3, 4, 5))
      .map(({ type, value }) => PATTERN[type]?.repeat(value.length) ?? (type === 'literal' ? literal(value) : ''))
      .join('')
      .trim();
  }

  mediumDateTime(time: Date): string {
    return new Intl.DateTimeFormat(undefined, { dateStyle: 'medium', timeStyle: 'medium' }).format(time);
  }
}

/** Letters, as in the Canadian "7 h 30", would be taken for parts of the pattern. */
function literal(text: string): string {
  return text.replace(/[a-z]+/gi, '[$&]');
}
