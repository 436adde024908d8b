import { Component, inject } from '@angular/core';
import { AttachmentList } from '../../../components/attachments/attachment-list';
import { LoadedRecord } from '../../../components/load-state/loaded-record';
import { RecordHead } from '../../../components/record-head';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { AuthProvider } from '../../../providers/session/auth-provider';
import type { Attachment } from '../../../providers/records/attachment';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { Data, EamServer } from '../../../providers/server/eam-server';
import { pageParams } from '../../../providers/navigation/open-page';
import { CONFIG } from '../../../providers/records/site-config';
import { DECLINED_REQUESTS } from '../request';
import type { ValueRow } from '../../../components/value-rows';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    MrCancelledViewPage: Opening<{ id: number }>;
  }
}

interface DeclinedRequest {
  mr_id: number;
  mr_name: string;
  asset_code: string;
  asset_name: string;
  mr_status: number;
  mr_requester: string;
  mr_failure_time: string;
  mr_type_code: string;
  mr_type_name: string;
  mr_priority_code: string;
  mr_priority_name: string;
  mr_speciality_code: string;
  mr_speciality_name: string;
  fm_code: string;
  fm_name: string;
  mr_canceller: string;
  mr_cancel_time: string;
  mr_cancel_description: string;
}

/** A declined request, and why it was declined. */
@Component({
  selector: 'page-mr-cancelled-view',
  imports: [SCREEN_PARTS, AttachmentList, RecordHead],
  templateUrl: './mr-cancelled-view.page.html',
})
export class MrCancelledViewPage {
  private readonly auth = inject(AuthProvider);
  private readonly server = inject(EamServer);
  private readonly id = pageParams<'MrCancelledViewPage'>().id;
  private readonly show_spe = ['1', '2'].includes(inject(BasicDataProvider).config(CONFIG.request_speciality));

  readonly record = new LoadedRecord(async () => {
    type Reply = Data<{ mr: DeclinedRequest; attachments: Attachment[] }>;
    return (await this.server.get<Reply>(`${DECLINED_REQUESTS}/${this.id}`)).data;
  });

  constructor() {
    void this.record.load();
  }

  protected decision(mr: DeclinedRequest): ValueRow[] {
    return [
      ['DECLINED_BY', mr.mr_canceller],
      ['DECLINED_TIME', this.auth.convertTime(mr.mr_cancel_time)],
    ];
  }

  protected details(mr: DeclinedRequest): ValueRow[] {
    return [
      ['REQUESTER', mr.mr_requester],
      ['FAILURE_TIME', this.auth.convertTime(mr.mr_failure_time)],
      ['TYPE', mr.mr_type_code, mr.mr_type_name],
      ['PRIORITY', mr.mr_priority_code, mr.mr_priority_name],
      ...(this.show_spe ? [['SPECIALITY', mr.mr_speciality_code, mr.mr_speciality_name] as ValueRow] : []),
      ['FAILURE_MODE', mr.fm_code, mr.fm_name],
    ];
  }
}
