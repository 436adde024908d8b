import { Directive, input } from '@angular/core';
import { Point } from './coordinates';

/** A picture on the map: its size, and where the point lies in it, in px. */
interface MarkerIcon {
  url: string;
  width: number;
  height: number;
  x: number;
  y: number;
}

export interface MapMarker {
  point: Point;
  title: string;
  /** The map's own mark when there is none. */
  icon?: MarkerIcon;
  /** In degrees clockwise. */
  rotation?: number;
}

export interface MapOptions {
  centre: Point;
  zoom: number;
}

/**
 * What the app asks of a map. It moves to the options whenever they are set anew, and tells a marker's title at a tap.
 */
@Directive()
export abstract class MapView {
  readonly options = input.required<MapOptions>();
  readonly markers = input.required<MapMarker[]>();
  /** A way to draw, or nothing. */
  readonly line = input.required<Point[]>();
}
