import { Component, inject } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Navigation } from '../../../providers/navigation/navigation';
import type { Opening } from '../../../providers/navigation/pages';
import { riskList } from '../risk-list';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    RiskCertificateListPage: Opening;
  }
}

interface CertificateRow {
  id: number;
  code: string;
  name: string;
  employee: string;
}

/** The certificates that people hold. */
@Component({
  selector: 'page-risk-certificate-list',
  imports: [SCREEN_PARTS],
  template: `
    <page-header heading="MENU.CERTIFICATES" [bell]="false" />
    <paged-list>
      <ion-item *listRow="let row of certificates" button [detail]="false" (click)="getItem(row)">
        <ion-label>
          <h2>{{ row.code }} {{ row.name }}</h2>
          <p>{{ row.employee }}</p>
        </ion-label>
      </ion-item>
    </paged-list>
  `,
})
export class RiskCertificateListPage {
  private readonly navigation = inject(Navigation);
  readonly certificates = riskList<CertificateRow>('certificates');

  ionViewWillEnter(): void {
    if (!this.certificates.rows.length) void this.certificates.initializeList();
  }

  getItem(row: CertificateRow): void {
    void this.navigation.push('RiskCertificatePage', row);
  }
}
