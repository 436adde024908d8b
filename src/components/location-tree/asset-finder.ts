import { Component, input, output } from '@angular/core';
import { RecordLabel } from '../record-label';
import { SCREEN_PARTS } from '../screen-parts';
import { SegmentBar } from '../segment-bar/segment-bar';
import type { AssetSearch } from './asset-search';
import type { LocationAsset, LocationRow, LocationTree } from './location-tree';
import { LocationTreeComponent } from './location-tree.component';

/** The body of the screens that find an asset: the list that is searched, or in its place the location tree. */
@Component({
  selector: 'asset-finder',
  imports: [SCREEN_PARTS, LocationTreeComponent, RecordLabel, SegmentBar],
  template: `
    @let finding = search();
    <segment-bar
      [segments]="finding.segments"
      [value]="finding.segment_model"
      (chosen)="finding.changeSegment($event)"
    />
    @if (finding.segment_model === 'structure') {
      <location-tree [tree]="tree()" (chosen)="chosen.emit($event)" />
    } @else {
      <paged-list>
        <ion-item *listRow="let asset of finding.assets" button [detail]="false" (click)="chosen.emit(asset)">
          <record-label [row]="asset" />
        </ion-item>
      </paged-list>
    }
  `,
  styles: ':host { display: contents; }',
})
export class AssetFinder<Row extends LocationRow> {
  readonly search = input.required<AssetSearch>();
  readonly tree = input.required<LocationTree<Row>>();
  /** A tap on an asset, here or there. */
  readonly chosen = output<LocationAsset>();
}
