import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  input,
  output,
  signal,
  viewChildren,
} from '@angular/core';
import { serverValues } from '../../components/server-value';
import type { TableRow } from './report-chart';

/** A cell by its place in `rows`. */
export interface CellTap {
  row: number;
  column: number;
}

/** Rows come and go in blocks: only those near what the user sees are drawn. */
const BLOCK = 25;
const ROW_HEIGHT = 44;

/** Enough rows tell how wide a column has to be. */
const MEASURED = 200;

/**
 * What the server sends as a table. It scrolls in its own frame, as high as `--height` at
 * most, and takes thousands of rows.
 */
@Component({
  selector: 'data-table',
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { tabindex: '0', '(click)': 'tap($event)', '(keydown.enter)': 'tap($event)' },
  template: `
    <table [class.tappable]="tappable()" [style.--columns]="columns().template" [style.min-width.px]="columns().width">
      @if (isHeaded()) {
        <thead>
          <tr>
            @for (name of header(); track $index) {
              <th scope="col">{{ name }}</th>
            }
          </tr>
        </thead>
      }
      @for (block of blocks(); track block) {
        @let isNear = near().has($index);
        <tbody #body [style.height.px]="isNear ? null : heightOf(block)">
          @if (isNear) {
            @for (row of block; track $index) {
              <tr>
                @for (cell of row; track $index) {
                  <td [attr.tabindex]="tappable() ? 0 : null">{{ written(cell) }}</td>
                }
              </tr>
            }
          }
        </tbody>
      }
    </table>
  `,
  styleUrl: './data-table.css',
})
export class DataTable {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  readonly header = input.required<readonly string[]>();
  readonly rows = input.required<readonly TableRow[]>();
  /** Each cell leads somewhere. */
  readonly tappable = input(false, { transform: booleanAttribute });
  readonly tapped = output<CellTap>();

  protected readonly written = serverValues();
  protected readonly isHeaded = computed(() => this.header().some(Boolean));
  private readonly bodies = viewChildren<ElementRef<HTMLElement>>('body');
  /** As they were when they were last drawn. */
  private readonly heights = new WeakMap<object, number>();
  protected readonly near = signal<ReadonlySet<number>>(new Set([0]));

  protected readonly blocks = computed(() => {
    const rows = this.rows();
    return Array.from({ length: Math.ceil(rows.length / BLOCK) }, (_, at) => rows.slice(at * BLOCK, (at + 1) * BLOCK));
  });

  /** All blocks have the same columns, whatever they hold: none moves when others are drawn. */
  protected readonly columns = computed(() => {
    const sample = [this.header(), ...this.rows().slice(0, MEASURED)];
    const count = sample.reduce((most, { length }) => Math.max(most, length), 0);
    const widths = Array.from({ length: count }, (_, at) => {
      const longest = sample.reduce((most, row) => Math.max(most, String(row[at] ?? '').length), 0);
      return Math.min(Math.max(longest * 8 + 24, 75), 220);
    });
    return {
      template: widths.map((width) => `minmax(${width}px, ${width}fr)`).join(' '),
      width: widths.reduce((sum, width) => sum + width, 0),
    };
  });

  constructor() {
    effect((onCleanup) => {
      const bodies = this.bodies().map(({ nativeElement }) => nativeElement);
      const observer = new IntersectionObserver((entries) => this.see(entries, bodies), {
        root: this.host,
        rootMargin: '800px 0px',
      });
      for (const body of bodies) observer.observe(body);
      onCleanup(() => observer.disconnect());
    });
  }

  protected heightOf(block: readonly TableRow[]): number {
    return this.heights.get(block) ?? block.length * ROW_HEIGHT;
  }

  protected tap({ target }: Event): void {
    const cell = (target as HTMLElement).closest('td');
    const row = cell?.closest('tr');
    const block = this.bodies().findIndex(({ nativeElement }) => nativeElement === row?.parentElement);
    if (!cell || !row || block < 0) return;
    this.tapped.emit({ row: block * BLOCK + [...row.parentElement!.children].indexOf(row), column: cell.cellIndex });
  }

  private see(entries: IntersectionObserverEntry[], bodies: HTMLElement[]): void {
    const near = new Set(this.near());
    for (const { target, isIntersecting, boundingClientRect } of entries) {
      const at = bodies.indexOf(target as HTMLElement);
      if (isIntersecting) near.add(at);
      else if (near.delete(at)) this.heights.set(this.blocks()[at], boundingClientRect.height);
    }
    this.near.set(near);
  }
}
