import { Component, inject } from '@angular/core';
import { DataChart } from '../../../components/chart/data-chart';
import { DateField } from '../../../components/date-field/date-field';
import { LoadedRecord } from '../../../components/load-state/loaded-record';
import { PickerRow } from '../../../components/picker-row/picker-row';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { EamServer, Items } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import type { Opening, ParamsOf } from '../../../providers/navigation/pages';
import { CellTap, DataTable } from '../data-table';
import { CustomizedReport, ReportRange, REPORTS } from '../report';
import { ReportChart, reportChart, ReportQuery } from '../report-chart';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    ReportsViewPage: Opening<CustomizedReport>;
  }
}

/** A report's charts and tables, for the days and the place that the user chooses. */
@Component({
  selector: 'page-reports-view',
  imports: [SCREEN_PARTS, DataChart, DataTable, DateField, PickerRow],
  templateUrl: './reports-view.page.html',
  styleUrl: './reports-view.page.css',
})
export class ReportsViewPage {
  private readonly server = inject(EamServer);
  private readonly navigation = inject(Navigation);
  readonly report = pageParams<'ReportsViewPage'>();

  private readonly first: ReportRange = {
    start_date: this.report.start_date,
    end_date: this.report.end_date,
    location_id: 0,
  };
  formDetail = this.first;
  location = 'ALL';

  readonly record = new LoadedRecord(async () => {
    const asked = this.formDetail;
    const path = `${REPORTS}/${this.report.report_id}`;
    const { data } = await this.server.get<Items<ReportQuery>>(path, { query: { ...asked }, timeout: 10_000 });
    return { asked, charts: data.items.map((query) => reportChart(query, asked.start_date)) };
  });
  /** The charts whose figures stand below them. */
  readonly opened = new Set<ReportChart>();

  constructor() {
    void this.loadReport();
  }

  /** What the charts on the screen were asked for. */
  private get shown(): ReportRange {
    return this.record.value?.asked ?? this.first;
  }

  get changed(): boolean {
    return this.formDetail !== this.shown;
  }

  async loadReport(): Promise<void> {
    this.record.value = undefined;
    await this.record.load();
  }

  change(range: Partial<ReportRange>): void {
    this.formDetail = { ...this.formDetail, ...range };
  }

  toggleTable(chart: ReportChart): void {
    if (!this.opened.delete(chart)) this.opened.add(chart);
  }

  /** The rows behind a point, bar or slice. */
  openDetails({ query_id, has_details, chart }: ReportChart, place: number): void {
    if (has_details) this.open({ query_id, xkey: chart!.places[place] });
  }

  clickCell({ query_id, has_details, theader, table_data }: ReportChart, tap: CellTap): void {
    const cells = table_data[tap.row];
    if (has_details) {
      this.open({ query_id, row: cells[0], row2: cells[1], col: theader[tap.column], cell: cells[tap.column] });
    }
  }

  private open(tapped: Omit<ParamsOf<'ReportsViewDetailsPage'>, keyof ReportRange>): void {
    void this.navigation.openModal('ReportsViewDetailsPage', { ...this.shown, ...tapped });
  }
}
