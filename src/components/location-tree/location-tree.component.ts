/*
 * Puts a LocationTree that comes in as an input on the screen, and reports a tapped asset through
 * an output. Both share the type parameters, so a screen gets back its own asset type.
 */
import { Component, input, output } from '@angular/core';
import { RecordLabel } from '../record-label';
import { SCREEN_PARTS } from '../screen-parts';
import type { LocationAsset, LocationRow, LocationTree } from './location-tree';

@Component({
  selector: 'location-tree',
  imports: [SCREEN_PARTS, RecordLabel],
  templateUrl: './location-tree.component.html',
  styleUrl: './location-tree.component.css',
})
export class LocationTreeComponent<Row extends LocationRow, Asset extends LocationAsset> {
  readonly tree = input.required<LocationTree<Row, Asset>>();
  /** A tap on an asset. */
  readonly chosen = output<Asset>();
}
