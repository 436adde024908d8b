import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { SCREEN_PARTS } from '../../components/screen-parts';
import type { BasicCodeEntry } from '../../providers/records/basic-data';
import { BasicDataProvider } from '../../providers/records/basic-data-provider';
import { sameValue } from '../../providers/same-value';
import { isToConfirm, RequestListItem } from './request';

/** What a list row says of a request. A changed request is another object. */
@Component({
  selector: 'request-item',
  imports: [SCREEN_PARTS],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let item = request();
    @if (item.base64) {
      <img alt="" [src]="item.base64" />
    }
    <h2>{{ item.id }} {{ item.name }}</h2>
    <p>{{ item.asset_code }} {{ item.asset_name }}</p>
    <div>
      @if (item.time | time; as time) {
        <time>{{ time }}</time>
      }
      @if (priority; as priority) {
        <span class="priority" [style.--priority]="priority.color">{{ priority.name }}</span>
      }
      <status-badge of="request" [status]="item.status" />
    </div>
    @if (isToConfirm(item)) {
      <p class="note due">{{ 'WO_FINISHED_TO_BE_CONFIRMED' | translate }}</p>
    }
    @if (item.wo_status === 7) {
      <p class="note">{{ 'WO_CONFIRMED' | translate }}</p>
    }
  `,
  styleUrls: ['../work-orders/lists/work-order-item.css', './request-item.css'],
})
export class RequestItem {
  private readonly priorities = inject(BasicDataProvider).basic_data?.priorities?.corr ?? [];

  readonly request = input.required<RequestListItem>();
  protected readonly isToConfirm = isToConfirm;

  protected get priority(): BasicCodeEntry | undefined {
    return this.priorities.find(({ id }) => sameValue(id, this.request().priority_id));
  }
}
