/*
 * Places the reported failure, the asset and the device on a map and works out distance, line and
 * arrow to one target. Positions and compass headings arrive through two watches that run until
 * ngOnDestroy. Positions and dots pass through one MapCoordinates, so that they share a coordinate
 * system; if the service can't convert them, the page switches to its plain map. A new position or
 * target recomputes distance and bearing, and a new heading turns the arrow too. The markers are
 * rebuilt less often than readings come in.
 */
import { Component, inject, OnDestroy } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Compass } from '../../../platform/compass';
import { GeoLocation, Position } from '../../../platform/geo-location';
import { DialogProvider } from '../../../providers/dialog-provider';
import { pageParams } from '../../../providers/navigation/open-page';
import { settings } from '../../../settings';
import { MapDot } from '../map-dot';
import { bearing, getDistance, MapCoordinates, Point } from './coordinates';
import { MapMarker, MapOptions } from './map-view';
import { PlainMap } from './plain-map';
import { ServiceMap } from './service-map';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    ModalMapPage: Opening<{ dots: MapDot[] }>;
  }
}

type Target = 'request' | 'asset';

const ICONS = {
  request: { url: 'assets/markers/marker_request.png', width: 23, height: 25, x: 1, y: 20 },
  asset: { url: 'assets/markers/marker_asset.svg', width: 23, height: 25, x: 8, y: 25 },
  employee: { url: 'assets/markers/marker_employee.png', width: 18, height: 27, x: 8, y: 12 },
};

const ZOOM = 15;
/** Redrawing the markers at every reading of the compass would keep a phone busy. */
const READINGS_PER_REDRAW = 7;

/** Shows where a failure was reported and where the asset stands, and leads the user there. */
@Component({
  selector: 'page-modal-map',
  imports: [SCREEN_PARTS, PlainMap, ServiceMap],
  templateUrl: './modal-map.page.html',
  styleUrl: './modal-map.page.css',
})
export class ModalMapPage implements OnDestroy {
  private readonly dialogCtrl = inject(DialogProvider);
  /**
   * Coordinates may come as text. Empty text becomes 0 and other words NaN; the checks for a
   * truthy lat or lng leave both out.
   */
  private readonly dots = (pageParams<'ModalMapPage'>().dots ?? []).map((dot) => ({
    ...dot,
    point: { lat: Number(dot.latitude), lng: Number(dot.longitude) },
  }));
  private readonly coordinates = new MapCoordinates();
  private readonly stopPosition = inject(GeoLocation).watch((position) => void this.located(position));
  private readonly stopCompass = inject(Compass).watch((heading) => this.headed(heading));

  /** The app draws the map itself. */
  plain = !settings.map_key;
  options: MapOptions = { centre: { lat: 0, lng: 0 }, zoom: ZOOM };
  markers: MapMarker[] = [];
  line_points: Point[] = [];

  readonly show_btn_asset = this.dots.some(({ type }) => type === 'asset');
  readonly show_btn_failure = this.dots.some(({ type }) => type === 'request');
  type_to: Target = 'asset';
  distance?: number;
  unit: 'm' | 'km' = 'm';
  /** By how many degrees the arrow to the target is turned. */
  to_turn = 0;

  /**
   * The dots' markers without the device; display_markers copies them before it adds one.
   */
  private markers_ref: (MapMarker & { type: string })[] = [];
  private target?: Point;
  /** Where the device was last. */
  me?: Point;
  private currentHeading?: number;
  private destinationBearing?: number;
  private count = 0;

  constructor() {
    const [first] = this.dots;
    if (first?.point.lat) {
      this.target = first.point;
      this.type_to = first.type;
      this.centre(first.point);
    }
    void this.showDots();
  }

  ngOnDestroy(): void {
    this.stopPosition();
    this.stopCompass();
  }

  goToMe(): void {
    if (this.me) this.centre(this.me);
  }

  goToFailure(): void {
    this.goTo('request');
  }

  goToAsset(): void {
    this.goTo('asset');
  }

  /**
   * With no marker of this type the target stays as it was. It is set before computeDistance,
   * which reads it.
   */
  private goTo(type: Target): void {
    const marker = this.markers_ref.find((one) => one.type === type);
    if (!marker) return;
    this.target = marker.point;
    this.type_to = type;
    this.computeDistance();
    this.centre(marker.point);
  }

  /**
   * A new object each time, because the map moves when options is set anew, even to the same
   * point.
   */
  private centre(point: Point): void {
    this.options = { centre: point, zoom: ZOOM };
  }

  private async showDots(): Promise<void> {
    const dots = this.dots.filter(({ point }) => point.lng);
    if (!dots.length) return;
    const gps = dots.map(({ point }) => point);
    const show = (points: Point[]) => {
      this.markers_ref = dots.map(({ title, type }, i) => ({ title, type, point: points[i], icon: ICONS[type] }));
      this.markers = this.markers_ref;
    };
    // The plain map needs no converted points, so it doesn't wait for the service, which can take
    // up to 10 seconds to fail.
    if (this.plain) show(gps);
    const points = await this.toMap(gps);
    show(points);
    this.centre(points[0]);
    setTimeout(() => this.goTo(this.show_btn_failure ? 'request' : 'asset'), 500);
  }

  private async located({ latitude, longitude }: Position): Promise<void> {
    const converted = this.toMap([{ lat: latitude, lng: longitude }]);
    // The conversion takes its time: the distance follows the device one position behind.
    this.computeDistance();
    try {
      [this.me] = await converted;
    } catch {
      // Once the service has converted a first time, a later failure ends here: me keeps its last
      // position and the reading isn't counted.
      return;
    }
    this.display_markers();
  }

  private headed(heading: number): void {
    this.currentHeading = heading;
    this.turnArrow();
    this.display_markers();
  }

  /** The service's map shows the service's coordinates only. */
  private async toMap(gps: Point[]): Promise<Point[]> {
    const points = await this.coordinates.of(gps);
    // Read after coordinates.of, which sets converted. Once true, plain stays true.
    this.plain ||= !(await this.coordinates.converted);
    return points;
  }

  private computeDistance(): void {
    const { me, target } = this;
    this.line_points = me && target ? [target, me] : [];
    if (!me || !target) return;
    const metres = getDistance(target, me);
    // Up to 5000 m stay in metres; 6840 m are cut to 6 km.
    this.unit = metres > 5000 ? 'km' : 'm';
    this.distance = Math.floor(metres > 5000 ? metres / 1000 : metres);
    this.destinationBearing = bearing(me, target);
    this.turnArrow();
  }

  private turnArrow(): void {
    if (this.destinationBearing === undefined || this.currentHeading === undefined) return;
    // A bearing of 10 and a heading of 350 give -340, so a turn of 20. Equal values give 360, not
    // 0.
    const turn = this.destinationBearing - this.currentHeading;
    this.to_turn = turn > 0 ? turn : turn + 360;
  }

  private display_markers(): void {
    // Positions and headings share this count: readings 1 to 6 return here, the 7th redraws.
    if (++this.count % READINGS_PER_REDRAW) return;
    // Pushing the device into markers_ref itself would add one more of it at each redraw; the new
    // array also lets the map notice the change.
    this.markers = [...this.markers_ref];
    if (this.me) {
      const title = this.dialogCtrl.text('YOU');
      this.markers.push({ point: this.me, title, icon: ICONS.employee, rotation: this.currentHeading });
    }
  }
}
