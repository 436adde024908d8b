import { ChangeDetectionStrategy, Component, effect, ElementRef, inject, output, signal } from '@angular/core';
import { settings } from '../../../settings';
import { Point } from './coordinates';
import { jsonp } from './jsonp';
import { MapMarker, MapView } from './map-view';

/** What this map uses of the service's library. */
interface Library {
  Map: new (element: HTMLElement) => ServiceMapView;
  Point: new (lng: number, lat: number) => object;
  Size: new (width: number, height: number) => object;
  Icon: new (url: string, size: object, options: { anchor: object; imageSize: object }) => object;
  Marker: new (point: object, options: { icon?: object; title: string; rotation?: number }) => Overlay;
  Polyline: new (points: object[], options: { strokeColor: string; strokeWeight: number }) => Overlay;
  InfoWindow: new (content: string, options: { title: string; offset: object }) => object;
  NavigationControl: new () => object;
}

interface Overlay {
  addEventListener(event: 'click', listener: () => void): void;
}

interface ServiceMapView {
  centerAndZoom(centre: object, zoom: number): void;
  enableKeyboard(): void;
  enableAutoResize(): void;
  addControl(control: object): void;
  addOverlay(overlay: Overlay): void;
  removeOverlay(overlay: Overlay): void;
  openInfoWindow(window: object, point: object): void;
}

/** The map service's map. */
@Component({
  selector: 'service-map',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: '',
  styles: ':host { display: block; }',
})
export class ServiceMap extends MapView {
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly map = signal<ServiceMapView | undefined>(undefined);
  private overlays: Overlay[] = [];
  private library!: Library;

  /** The service can't be reached. */
  readonly failed = output();

  constructor() {
    super();
    void this.load().catch(() => this.failed.emit());
    effect(() => {
      const { centre, zoom } = this.options();
      this.map()?.centerAndZoom(this.point(centre), zoom);
    });
    effect(() => this.draw(this.map()));
  }

  private async load(): Promise<void> {
    await jsonp(settings.map_script_url, { v: '3.0', ak: settings.map_key });
    this.library = (window as unknown as { BMap: Library }).BMap;
    const map = new this.library.Map(this.element);
    map.enableKeyboard();
    map.enableAutoResize();
    map.addControl(new this.library.NavigationControl());
    this.map.set(map);
  }

  private draw(map: ServiceMapView | undefined): void {
    const markers = this.markers();
    const line = this.line();
    if (!map) return;
    for (const overlay of this.overlays) map.removeOverlay(overlay);
    this.overlays = markers.map((marker) => this.markerOverlay(map, marker));
    if (line.length) {
      const ends = line.map((end) => this.point(end));
      this.overlays.push(new this.library.Polyline(ends, { strokeColor: 'blue', strokeWeight: 2 }));
    }
    for (const overlay of this.overlays) map.addOverlay(overlay);
  }

  private markerOverlay(map: ServiceMapView, marker: MapMarker): Overlay {
    const { title, rotation } = marker;
    const overlay = new this.library.Marker(this.point(marker.point), { icon: this.icon(marker), title, rotation });
    overlay.addEventListener('click', () => this.showWindow(map, marker));
    return overlay;
  }

  private icon({ icon }: MapMarker): object | undefined {
    if (!icon) return undefined;
    const { Icon, Size } = this.library;
    const size = new Size(icon.width, icon.height);
    return new Icon(icon.url, size, { anchor: new Size(icon.x, icon.y), imageSize: size });
  }

  private showWindow(map: ServiceMapView, { title, point }: MapMarker): void {
    // The service reads the title as markup.
    const text = document.createElement('p');
    text.textContent = title;
    const { InfoWindow, Size } = this.library;
    map.openInfoWindow(new InfoWindow('', { title: text.innerHTML, offset: new Size(0, -20) }), this.point(point));
  }

  private point({ lat, lng }: Point): object {
    return new this.library.Point(lng, lat);
  }
}
