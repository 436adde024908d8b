import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  forwardRef,
  inject,
  input,
  SecurityContext,
  viewChild,
} from '@angular/core';
import { ControlValueAccessor, NG_VALUE_ACCESSOR } from '@angular/forms';
import { DomSanitizer } from '@angular/platform-browser';
import { shownHtml } from '../../providers/records/typed-text';

/**
 * Edits HTML text without a toolbar. Foreign markup is made harmless before it is shown; text that nobody touches
 * keeps its markup to the letter, and an emptied area gives "".
 */
@Component({
  selector: 'rich-text',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <span aria-hidden="true">{{ label() }}</span>
    <div
      #area
      class="area html"
      role="textbox"
      aria-multiline="true"
      [attr.aria-label]="label()"
      [attr.contenteditable]="!disabled"
      (input)="read()"
      (paste)="paste($event)"
      (blur)="touched()"
    ></div>
  `,
  styles: `
    span {
      display: block;
      padding: 10px 16px 0;
      color: var(--ion-color-medium);
      font-size: 0.875rem;
    }

    .area {
      min-height: 96px;
      padding: 4px 16px 12px;
      outline: none;
    }

    .area:focus {
      box-shadow: inset 0 -2px var(--ion-color-primary);
    }
  `,
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: forwardRef(() => RichText), multi: true }],
})
export class RichText implements ControlValueAccessor {
  private readonly sanitizer = inject(DomSanitizer);
  private readonly area = viewChild.required<ElementRef<HTMLElement>>('area');

  readonly label = input('');

  protected disabled = false;
  protected touched: () => void = () => undefined;
  private changed: (html: string) => void = () => undefined;

  writeValue(html: string | null): void {
    this.area().nativeElement.innerHTML = this.sanitizer.sanitize(SecurityContext.HTML, shownHtml(html ?? '')) ?? '';
  }

  registerOnChange(changed: (html: string) => void): void {
    this.changed = changed;
  }

  registerOnTouched(touched: () => void): void {
    this.touched = touched;
  }

  setDisabledState(disabled: boolean): void {
    this.disabled = disabled;
    this.area().nativeElement.contentEditable = String(!disabled);
  }

  protected read(): void {
    const { innerHTML, textContent } = this.area().nativeElement;
    const isEmpty = !textContent?.trim() && !/<(img|hr|table)\b/i.test(innerHTML);
    this.changed(isEmpty ? '' : innerHTML);
  }

  /** Only the text: markup of other programs brings their fonts and colours. */
  protected paste(event: ClipboardEvent): void {
    event.preventDefault();
    document.execCommand('insertText', false, event.clipboardData?.getData('text/plain') ?? '');
  }
}
