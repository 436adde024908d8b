import { NgTemplateOutlet } from '@angular/common';
import { booleanAttribute, Component, contentChild, input, TemplateRef } from '@angular/core';
import { SCREEN_PARTS } from '../screen-parts';
import { SwipeRow } from '../swipe-row/swipe-row';
import type { Members } from './document';
import type { DocumentState } from './document-state';
import type { LinePart } from './spare-part-chooser';

/**
 * The lines of a document: a tap changes one, a swipe offers to delete it. A template `#end` replaces the quantity at
 * a line's end.
 */
@Component({
  selector: 'document-lines',
  imports: [SCREEN_PARTS, SwipeRow, NgTemplateOutlet],
  template: `
    @let document = of();
    @if (document.details.length) {
      <ion-list class="block">
        <ion-list-header>{{ label() | translate }}</ion-list-header>
        @for (line of document.details; track of().lineId(line)) {
          <swipe-row [disabled]="!document.hasOpenLines" [busy]="document.busy" (delete)="document.deleteDetails(line)">
            <ion-item [button]="document.hasOpenLines" [detail]="false" (click)="document.editDetails(line)">
              <ion-label>
                <h2>{{ line.sp_code }} {{ line.sp_name }}</h2>
                <p>{{ line.sp_specification }}</p>
                @if (bins() && line.sp_storage_bin) {
                  <p>{{ 'STORAGE_BIN' | translate }}: {{ line.sp_storage_bin }}</p>
                }
              </ion-label>
              @if (end(); as template) {
                <ng-container [ngTemplateOutlet]="template" [ngTemplateOutletContext]="{ $implicit: line }" />
              } @else {
                <b slot="end">{{ quantityOf(line) | figure }} {{ line.sp_unit }}</b>
              }
            </ion-item>
          </swipe-row>
        }
      </ion-list>
    }
  `,
})
export class DocumentLines<Header extends object, Line extends LinePart> {
  readonly of = input.required<DocumentState<Header, Line>>();
  readonly label = input('SPARE_PART_LIST');
  /** Shows where the parts lie. */
  readonly bins = input(false, { transform: booleanAttribute });
  protected readonly end = contentChild<TemplateRef<{ $implicit: Line }>>('end');

  protected quantityOf(line: Line): unknown {
    return (line as Members)[`${this.of().settings.kind}_qty`];
  }
}
