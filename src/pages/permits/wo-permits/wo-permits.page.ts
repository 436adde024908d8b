import { Component, inject } from '@angular/core';
import { RecordFiles } from '../../../components/attachments/record-files';
import { LinkRow } from '../../../components/link-row';
import { RecordHead } from '../../../components/record-head';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { freefieldRows, ValueRow } from '../../../components/value-rows';
import { AuthProvider } from '../../../providers/session/auth-provider';
import type { Freefield } from '../../../providers/records/basic-data';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { EamServer } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import { RunningSaves } from '../../../providers/running-saves';
import { openWorkOrder } from '../../work-orders/open-work-order';
import { RecordSection } from '../../../components/record-section/record-section';
import { ON_GOING, PERMIT_EDITS, WorkPermit } from '../permit';
import { contentOf, OpenedPermit } from './opened-permit';
import { PermitDecision } from './permit-decision';
import { PermitLevelSection } from './permit-level';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    WoPermitsPage: Opening<{ permit_id: number; wp_name?: string }>;
  }
}

/** A work permit, from the choice of its validators to the last signature. */
@Component({
  selector: 'page-wo-permits',
  imports: [SCREEN_PARTS, LinkRow, PermitDecision, PermitLevelSection, RecordFiles, RecordHead, RecordSection],
  providers: [OpenedPermit],
  templateUrl: './wo-permits.page.html',
})
export class WoPermitsPage {
  protected readonly permit = inject(OpenedPermit);
  private readonly auth = inject(AuthProvider);
  private readonly server = inject(EamServer);
  private readonly saves = inject(RunningSaves);
  private readonly navigation = inject(Navigation);
  private readonly dialogCtrl = inject(DialogProvider);
  readonly freefields = inject(BasicDataProvider).getFreefields('wo_permit');

  /** What the opener's row calls it. */
  protected readonly name = pageParams<'WoPermitsPage'>().wp_name ?? '';

  /** Also brings what the form above has changed. */
  ionViewWillEnter(): void {
    void this.permit.record.load();
  }

  /** A new permit, or one that came back to its creator. */
  get canConfirm(): boolean {
    return this.permit.i_am_creator && [0, 2].includes(Number(this.permit.item?.permit_status));
  }

  protected rows(item: WorkPermit): ValueRow[] {
    return [
      ['ASSET', item.asset],
      ['LOCATION', item.location],
      ['CREATOR', item.permit_creator],
      ['CREATION_TIME', this.auth.convertTime(item.permit_creation_time)],
      ['NEXT_SEQUENCE', item.permit_wp_next_sequence],
      ...freefieldRows(this.freefields, item),
    ];
  }

  protected missingFields(item: WorkPermit): Freefield[] {
    return this.freefields.filter(({ name, required }) => Number(required) === 1 && !item[name]);
  }

  openWorkOrder(item: WorkPermit): void {
    void openWorkOrder(this.navigation, item);
  }

  openSupplier({ supplier_code }: WorkPermit): void {
    if (supplier_code) void this.navigation.push('PurchaseSuppliersPage', { supplier_code });
  }

  editPermit(): void {
    void this.navigation.push('WoPermitsCreatePage', { permit_id: this.permit.permit_id });
  }

  async confirm(): Promise<void> {
    const { permit, dialogCtrl } = this;
    const isDone = await permit.record.change({
      ask: async () => {
        const unsigned = permit.levels.find((level) => permit.isSigned(level) && !level.validators.length);
        if (!unsigned) return dialogCtrl.stdConfirm('CONFIRM', 'ARE_YOU_SURE', 'OK', 'CANCEL');
        const text = dialogCtrl.text('NO_AUTHORIZER_LEVEL', { level: String(unsigned.number) });
        void dialogCtrl.stdAlert('ALERT', text, 'OK');
        return false;
      },
      send: this.saves.unlessFailed(`permit ${permit.permit_id}`, () =>
        this.server.patch(`${PERMIT_EDITS}/${permit.permit_id}`, { field: 'permit_status', value: ON_GOING }),
      ),
      about: (shown) => [contentOf(shown), shown.levels.map(({ validators }) => validators)],
    });
    if (isDone) void dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
  }
}
