import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { isLate, WorkOrderListItem } from './work-order-list-item';

/**
 * What a list row says of a work order: what, where, when, how urgent, how far. A changed work order is another
 * object. What the list puts into it stands before the name.
 */
@Component({
  selector: 'work-order-item',
  imports: [SCREEN_PARTS],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <h2><ng-content />{{ wo().id }} {{ wo().name }}</h2>
    <p>{{ wo().asset }}</p>
    <div>
      @if (wo().time | time; as time) {
        <time [class.late]="late">
          @if (late) {
            <b role="img" [attr.aria-label]="'DELAYED' | translate">!</b>
          }
          {{ time }}
        </time>
      }
      @if (wo().priority_name; as priority) {
        <span class="priority" [style.--priority]="wo().priority_color">{{ priority }}</span>
      }
      <status-badge of="work_order" [status]="wo().status" />
    </div>
  `,
  styleUrl: './work-order-item.css',
})
export class WorkOrderItem {
  readonly wo = input.required<WorkOrderListItem>();

  protected get late(): boolean {
    return isLate(this.wo());
  }
}
