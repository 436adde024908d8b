import {
  booleanAttribute,
  computed,
  Directive,
  effect,
  ElementRef,
  inject,
  input,
  OnDestroy,
  OnInit,
  output,
  signal,
  untracked,
} from '@angular/core';
import { IonInput } from '@ionic/angular/ion-input';
import { TranslateService } from '@ngx-translate/core';
import { DeviceInfo } from '../../platform/device-info';
import { LanguageProvider } from '../../providers/language-provider';
import { OpenPage } from '../../providers/navigation/open-page';
import { readNumber, writeNumber } from './number-text';

/**
 * Makes an input a field for a number; an empty one gives null. The browser's own number field drops what it can't
 * read; this one keeps it, says so, and stops the screen's actions until it is mended. Once left, it shows the number
 * as it was understood.
 */
@Directive({
  selector: 'ion-input[number]',
  host: {
    // The widget shows its error by the first two, and after each key stroke makes them anew of the other two.
    '[class.ion-invalid]': 'isRefused()',
    '[class.ion-touched]': 'isRefused()',
    '[class.ng-invalid]': 'isRefused()',
    '[class.ng-touched]': 'isRefused()',
    '(ionInput)': 'type($event.detail.value ?? "")',
    '(ionChange)': 'finish()',
    '(ionBlur)': 'show()',
  },
})
export class NumberInput implements OnInit, OnDestroy {
  private readonly field = inject(IonInput);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly isIos = inject(DeviceInfo).isIos;
  private readonly language = inject(LanguageProvider).tag;
  private readonly page = inject(OpenPage, { optional: true });
  private readonly translate = inject(TranslateService);

  readonly number = input.required<string | number | null | undefined>();
  /** While the text can't be read it is the text itself, so that the form counts as changed. */
  readonly numberChange = output<string | number | null>();
  /** Gives the number as text, with a point and all its digits, and "" for none. */
  readonly asText = input(false, { transform: booleanAttribute });
  /** Numbers below zero are usual here. */
  readonly signed = input(false, { transform: booleanAttribute });
  /** The user is done with a new number. */
  readonly numberEntered = output<string>();

  /** What was typed and is no number. */
  private readonly unread = signal('');
  private readonly isFinished = signal(false);
  protected readonly isRefused = computed(() => this.isFinished() && this.unread() !== '');
  /** The number for which the text stands. */
  private known?: string | number | null;

  constructor() {
    this.field.inputmode = 'decimal';
    effect(() => {
      const number = this.number();
      untracked(() => this.take(number));
    });
    effect(() => {
      const text = this.unread();
      this.field.errorText = this.isRefused() ? this.translate.instant('NOT_A_NUMBER', { text }) : undefined;
    });
  }

  ngOnInit(): void {
    if (this.signed() && this.isIos) this.addSignKey();
  }

  ngOnDestroy(): void {
    this.page?.unreadable.delete(this.field);
  }

  protected type(text: string): void {
    const read = text.trim() && readNumber(text, this.language);
    this.setUnread(read === undefined ? text : '');
    const number = read ? Number(read) : null;
    this.known = read === undefined ? text : this.asText() ? read : number;
    this.numberChange.emit(this.known);
  }

  protected finish(): void {
    this.isFinished.set(true);
    if (!this.unread()) this.numberEntered.emit(String(this.known ?? ''));
  }

  protected show(): void {
    if (!this.unread()) this.field.value = writeNumber(this.known, this.language);
  }

  /** A value that comes from what was typed leaves the text as it is. */
  private take(number: string | number | null | undefined): void {
    if (number === this.known) return;
    this.known = number;
    this.setUnread('');
    this.show();
  }

  private setUnread(text: string): void {
    this.unread.set(text);
    if (text) this.page?.unreadable.set(this.field, text);
    else this.page?.unreadable.delete(this.field);
  }

  /** The number keys of an iPhone have no minus. */
  private addSignKey(): void {
    const key = document.createElement('button');
    Object.assign(key, { type: 'button', slot: 'end', className: 'sign-key', textContent: '±' });
    key.addEventListener('pointerdown', (event) => event.preventDefault());
    key.addEventListener('click', async () => {
      // The field tells of a new number only when it is left.
      await this.field.setFocus();
      const text = String(this.field.value ?? '');
      this.field.value = text.startsWith('-') ? text.slice(1) : `-${text}`;
      this.type(this.field.value);
    });
    this.element.append(key);
  }
}
