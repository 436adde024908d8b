import { Component, inject } from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { HelpComponent } from '../../../components/help/help.component';
import { PagedList } from '../../../components/paged-list/paged-list';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { SegmentBar } from '../../../components/segment-bar/segment-bar';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { DataServiceProvider } from '../../../providers/server/data-service-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Data } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import { QrScannerProvider } from '../../../providers/qr-scanner-provider';
import { sameValue } from '../../../providers/same-value';
import { TaskProvider } from '../../../providers/offline/task-provider';
import { SIGNING_SITE } from '../confirmation/confirmation';
import { WorkOrderFilterButton } from '../lists/wo-filter-button';
import { QueuedWorkOrders } from './queued-work-orders';
import { typeFamilies } from '../codes/type-families';
import { TypeFamilyBar } from '../lists/type-family-bar';
import { filterQuery, isFiltering, noFilter } from '../lists/work-order-filter';
import { WorkOrderItem } from '../lists/work-order-item';
import { withHandBack, WorkOrderHandBack, WorkOrderListItem } from '../lists/work-order-list-item';
import { BatchConfirmation } from './batch-confirmation';
import { OfflineCopies } from './offline-copies';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    WoListPage: Opening<{ page: keyof typeof TITLES; notAllocated?: number }>;
  }
}

const TITLES = {
  i_created: 'WORK_ORDERS_I_CREATED',
  execute: 'WORK_ORDERS_TO_EXECUTE',
  all: 'ALL_WORK_ORDERS',
  responsible: 'WORK_ORDERS_RESPONSIBLE',
  confirm: 'WORK_ORDERS_TO_CONFIRM',
};

/** How many work orders each time segment holds. */
type Indicators = Partial<Record<string, number | null>>;

type Reply = Data<{ items: WorkOrderListItem[]; indicators?: Indicators | 0 }>;

/** The work orders of one kind: those to execute, to confirm, one's own, or all. */
@Component({
  selector: 'page-wo-list',
  imports: [
    SCREEN_PARTS,
    HelpComponent,
    IonButtons,
    QueuedWorkOrders,
    SegmentBar,
    TypeFamilyBar,
    WorkOrderFilterButton,
    WorkOrderItem,
  ],
  templateUrl: './wo-list.page.html',
  styleUrl: './wo-list.page.css',
})
export class WoListPage {
  private readonly params = pageParams<'WoListPage'>();
  private readonly auth = inject(AuthProvider);
  private readonly navigation = inject(Navigation);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly qrscanner = inject(QrScannerProvider);
  private readonly dataService = inject(DataServiceProvider);
  private readonly taskCtrl = inject(TaskProvider);
  private readonly priorities = typeFamilies(inject(BasicDataProvider).basic_data, 'priorities').flat();

  readonly page_type = this.params.page ?? 'all';
  readonly title = TITLES[this.page_type];
  readonly segments = [
    { value: 'backlog', label: 'BACKLOG' },
    { value: 'delayed', label: 'DELAYED', late: true },
    { value: 'today', label: 'TODAY' },
    { value: 'later', label: 'LATER' },
    { value: 'all', label: 'ALL' },
  ];
  readonly responsibilities = [
    { value: '1', label: 'WORK_ORDERS_RESPONSIBLE' },
    { value: '', label: 'ALL' },
  ];
  /** All lists open as the last one was left. */
  readonly preferences = this.auth.getPreferences();
  segment_model = this.preferences.wo_list_type;
  type_type = this.preferences.type_type;
  /** Only on the list to confirm: "1" for those that the user is responsible for. */
  only_resp = '';
  notAllocated = this.params.notAllocated === 1 ? 1 : 0;
  indicators: Indicators = {};

  /** A tap on a row downloads it. */
  is_downloading = false;
  readonly copies = new OfflineCopies();
  readonly batch = new BatchConfirmation();
  readonly mayConfirmBatch = this.page_type === 'confirm' && this.preferences.user.site_id !== SIGNING_SITE;

  readonly wos = new PagedList<WorkOrderListItem>({
    load: (page, text) => this.load(page, text),
    beforeRefresh: () => {
      this.keepsCounters = true;
      return this.dataService.clearGroup('searchWorkOrders');
    },
  });
  private keepsCounters = false;
  private lastQuery?: object;

  ionViewWillEnter(): void {
    const back = this.navigation.takeHandBack<WorkOrderHandBack>(this, 'wo');
    if (back) void this.dataService.clearGroup('searchWorkOrders');
    this.wos.takeBack(back, withHandBack);
  }

  get isNarrowed(): boolean {
    const chosen = this.page_type === 'confirm' ? this.only_resp : this.segment_model !== 'all';
    return isFiltering(this.preferences.filters) || !!this.type_type || !!this.notAllocated || !!chosen;
  }

  showAll(): void {
    this.preferences.filters = noFilter('wos');
    this.segment_model = 'all';
    this.type_type = this.only_resp = '';
    this.notAllocated = 0;
  }

  openWorkOrder(wo: WorkOrderListItem): void {
    if (this.is_downloading) void this.copies.download(wo.id);
    else if (this.batch.is_selecting) this.batch.toggle(wo.id);
    else void this.navigation.push('WoExecutePage', wo);
  }

  async display_offline_wo(): Promise<void> {
    this.wos.showStored(await this.copies.rows());
    this.segment_model = 'all';
  }

  switchDownload(): void {
    this.is_downloading = !this.is_downloading;
  }

  switchNotAllocated(): void {
    this.notAllocated = this.notAllocated ? 0 : 1;
    void this.wos.initializeList();
  }

  /** Finds the work orders of the asset whose label the user scans. */
  async scanQRcode(): Promise<void> {
    const text = await this.qrscanner.scanText(this.dialogCtrl.text('SCAN_QR_CODE_ASSET'));
    if (text) await this.wos.search(this.qrscanner.getAssetCode(text).trim());
  }

  openConfirm(): void {
    const rows = this.wos.rows.filter(({ id }) => this.batch.wo_to_confirm.has(id));
    void this.batch.openConfirm(rows, (id, status) => {
      this.change(id, { status });
      void this.dataService.clearGroup('searchWorkOrders');
    });
  }

  private change(id: number, changes: Partial<WorkOrderListItem>): void {
    this.wos.rows = this.wos.rows.map((row) => (row.id === id ? { ...row, ...changes } : row));
  }

  private async load(page: number, q: string): Promise<WorkOrderListItem[]> {
    const counts = page === 1 && !this.keepsCounters;
    if (page === 1) {
      this.keepsCounters = false;
      this.batch.wo_to_confirm.clear();
      this.auth.setWoListType(this.segment_model);
      this.preferences.type_type = this.type_type;
    }
    const query = {
      q,
      get_indicators: counts ? 1 : undefined,
      ...filterQuery(this.preferences.filters),
      page_type: this.page_type,
      list_type: this.segment_model,
      not_allocated: this.notAllocated,
      only_resp: this.only_resp,
      type_type: this.type_type,
    };
    this.lastQuery = query;
    const { data } = await this.dataService.browseWorkOrders<Reply>(page, query);
    if (counts && data.indicators && query === this.lastQuery) this.indicators = data.indicators;
    return data.items.map((wo) => this.completed(wo));
  }

  private completed(wo: WorkOrderListItem): WorkOrderListItem {
    const priority = this.priorities.find(({ id }) => sameValue(id, wo.priority_id));
    return {
      ...wo,
      status: this.taskCtrl.statusOf(wo.id, wo.status),
      priority_name: priority?.name,
      priority_color: priority?.color,
    };
  }
}
