import { Component, ElementRef, inject, input, OnInit, viewChild } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { DeviceStorage } from '../../providers/device-storage';
import { LanguageProvider } from '../../providers/language-provider';
import { HELP_TEXTS } from './help-texts';

/** The screen that shows the help comes in first, and its buttons with it. */
const SETTLED = 500;

/** The room between the text and the element that it is about. */
const ARROW = 72;
const MARGIN = 16;

/**
 * Explains a new function over the screen that has it, once per device: `<help [number]="3" />` is all that a screen
 * needs. It shows only where the app started in simplified Chinese.
 */
@Component({
  selector: 'help',
  imports: [IonButton],
  templateUrl: './help.component.html',
  styleUrl: './help.component.css',
})
export class HelpComponent implements OnInit {
  private readonly storage = inject(DeviceStorage);
  private readonly language = inject(LanguageProvider);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly dialog = viewChild.required<ElementRef<HTMLDialogElement>>('dialog');

  readonly number = input.required<number>();

  text = '';
  /** The element that the text is about, and the text's place beside it. */
  highlight?: { top: number; left: number; width: number; height: number };
  panel?: { top?: number; bottom?: number; maxHeight: number };
  arrow = '';

  async ngOnInit(): Promise<void> {
    const help = HELP_TEXTS[this.number()];
    const key = `saw_help_${this.number()}`;
    if (!help || this.language.default !== 'cn' || (await this.storage.get(key)) !== null) return;
    await new Promise((resolve) => setTimeout(resolve, SETTLED));
    const page = this.host.closest<HTMLElement>('.ion-page');
    // The user may have gone on: the help waits for the next visit.
    if (!page?.offsetWidth) return;
    void this.storage.set(key, 'seen');
    this.text = help.html;
    if (help.element) this.drawDown(page.querySelector(`#${help.element}`));
    this.dialog().nativeElement.showModal();
  }

  close_help(): void {
    this.dialog().nativeElement.close();
  }

  /** Lights an element up and has an arrow lead to it from the text, which goes where there is more room. */
  private drawDown(element: Element | null): void {
    const box = element?.getBoundingClientRect();
    if (!box?.width) return;
    const { top, bottom, left, width, height } = box;
    this.highlight = { top, left, width, height };

    const isAbove = top < innerHeight - bottom;
    const [from, to] = isAbove ? [bottom + ARROW, bottom + 8] : [top - ARROW, top - 8];
    this.panel = isAbove
      ? { top: from, maxHeight: innerHeight - from - MARGIN }
      : { bottom: innerHeight - from, maxHeight: from - MARGIN };
    const [start, end, middle] = [innerWidth / 2, left + width / 2, (from + to) / 2];
    this.arrow = `M${start},${from} C${start},${middle} ${end},${middle} ${end},${to}`;
  }
}
