import { booleanAttribute, Component, input } from '@angular/core';
import { SCREEN_PARTS } from '../screen-parts';
import { SegmentBar } from '../segment-bar/segment-bar';
import type { DocumentList, DocumentRow } from './document-list';

/** The whole screen of a list of documents. */
@Component({
  selector: 'document-list',
  imports: [SCREEN_PARTS, SegmentBar],
  template: `
    @let documents = of();
    <page-header [heading]="heading()">
      @if (canCreate()) {
        <ion-button [attr.aria-label]="'ADD' | translate" (click)="documents.create()">
          <ion-icon slot="icon-only" name="add" aria-hidden="true" />
        </ion-button>
      }
    </page-header>
    <paged-list>
      <segment-bar
        tools
        [segments]="documents.segments"
        [(value)]="documents.segment_model"
        (chosen)="documents.list.initializeList()"
      />
      <ion-item *listRow="let row of documents.list" button [detail]="false" (click)="documents.open(row)">
        <ion-label>
          <h2>{{ row.id }} {{ documents.settings.name(row) }}</h2>
          @if (documents.settings.more?.(row); as more) {
            <p>{{ more }}</p>
          }
          <p>{{ row.time | time }}</p>
        </ion-label>
        <status-badge of="document" slot="end" [status]="row.status" />
      </ion-item>
    </paged-list>
  `,
  styles: ':host { display: contents; }',
})
export class DocumentListScreen<Row extends DocumentRow> {
  readonly of = input.required<DocumentList<Row>>();
  readonly heading = input.required<string>();
  readonly canCreate = input(true, { transform: booleanAttribute });
}
