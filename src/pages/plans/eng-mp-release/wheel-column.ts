import {
  afterRenderEffect,
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  ElementRef,
  inject,
  input,
  output,
} from '@angular/core';

/** As in the style below. */
const ROW_HEIGHT = 48;

/**
 * One wheel of a date: the row in the middle is the chosen one, also while the wheel still turns, so that a quick OK
 * takes what the user saw. Rows are high enough for gloves, and a tap brings one to the middle.
 */
@Component({
  selector: 'wheel-column',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @for (row of rows(); track $index) {
      <button type="button" tabindex="-1" [class.chosen]="$index === chosen()" (click)="choose.emit($index)">
        {{ row }}
      </button>
    }
  `,
  styleUrl: './wheel-column.css',
  host: {
    role: 'spinbutton',
    tabindex: '0',
    '[attr.aria-valuenow]': 'chosen()',
    '[attr.aria-valuetext]': 'rows()[chosen()]',
    '(scroll)': 'turned()',
  },
})
export class WheelColumn {
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  readonly rows = input.required<string[]>();
  readonly chosen = input.required<number>();
  readonly choose = output<number>();

  constructor() {
    afterRenderEffect(() => this.turnTo(this.chosen()));
    // The wheel is made before its box is on the screen, and can't turn until then.
    const shown = new ResizeObserver(() => this.turnTo(this.chosen()));
    shown.observe(this.element);
    inject(DestroyRef).onDestroy(() => shown.disconnect());
  }

  protected turned(): void {
    if (this.element.clientHeight && this.middle !== this.chosen()) this.choose.emit(this.middle);
  }

  private get middle(): number {
    return Math.max(0, Math.min(this.rows().length - 1, Math.round(this.element.scrollTop / ROW_HEIGHT)));
  }

  private turnTo(index: number): void {
    if (this.middle !== index) this.element.scrollTop = index * ROW_HEIGHT;
  }
}
