import { ChangeDetectionStrategy, Component, computed, linkedSignal, signal } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Point } from './coordinates';
import { MapMarker, MapView } from './map-view';

const EARTH_RADIUS = 6_378_137;
const CLOSEST = 20;
const FARTHEST = 3;

/** The app's own map, which needs no network: the points at their distances, north up, over a plain grid. */
@Component({
  selector: 'plain-map',
  imports: [SCREEN_PARTS],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './plain-map.html',
  styleUrl: './plain-map.css',
  host: {
    '(pointerdown)': 'touch($event)',
    '(pointermove)': 'drag($event)',
    '(pointerup)': 'dragged = undefined',
    '(pointercancel)': 'dragged = undefined',
    '[style.background-position]': 'grid()',
  },
})
export class PlainMap extends MapView {
  protected readonly view = linkedSignal(this.options);
  protected readonly window = signal<MapMarker | undefined>(undefined);
  protected dragged?: PointerEvent;

  private readonly centre = computed(() => this.project(this.view().centre));
  protected readonly grid = computed(() => `calc(50% - ${this.centre().x}px) calc(50% - ${this.centre().y}px)`);

  /** A round distance, and how long it is on the screen. */
  protected readonly scale = computed(() => {
    const metresPerPixel = this.resolution * Math.cos((this.view().centre.lat * Math.PI) / 180);
    const power = 10 ** Math.floor(Math.log10(100 * metresPerPixel));
    const metres = [5, 2, 1].map((digit) => digit * power).find((length) => length <= 100 * metresPerPixel)!;
    return { metres, width: metres / metresPerPixel };
  });

  /** From the middle of the map, in px. */
  protected place(point: Point): { x: number; y: number } {
    const { x, y } = this.project(point);
    return { x: x - this.centre().x, y: y - this.centre().y };
  }

  protected showWindow(marker: MapMarker): void {
    this.window.set(marker);
  }

  protected zoom(by: number): void {
    this.view.update(({ centre, zoom }) => ({ centre, zoom: Math.max(FARTHEST, Math.min(CLOSEST, zoom + by)) }));
  }

  protected touch(event: PointerEvent): void {
    this.dragged = event;
    this.window.set(undefined);
  }

  protected drag(event: PointerEvent): void {
    if (!this.dragged) return;
    const { x, y } = this.centre();
    const centre = this.unproject(x + this.dragged.x - event.x, y + this.dragged.y - event.y);
    this.view.update(({ zoom }) => ({ centre, zoom }));
    this.dragged = event;
  }

  /** Metres on the equator to a px. */
  private get resolution(): number {
    return 2 ** (18 - this.view().zoom);
  }

  private project({ lat, lng }: Point): { x: number; y: number } {
    const scale = EARTH_RADIUS / this.resolution;
    return {
      x: (scale * lng * Math.PI) / 180,
      y: -scale * Math.log(Math.tan(Math.PI / 4 + (lat * Math.PI) / 360)),
    };
  }

  private unproject(x: number, y: number): Point {
    const scale = EARTH_RADIUS / this.resolution;
    return {
      lat: (360 / Math.PI) * (Math.atan(Math.exp(-y / scale)) - Math.PI / 4),
      lng: (x / scale) * (180 / Math.PI),
    };
  }
}
