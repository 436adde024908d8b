import { inject } from '@angular/core';
import { NetworkState } from '../../platform/network-state';
import { DialogProvider } from '../../providers/dialog-provider';
import type { HandBack } from '../../providers/navigation/open-page';
import { sameValue } from '../../providers/same-value';
import { isOffline, RequestFailure } from '../../providers/server/request-failure';

/** What a lost network does to a load after the first: a toast over the rows, the offline card, or an alert. */
type LostNetwork = 'toast' | 'card' | 'alert';

export interface PagedListOptions<Row> {
  /** Asks for one page, counted from 1. It sets its own time-out, and may complete the rows. */
  load: (page: number, text: string) => Promise<Row[]>;
  /** The rows of a full page: a shorter one is the last. */
  pageSize?: number;
  /** The server gives a search's rows at once: there is no later page to ask for. */
  onePage?: boolean;
  /**
   * When a failed load counts as offline: by the failure itself, by the device's network, or by either. Without rows
   * every request that had no answer does.
   */
  offlineWhen?: 'failure' | 'network' | 'networkOnly';
  /** On a refresh and on a later page; a first load that finds no network always shows the card. */
  lostOnRefresh?: LostNetwork;
  lostOnNextPage?: LostNetwork;
  /** Whether pulling down asks again while the offline card shows. */
  refreshesOffline?: boolean;
  /** Runs before a refresh, for lists whose replies are cached. */
  beforeRefresh?: () => Promise<void>;
}

type Step = 'first' | 'refresh' | 'next';

/** The state of a list that the server gives page by page. Made as a screen's field. */
export class PagedList<Row> {
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly network = inject(NetworkState);

  rows: Row[] = [];
  /** The search text. */
  myInput = '';
  /** The next page to ask for. */
  page = 1;
  haveMore = true;
  noResult = false;
  /** Shows the offline card. */
  offLine = false;
  /** Why there are no rows; empty when nothing failed. */
  failure = '';
  showSpinner = false;
  /** A later page is on its way, or has failed and waits for the user. */
  loadingNext = false;
  nextFailed = false;

  /** Each first load or refresh makes the answers of the earlier ones void. */
  private current = 0;

  constructor(private readonly options: PagedListOptions<Row>) {}

  get hasNextPage(): boolean {
    return this.haveMore && this.page > 0 && !this.options.onePage;
  }

  /** Empties the list; what is still under way comes to nothing. */
  clear(): void {
    this.supersede();
    this.rows = [];
    this.noResult = false;
    this.haveMore = true;
  }

  /** Loads the first page afresh. */
  async initializeList(): Promise<void> {
    this.clear();
    this.showSpinner = true;
    await this.ask('first', 1);
  }

  /** Shows rows that the device itself holds: no page follows them. */
  showStored(rows: Row[]): void {
    this.clear();
    this.rows = rows;
    this.page = 0;
  }

  search(text: string): Promise<void> {
    this.myInput = text;
    return this.initializeList();
  }

  /** Loads the first page again; the rows shown stay until it is there. */
  async refreshList(): Promise<void> {
    if (this.offLine && !this.options.refreshesOffline) return;
    await this.options.beforeRefresh?.().catch(() => undefined);
    this.supersede();
    await this.ask('refresh', 1);
  }

  /** For a screen that shows again: what has changed since comes in, and the rows stay until then. */
  updateList(): Promise<void> {
    return this.rows.length ? this.refreshList() : this.initializeList();
  }

  /**
   * For a screen that shows again, with what the one above has left. `change` gives the row as it is now, or nothing
   * when it has no place here any more; `id` is the member that `back.id` names. Only a record that isn't among the
   * rows, or shows more than was handed back, is asked of the server.
   */
  takeBack<Back extends HandBack>(
    back: Back | undefined,
    change: (row: Row, back: Back) => Row | undefined,
    id = 'id' as keyof Row,
  ): void {
    const row = back && this.rows.find((other) => sameValue(other[id], back.id));
    if (row) this.rows = this.rows.flatMap((other) => (other === row ? (change(row, back) ?? []) : [other]));
    if (!this.rows.length || (back && (!row || back.isEdited))) void this.updateList();
  }

  async infiniteList(): Promise<void> {
    if (!this.hasNextPage || this.offLine || this.showSpinner || this.loadingNext) return;
    this.nextFailed = false;
    this.loadingNext = true;
    await this.ask('next', this.page);
  }

  private supersede(): void {
    this.current++;
    this.failure = '';
    this.offLine = this.showSpinner = this.loadingNext = this.nextFailed = false;
  }

  private async ask(step: Step, page: number): Promise<void> {
    const { current } = this;
    try {
      const rows = await this.options.load(page, this.myInput);
      if (current !== this.current) return;
      if (step !== 'next') this.display_list(rows, rows.length, page);
      // A refresh may have put the list back to its beginning.
      else if (page === this.page) this.display_list([...this.rows, ...rows], rows.length, page);
    } catch (failure) {
      const offline = await this.isOffline(failure);
      if (current === this.current) this.fail(step, failure, offline);
    } finally {
      if (current === this.current) this.showSpinner = this.loadingNext = false;
    }
  }

  private display_list(rows: Row[], received: number, page: number): void {
    this.rows = rows;
    this.page = page + 1;
    this.noResult = !rows.length;
    this.haveMore = received >= (this.options.pageSize ?? 15);
  }

  private fail(step: Step, failure: unknown, offline: boolean): void {
    const { lostOnRefresh = 'toast', lostOnNextPage = 'toast' } = this.options;
    const lost = !offline ? 'alert' : !this.rows.length ? 'card' : step === 'next' ? lostOnNextPage : lostOnRefresh;
    if (lost === 'card') {
      this.rows = [];
      this.offLine = true;
      return;
    }
    this.nextFailed = step === 'next';
    // Drawn anew, the list asks again for a later page that the refresh has overtaken.
    if (step === 'refresh') this.rows = [...this.rows];
    if (lost === 'toast') {
      void this.dialogCtrl.presentToast('NO_NETWORK');
      return;
    }
    // In place of rows the list itself tells the reason.
    const isKnown = failure instanceof RequestFailure;
    if (!this.rows.length) {
      this.haveMore = false;
      this.failure = isKnown ? this.dialogCtrl.errorText(failure) : 'ERROR';
    }
    // An expired login ends the session, and a fault of the app belongs into the console.
    if (this.rows.length || !isKnown || failure.code === 401) this.dialogCtrl.handle_error(failure);
  }

  private async isOffline(failure: unknown): Promise<boolean> {
    const { offlineWhen = 'failure' } = this.options;
    if (offlineWhen === 'failure') return isOffline(failure);
    const noAnswer = failure instanceof RequestFailure && !failure.timedOut && !failure.ended && failure.status === 0;
    return (noAnswer && (offlineWhen === 'network' || !this.rows.length)) || (await this.network.isNone());
  }
}
