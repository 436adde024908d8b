import { inject, Injectable } from '@angular/core';
import { TranslateLoader, TranslateService, TranslationObject } from '@ngx-translate/core';
import { firstValueFrom, from, Observable } from 'rxjs';
import { DeviceLocale } from '../platform/device-locale';
import { DeviceStorage } from './device-storage';

const CODES = ['en', 'fr', 'de', 'th', 'vi', 'hk', 'cn'];

/** The texts by which a server replaces the app's own, by language. */
@Injectable({ providedIn: 'root' })
class TextOverrides {
  readonly byLanguage: Record<string, TranslationObject> = {};
}

/** Fetches a language's table and lays the server's own texts over it. */
@Injectable()
export class TextTableLoader implements TranslateLoader {
  private readonly overrides = inject(TextOverrides);

  getTranslation(code: string): Observable<TranslationObject> {
    return from(this.load(code));
  }

  private async load(code: string): Promise<TranslationObject> {
    const table = (await (await fetch(`./assets/i18n/${code}.json`)).json()) as TranslationObject;
    return merged(table, this.overrides.byLanguage[code] ?? {});
  }
}

/** Chooses the language in which the app speaks. */
@Injectable({ providedIn: 'root' })
export class LanguageProvider {
  private readonly translate = inject(TranslateService);
  private readonly storage = inject(DeviceStorage);
  private readonly locale = inject(DeviceLocale);
  private readonly overrides = inject(TextOverrides);

  /** The language chosen when the app started; a later change leaves it as it was. */
  default = '';
  current = '';

  /** The current language as the browser names it. */
  get tag(): string {
    return { cn: 'zh-Hans', hk: 'zh-Hant' }[this.current] ?? this.current;
  }

  /** Some offers are for Chinese users only. */
  get isChinese(): boolean {
    return this.current === 'cn' || this.current === 'hk';
  }

  /** The stored language, else the device's. */
  async chooseAtStart(): Promise<void> {
    const stored = await this.storage.get<string>('lang');
    const code = stored ? (CODES.includes(stored) ? stored : 'cn') : await this.deviceLanguage();
    this.default = code;
    await this.use(code);
  }

  async use(code: string): Promise<void> {
    this.current = code;
    await firstValueFrom(this.translate.use(code));
    document.documentElement.lang = this.tag;
  }

  /** The user's own choice, kept for the next start. */
  async choose(code: string): Promise<void> {
    void this.storage.set('lang', code);
    await this.use(code);
  }

  /** Takes the JSON text in which a server sends its own texts; text that can't be read changes nothing. */
  override(json: string | undefined): void {
    let tables: unknown;
    try {
      tables = JSON.parse(json || '{}');
    } catch {
      return;
    }
    for (const [code, texts] of Object.entries(isGroup(tables) ? tables : {})) {
      if (!isGroup(texts)) continue;
      this.overrides.byLanguage[code] = merged(this.overrides.byLanguage[code] ?? {}, texts);
      // A table that isn't loaded yet must stay so, or the rest of its texts would never be fetched.
      const loaded = this.translate.getLangs().includes(code);
      if (loaded) this.translate.setTranslation(code, this.overrides.byLanguage[code], true);
    }
  }

  private async deviceLanguage(): Promise<string> {
    try {
      return languageOfDevice(await this.locale.preferredLanguage());
    } catch {
      return languageOfWebView(this.locale.webViewLanguage);
    }
  }
}

function languageOfDevice(tag: string): string {
  if (tag === 'zh-TW') return 'hk';
  const code = tag.slice(0, 2);
  if (code === 'zh') return 'cn';
  return ['en', 'fr', 'de', 'th', 'vi'].includes(code) ? code : 'en';
}

function languageOfWebView(tag: string): string {
  const [language, region] = tag.split('-');
  if (language === 'zh' && region === 'HK') return 'hk';
  return CODES.includes(language) ? language : 'cn';
}

/** A text in a group may come in its group, or under the key with which screens ask for it: "MENU.EXAMS". */
function merged(table: TranslationObject, texts: TranslationObject): TranslationObject {
  const result = { ...table };
  for (const [key, text] of Object.entries(texts)) {
    const [name, ...rest] = key.split('.');
    const own = result[name];
    const given = rest.length ? { [rest.join('.')]: text } : text;
    result[name] = isGroup(given) ? merged(isGroup(own) ? own : {}, given) : given;
  }
  return result;
}

function isGroup(text: unknown): text is TranslationObject {
  return typeof text === 'object' && text !== null && !Array.isArray(text);
}
