import { Component, inject } from '@angular/core';
import { AttachmentList } from '../../../components/attachments/attachment-list';
import { LoadedRecord } from '../../../components/load-state/loaded-record';
import { RecordHead } from '../../../components/record-head';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import type { ValueRow } from '../../../components/value-rows';
import { DialogProvider } from '../../../providers/dialog-provider';
import { API, Data, EamServer } from '../../../providers/server/eam-server';
import { pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';
import { renewalsOf } from '../renewal';
import { ExpiryBadge, RenewalList } from '../renewal-list';
import { attachmentsOf, RiskAttachment } from '../training';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    RiskTestsPage: Opening<{ id: number }>;
  }
}

interface RiskTest {
  test_id: number;
  test_number: string;
  test_name: string;
  /** As people read it. */
  asset: string;
  test_type: string;
}

/** A regulatory test of an asset: until when it holds, and what was found each time. */
@Component({
  selector: 'page-risk-tests',
  imports: [SCREEN_PARTS, AttachmentList, ExpiryBadge, RecordHead, RenewalList],
  template: `
    <page-header [heading]="title" />
    <ion-content>
      @if (record.value; as test) {
        <record-head [name]="test.item.test_name">
          <expiry-badge badge [renewals]="test.renewals" />
        </record-head>
        <ion-list class="block">
          <value-rows [rows]="rows(test.item)" />
        </ion-list>
        @if (test.renewals.length) {
          <ion-list-header>{{ 'CERTIFICATE_P.RENEWALS' | translate }}</ion-list-header>
          <renewal-list [renewals]="test.renewals" />
        }
        @if (test.attachments.length) {
          <ion-list class="block">
            <ion-list-header>{{ 'ATTACHMENTS' | translate }}</ion-list-header>
            <attachment-list [attachments]="test.attachments" />
          </ion-list>
        }
      } @else {
        <load-state [of]="record" />
      }
    </ion-content>
  `,
})
export class RiskTestsPage {
  private readonly server = inject(EamServer);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly id = pageParams<'RiskTestsPage'>().id;

  readonly record = new LoadedRecord(async () => {
    type Reply = Data<{ item: RiskTest; attachments: RiskAttachment[]; renewals: object[] }>;
    const path = `${API}/risks/tests/${this.id}?from_mobile_2`;
    const { data } = await this.server.get<Reply>(path);
    return {
      item: data.item,
      renewals: renewalsOf(data.renewals, 'test_renewal'),
      attachments: attachmentsOf(data.attachments),
    };
  });

  constructor() {
    void this.record.load();
  }

  protected get title(): string {
    return `${this.dialogCtrl.text('TEST_P.TEST')} ${this.record.value?.item.test_id ?? ''}`;
  }

  protected rows(test: RiskTest): ValueRow[] {
    return [
      ['TEST_P.TEST_NUMBER', test.test_number],
      ['ASSET', test.asset],
      ['TYPE', test.test_type],
    ];
  }
}
