import { Component, inject } from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { SegmentBar } from '../../../components/segment-bar/segment-bar';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { PermitRow, PERMITS } from '../permit';
import { permitList } from '../permit-list';
import { statusOf } from '../../../providers/records/statuses';
import type { Opening } from '../../../providers/navigation/pages';
import { RIGHTS } from '../../../providers/records/site-config';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    WoPermitsListPage: Opening;
  }
}

/** The work permits, or only those that wait for the user's signature. */
@Component({
  selector: 'page-wo-permits-list',
  imports: [SCREEN_PARTS, IonButtons, SegmentBar],
  templateUrl: './wo-permits-list.page.html',
})
export class WoPermitsListPage {
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  readonly ur_49 = inject(AuthProvider).getUserRight(RIGHTS.work_permits);

  /** "" for all. */
  segment_model = '';
  to_valid = 0;
  readonly segments = [
    ...['0', '2', '5', '6'].map((value) => ({
      value,
      label: `${value}. ${this.dialogCtrl.text(statusOf('permit', value)!.key)}`,
    })),
    { value: '', label: 'ALL' },
  ];

  readonly permits = permitList<PermitRow>(this, PERMITS, (page, q) => ({
    p: page,
    q,
    status: this.segment_model,
    page_type: this.to_valid,
  }));

  /** The screens above may have changed any of them. Without network the list stays as it was. */
  ionViewWillEnter(): void {
    const { permits } = this;
    void permits.updateList();
  }

  switchToValid(): void {
    this.to_valid = this.to_valid ? 0 : 1;
    void this.permits.initializeList();
  }

  openItem(permit: PermitRow): void {
    void this.navigation.push('WoPermitsPage', permit);
  }

  createWp(): void {
    void this.navigation.push('WoPermitsCreatePage');
  }
}
