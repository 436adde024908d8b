import { Component, inject } from '@angular/core';
import { LoadedRecord } from '../../../components/load-state/loaded-record';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Data, EamServer, MOBILE } from '../../../providers/server/eam-server';
import { pageParams } from '../../../providers/navigation/open-page';
import { isNoTime } from '../../../providers/server/server-time';
import { statusOf } from '../../../providers/records/statuses';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    ModalWoTimelinePage: Opening<{ id: number }>;
  }
}

interface Timeline {
  changes: { field: string; value: number | string; time: string; user: string }[];
  creation: { mr_requester: string; mr_request_time: string; wo_creator: string; wo_creation_time: string };
}

interface Entry {
  title?: string;
  status?: number | string;
  time: string;
  user: string;
}

/** The way of a work order, from the request that led to it. */
@Component({
  selector: 'page-modal-wo-timeline',
  imports: [SCREEN_PARTS],
  template: `
    <page-header heading="TIMELINE" />
    <ion-content>
      @if (record.value; as entries) {
        <ol>
          @for (entry of entries; track entry) {
            <li>
              @if (entry.title) {
                <h2>{{ entry.title | translate }}</h2>
              } @else if (entry.status !== undefined) {
                <status-badge of="work_order" [status]="entry.status" />
              }
              <p>{{ entry.time | time }} - {{ entry.user }}</p>
            </li>
          }
        </ol>
      } @else {
        <load-state [of]="record" />
      }
    </ion-content>
  `,
  styleUrl: './modal-wo-timeline.page.css',
})
export class ModalWoTimelinePage {
  private readonly server = inject(EamServer);
  private readonly id = pageParams<'ModalWoTimelinePage'>().id;

  /** Older servers don't keep it, and say so. */
  readonly record = new LoadedRecord(async () => {
    const path = `${MOBILE}/maintenance/work_orders/${this.id}/history/`;
    return entriesOf((await this.server.get<Data<Timeline>>(path)).data);
  });

  constructor() {
    void this.record.load();
  }
}

function entriesOf({ changes, creation }: Timeline): Entry[] {
  const created: Entry[] = [
    { title: 'MR_P.REQUEST_CREATED', time: creation.mr_request_time, user: creation.mr_requester },
    { title: 'MR_P.WORK_ORDER_CREATED', time: creation.wo_creation_time, user: creation.wo_creator },
  ];
  return [
    ...created.filter(({ time }) => !isNoTime(time)),
    ...changes.map(({ field, value, time, user }) => {
      const hasStatus = field === 'wo_status' && statusOf('work_order', value) !== undefined;
      return { ...(hasStatus && { status: value }), time, user };
    }),
  ];
}
