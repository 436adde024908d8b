import { Component, inject } from '@angular/core';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { IonText } from '@ionic/angular/ion-text';
import { checkTaken } from '../../../components/document/document';
import type { StoredLine } from '../../../components/document/line-state';
import { newLine } from '../../../components/document/lost-lines';
import { PagedList } from '../../../components/paged-list/paged-list';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Action } from '../../../providers/action';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Data, EamServer, Items } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import { isOffline } from '../../../providers/server/request-failure';
import { RunningSaves } from '../../../providers/running-saves';
import { LOOKUP } from '../../../providers/server/sent-once';
import { WORK_ORDERS } from '../../../providers/records/work-order-paths';
import { ISSUES, StockIssueDetail } from '../issue';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    StockIssuesSpWoPage: Opening<{ issue_id: number | string; wo_id: number; details: StockIssueDetail[] }>;
  }
}

type SentPart = Pick<StockIssueDetail, 'sp_code' | 'issue_qty'>;

/** A planned spare part of the work order. */
interface WoSparePartToIssue {
  sp_code: string;
  sp_name: string;
  sp_specification: string;
  sp_storage_bin: string;
  sp_current_quantity: number | string | null;
  sp_unit: string;
  wo_sp_planned_quantity: number | string;
  issued_quantity: number | string;
  to_be_issued: number | string | null;
  /** The user can't change whether it is taken over. */
  disabled?: boolean | number;
  checked: boolean;
  insertion: ReturnType<typeof newLine<SentPart>>;
}

/** Takes the planned spare parts of a work order into its issue, in one pass. */
@Component({
  selector: 'page-stock-issues-sp-wo',
  imports: [SCREEN_PARTS, IonCheckbox, IonText],
  templateUrl: './stock-issues-sp-wo.page.html',
})
export class StockIssuesSpWoPage {
  private readonly server = inject(EamServer);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly saves = inject(RunningSaves);
  private readonly params = pageParams<'StockIssuesSpWoPage'>();
  private details = this.params.details;
  private readonly issue = `${ISSUES}/${this.params.issue_id}`;
  private readonly savedAs = `issue ${this.params.issue_id}`;

  readonly parts = new PagedList<WoSparePartToIssue>({
    load: () => this.load(),
    onePage: true,
    offlineWhen: 'networkOnly',
  });
  readonly inserting = new Action();

  constructor() {
    void this.parts.initializeList();
  }

  get checked(): WoSparePartToIssue[] {
    return this.parts.rows.filter(({ checked }) => checked);
  }

  spInDetails({ sp_code }: WoSparePartToIssue): boolean {
    return this.details.some((line) => line.sp_code === sp_code);
  }

  async validIssue(): Promise<void> {
    const isDoubled = this.parts.rows.some((part) => this.spInDetails(part));
    if (isDoubled && !(await this.dialogCtrl.stdConfirm('CONFIRM', 'ARE_YOU_SURE', 'OK', 'CANCEL'))) return;
    await this.inserting.run(async () => {
      await this.saves.run(this.savedAs, this.recordIssue());
      // What was marked meanwhile has yet to be inserted.
      if (!this.checked.length) await this.navigation.closePage(this);
    });
  }

  /** What can be issued is marked to begin with. */
  private async load(): Promise<WoSparePartToIssue[]> {
    // This screen may have been closed while it was still inserting: its opener doesn't know those lines yet.
    if (await this.saves.ended(this.savedAs)) {
      this.details = await this.lines();
    }
    const path = `${WORK_ORDERS}/${this.params.wo_id}/spare_parts/`;
    const { data } = await this.server.get<Items<WoSparePartToIssue>>(path, { timeout: 10_000 });
    return data.items.map((part) => ({
      ...part,
      checked: Number(part.sp_current_quantity) > 0 && Number(part.to_be_issued) > 0,
      insertion: newLine<SentPart>('issue_details_id', () => this.lines(), 'issue_qty', contentOf),
    }));
  }

  /** One after the other: a part that is stored loses its mark, so that another attempt sends only the rest. */
  private async recordIssue(): Promise<void> {
    let failed: unknown;
    for (const part of this.checked) {
      if (!part.checked) continue;
      try {
        await this.insert(part);
        part.checked = false;
      } catch (failure) {
        failed ??= failure;
        if (isOffline(failure)) break;
      }
    }
    if (failed) throw failed;
  }

  private async insert({ sp_code, to_be_issued, insertion }: WoSparePartToIssue): Promise<void> {
    const body = { sp_code, issue_qty: to_be_issued as SentPart['issue_qty'] };
    await insertion.send(body, async () => {
      const { data } = await this.server.post<Data<StoredLine>>(`${this.issue}/details/`, body, { timeout: 20_000 });
      checkTaken(data);
      return [];
    });
  }

  private async lines(): Promise<StockIssueDetail[]> {
    return (await this.server.get<Data<{ details: StockIssueDetail[] }>>(this.issue, LOOKUP)).data.details;
  }
}

function contentOf({ sp_code, issue_qty }: SentPart): SentPart {
  return { sp_code, issue_qty };
}
