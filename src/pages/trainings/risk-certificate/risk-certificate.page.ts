import { Component, inject } from '@angular/core';
import { LoadedRecord } from '../../../components/load-state/loaded-record';
import { RecordHead } from '../../../components/record-head';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import type { ValueRow } from '../../../components/value-rows';
import { API, Data, EamServer } from '../../../providers/server/eam-server';
import { pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';
import { renewalsOf } from '../renewal';
import { ExpiryBadge, RenewalList } from '../renewal-list';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    RiskCertificatePage: Opening<{ id: number }>;
  }
}

interface Certificate {
  certificate_number: string;
  certificate_name: string;
  /** The holder as people read it. */
  employee: string;
  type?: string;
}

/** A certificate that somebody holds, and until when. */
@Component({
  selector: 'page-risk-certificate',
  imports: [SCREEN_PARTS, ExpiryBadge, RecordHead, RenewalList],
  template: `
    <page-header heading="CERTIFICATE_P.CERTIFICATE" [bell]="false" />
    <ion-content>
      @if (record.value; as certificate) {
        <record-head [name]="certificate.item.certificate_name">
          <expiry-badge badge [renewals]="certificate.renewals" />
        </record-head>
        <ion-list class="block">
          <value-rows [rows]="rows(certificate.item)" />
        </ion-list>
        @if (certificate.renewals.length) {
          <ion-list-header>{{ 'CERTIFICATE_P.RENEWALS' | translate }}</ion-list-header>
          <renewal-list [renewals]="certificate.renewals" />
        }
      } @else {
        <load-state [of]="record" />
      }
    </ion-content>
  `,
})
export class RiskCertificatePage {
  private readonly server = inject(EamServer);
  private readonly id = pageParams<'RiskCertificatePage'>().id;

  readonly record = new LoadedRecord(async () => {
    type Reply = Data<{ item: Certificate; details: object[] }>;
    const { data } = await this.server.get<Reply>(`${API}/risks/certificates/${this.id}`);
    return { item: data.item, renewals: renewalsOf(data.details, 'certificate_renewal') };
  });

  constructor() {
    void this.record.load();
  }

  protected rows(certificate: Certificate): ValueRow[] {
    return [
      ['CERTIFICATE_P.NUMBER', certificate.certificate_number],
      ['EMPLOYEE', certificate.employee],
      ['TYPE', certificate.type],
    ];
  }
}
