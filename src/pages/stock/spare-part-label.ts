import { Component, input } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { LabelledRecord, RecordLabel } from '../../components/record-label';
import type { SparePartListItem } from './spare-part';

/** The text of a spare part's or an article's list row: what it is, and where it lies. What it holds stands at the end. */
@Component({
  selector: 'spare-part-label',
  imports: [IonBadge, RecordLabel],
  template: `
    <record-label [row]="row()">
      <span>{{ row().specification }}</span>
    </record-label>
    <div>
      <ng-content />
      @if (row().bin) {
        <ion-badge color="light">{{ row().bin }}</ion-badge>
      }
    </div>
  `,
  styles: `
    :host {
      display: flex;
      flex: 1;
      align-items: center;
      gap: 8px;
      min-width: 0;
    }

    div {
      display: grid;
      flex: none;
      gap: 4px;
      justify-items: end;
    }

    span {
      display: block;
      color: var(--ion-color-medium);
      font-size: 0.875rem;
    }
  `,
})
export class SparePartLabel {
  readonly row = input.required<LabelledRecord & Pick<SparePartListItem, 'specification' | 'bin'>>();
}
