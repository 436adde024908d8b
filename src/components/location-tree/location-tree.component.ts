import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatePipe } from '@ngx-translate/core';
import { ListRow } from '../paged-list/list-row';
import { PagedListComponent } from '../paged-list/paged-list.component';
import { RecordLabel } from '../record-label';
import type { LocationAsset, LocationRow, LocationTree } from './location-tree';

@Component({
  selector: 'location-tree',
  imports: [IonButton, IonIcon, IonItem, IonSpinner, ListRow, PagedListComponent, RecordLabel, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.Eager,
  templateUrl: './location-tree.component.html',
  styleUrl: './location-tree.component.css',
})
export class LocationTreeComponent<Row extends LocationRow, Asset extends LocationAsset> {
  readonly tree = input.required<LocationTree<Row, Asset>>();
  /** A tap on an asset. */
  readonly chosen = output<Asset>();
}
