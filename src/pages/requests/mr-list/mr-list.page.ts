import { Component, inject } from '@angular/core';
import { serverList } from '../../../components/paged-list/server-list';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { SegmentBar } from '../../../components/segment-bar/segment-bar';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import { RequestHandBack, RequestListItem, REQUESTS } from '../request';
import { RequestItem } from '../request-item';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    MrListPage: Opening<{ page: keyof typeof TITLES }>;
  }
}

const TITLES = { my_mr: 'MY_REQUESTS', all: 'ALL_REQUESTS', to_val: 'REQUESTS_TO_VALID' };

/** The user's own requests, all, or those that wait for a decision. */
@Component({
  selector: 'page-mr-list',
  imports: [SCREEN_PARTS, RequestItem, SegmentBar],
  templateUrl: './mr-list.page.html',
})
export class MrListPage {
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);

  private readonly page_type = pageParams<'MrListPage'>().page ?? 'my_mr';
  readonly title = TITLES[this.page_type];

  readonly segments = [
    { value: '0', label: `0. ${this.dialogCtrl.text('CREATED')}` },
    { value: '6', label: `6. ${this.dialogCtrl.text('VALIDATED')}` },
    { value: 'finished', label: 'FINISHED' },
    { value: '', label: 'ALL' },
  ];
  segment_model = '';

  readonly requests = serverList<RequestListItem>(REQUESTS, (p, q) => ({
    ...{ p, page_type: this.page_type, q, with_base64: null, mr_status: this.segment_model },
  }));

  ionViewWillEnter(): void {
    const back = this.navigation.takeHandBack<RequestHandBack>(this, 'mr');
    this.requests.takeBack(back, (row, now) => ({ ...row, ...now, id: row.id }));
  }

  openRequest(request: RequestListItem): void {
    void this.navigation.push('MrViewPage', request);
  }
}
