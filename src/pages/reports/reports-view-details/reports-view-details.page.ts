import { Component, inject } from '@angular/core';
import { IonProgressBar } from '@ionic/angular/ion-progress-bar';
import { LoadedRecord } from '../../../components/load-state/loaded-record';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Data, EamServer, MOBILE } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';
import { DataTable } from '../data-table';
import { ReportRange, REPORTS } from '../report';
import type { Cell, TableRow } from '../report-chart';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    /** With the x value of a point or slice, or the cell of a table with its row and column. */
    ReportsViewDetailsPage: Opening<
      ReportRange & { query_id: number; xkey?: Cell; row?: Cell; row2?: Cell; col?: string; cell?: Cell }
    >;
  }
}

/** From here on a work order is closed. */
const ARCHIVED = 8;

/** The records behind a point of a report's chart or a cell of its table. */
@Component({
  selector: 'page-reports-view-details',
  imports: [SCREEN_PARTS, DataTable, IonProgressBar],
  template: `
    <page-header heading="DETAILS" />
    <ion-content [scrollY]="false">
      @if (opening) {
        <ion-progress-bar slot="fixed" type="indeterminate" />
      }
      @if (record.value; as table) {
        @if (table.table_data.length) {
          <data-table
            [header]="table.theader"
            [rows]="table.table_data"
            [tappable]="table.report.query_table === 'wo'"
            (tapped)="clickRow(table.table_data[$event.row][0])"
          />
        } @else {
          <div class="notice">
            <p>{{ 'NO_RESULT' | translate }}</p>
          </div>
        }
      } @else {
        <load-state [of]="record" />
      }
    </ion-content>
  `,
  styles: `
    data-table {
      --height: 100%;
      height: 100%;
    }
  `,
})
export class ReportsViewDetailsPage {
  private readonly server = inject(EamServer);
  private readonly navigation = inject(Navigation);
  private readonly params = pageParams<'ReportsViewDetailsPage'>();

  readonly record = new LoadedRecord(async () => {
    const { query_id, start_date, end_date, location_id, xkey, row, row2, col, cell } = this.params;
    // The server expects all eight, the ones without a value empty.
    const tapped = { xkey: xkey ?? '', row: row ?? '', row2: row2 ?? '', col: col ?? '', cell: cell ?? '' };
    const query = { start_date, end_date, location_id, ...tapped };
    type Reply = Data<{ item: { theader: string[]; table_data: TableRow[]; report: { query_table: string } } }>;
    const { data } = await this.server.get<Reply>(`${REPORTS}/0/details/${query_id}`, { query, timeout: 10_000 });
    return data.item;
  });

  /** A tapped work order is on its way. */
  opening = false;

  constructor() {
    void this.record.load();
  }

  /** The row of a work order begins with its number. */
  async clickRow(first: Cell): Promise<void> {
    if (this.record.value?.report.query_table !== 'wo' || this.opening) return;
    const [id] = String(first).split(' ');
    const path = `${MOBILE}/maintenance/work_orders/${encodeURIComponent(id)}/status/`;
    this.opening = true;
    try {
      const { data } = await this.server.get<Data<{ wo_status: number }>>(path, { timeout: 10_000 });
      const page = Number(data.wo_status) < ARCHIVED ? 'WoExecutePage' : 'WoHistoryPage';
      if (this.navigation.isOnTop(this)) await this.navigation.push(page, { id: Number(id) });
    } catch (failure) {
      console.debug('The work order could not be opened', failure);
    } finally {
      this.opening = false;
    }
  }
}
