import {
  Component,
  computed,
  DestroyRef,
  effect,
  ElementRef,
  inject,
  input,
  NgZone,
  OnInit,
  output,
  signal,
  viewChild,
  ViewEncapsulation,
} from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import type { EChartsType } from 'echarts/core';
import { AuthProvider } from '../../providers/session/auth-provider';
import { LanguageProvider } from '../../providers/language-provider';
import { serverValues } from '../server-value';
import { Chart, ChartTap, colourOf, isRound, limitsOf } from './chart';
import { chartOptions } from './chart-options';
import { ChartWords } from './chart-words';
import { tapAt } from './chart-tap';

/** More rows than anybody listens to. */
const LAST_ROWS = 100;

/**
 * Draws what a `Chart` says:
 *
 *     <data-chart [chart]="temperature" (tapped)="openDetails($event.index)" />
 *
 * It is redrawn when it gets another object, so a screen makes a new one when its figures change, and no getter that
 * makes one each time. It is as wide as its place and 300 px high, unless the screen sets `--height`, or `--height:
 * auto` with a `--ratio`. A thumb that lies on it or moves along it reads the values; a short tap is also told by
 * `tapped`, wherever in the column it lands.
 *
 * Who can't see it has the same figures in a table, of which a long series keeps the last ones. The table is also what
 * everybody gets when the drawing can't be loaded.
 */
@Component({
  selector: 'data-chart',
  template: `
    <div #plot class="plot" aria-hidden="true" [hidden]="failed()"></div>
    @if (chart().legend) {
      <ul class="legend" aria-hidden="true">
        @for (name of legend(); track $index) {
          <li><i [style.background]="colourOf($index, dark())"></i>{{ name }}</li>
        }
        @for (limit of table().limits; track $index) {
          <li><i [class]="limit.kind"></i>{{ limit.name }} {{ limit.value }}</li>
        }
      </ul>
    }
    <div [class.unseen]="!failed()">
      <table>
        <caption [textContent]="table().caption"></caption>
        <tr>
          <td></td>
          @for (series of chart().series; track $index) {
            <th scope="col">{{ series.name }}</th>
          }
        </tr>
        @for (row of table().rows; track $index) {
          <tr>
            <th scope="row">{{ row.place }}</th>
            @for (value of row.values; track $index) {
              <td>{{ value }}</td>
            }
          </tr>
        }
        @for (limit of table().limits; track $index) {
          <tr>
            <th scope="row">{{ limit.name }}</th>
            <td>{{ limit.value }}</td>
          </tr>
        }
      </table>
    </div>
  `,
  styleUrl: './data-chart.css',
  // The drawing makes its own nodes.
  encapsulation: ViewEncapsulation.None,
})
export class DataChart implements OnInit {
  private readonly zone = inject(NgZone);
  private readonly destroyed = inject(DestroyRef);
  private readonly auth = inject(AuthProvider);
  private readonly language = inject(LanguageProvider);
  private readonly translate = inject(TranslateService);
  private readonly plot = viewChild.required<ElementRef<HTMLElement>>('plot');
  private readonly drawing = signal<EChartsType | undefined>(undefined);
  private readonly width = signal(0);

  readonly chart = input.required<Chart>();
  readonly tapped = output<ChartTap>();

  protected readonly colourOf = colourOf;
  protected readonly dark = signal(false);
  protected readonly failed = signal(false);
  private readonly written = serverValues();
  private readonly words = new ChartWords(
    this.language.tag || 'en',
    (place) => (typeof place === 'number' ? this.auth.convertTime(place) : this.written(place)),
    (key) => this.translate.instant(key) as string,
  );

  protected readonly legend = computed(() => {
    const chart = this.chart();
    return isRound(chart)
      ? chart.places.map((place) => this.words.place(chart, place))
      : chart.series.map(({ name }) => name);
  });

  protected readonly table = computed(() => {
    const chart = this.chart();
    const { name, places, series, unit, rightUnit } = chart;
    const first = Math.max(0, places.length - LAST_ROWS);
    return {
      caption: first ? `${name} (${LAST_ROWS} / ${places.length})` : name,
      rows: places.slice(first).map((place, index) => ({
        place: this.words.place(chart, place),
        values: series.map(({ values, right }) => this.words.value(values[first + index], right ? rightUnit : unit)),
      })),
      limits: limitsOf(chart).map(({ kind, value }) => ({
        kind,
        name: this.words.limit(kind),
        value: this.words.value(value, unit),
      })),
    };
  });

  constructor() {
    effect(() => {
      const [drawing, width, chart] = [this.drawing(), this.width(), this.chart()];
      if (!drawing || !width) return;
      const { color, fontFamily: font } = getComputedStyle(this.plot().nativeElement);
      // Light text means a dark ground.
      const dark = Number(/\d+/.exec(color)) > 127;
      this.dark.set(dark);
      this.zone.runOutsideAngular(() => {
        drawing.resize();
        const height = drawing.getHeight();
        drawing.setOption(chartOptions(chart, { width, height, font, dark, words: this.words }), true);
      });
    });
  }

  ngOnInit(): void {
    const plot = this.plot().nativeElement;
    const resized = new ResizeObserver(() => {
      // A screen below another one has no size for a while.
      if (!plot.clientWidth) return;
      if (!this.width()) void this.start(plot);
      this.width.set(plot.clientWidth);
    });
    resized.observe(plot);
    this.destroyed.onDestroy(() => resized.disconnect());
  }

  private async start(plot: HTMLElement): Promise<void> {
    const loaded = await import('./draw').catch(() => undefined);
    if (this.destroyed.destroyed) return;
    if (!loaded) return this.failed.set(true);
    const drawing = this.zone.runOutsideAngular(() => loaded.init(plot, undefined, { renderer: 'svg' }));
    let hit: ChartTap | undefined;
    drawing.on('click', ({ seriesIndex, dataIndex, data }) => {
      if (seriesIndex === undefined || dataIndex === undefined) return;
      hit = { series: seriesIndex, index: isRound(this.chart()) ? dataIndex : (data as number[])[2] };
    });
    // Told of every tap, and before the event of what it hit.
    drawing.getZr().on('click', ({ offsetX, offsetY }) =>
      queueMicrotask(() => {
        const tap = hit ?? tapAt(drawing, this.chart(), offsetX, offsetY);
        hit = undefined;
        if (tap) this.zone.run(() => this.tapped.emit(tap));
      }),
    );
    const elsewhere = ({ target }: Event) => {
      if (plot.contains(target as Node)) return;
      drawing.dispatchAction({ type: 'hideTip' });
      drawing.dispatchAction({ type: 'updateAxisPointer', currTrigger: 'leave' });
    };
    this.zone.runOutsideAngular(() => document.addEventListener('pointerdown', elsewhere));
    this.destroyed.onDestroy(() => {
      document.removeEventListener('pointerdown', elsewhere);
      drawing.dispose();
    });
    this.drawing.set(drawing);
  }
}
