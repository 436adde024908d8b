/*
 * Tests PagedList without a server or a screen. Each load puts its promise's two ends into
 * `asked`, so a test decides when and in which order pages arrive or fail, and then checks the
 * list's public state. The dialogs and the network state are replaced by stubs that every test
 * starts with afresh.
 */
import { TestBed } from '@angular/core/testing';
import { NetworkState } from '../../platform/network-state';
import { DialogProvider } from '../../providers/dialog-provider';
import type { HandBack } from '../../providers/navigation/open-page';
import { RequestFailure } from '../../providers/server/request-failure';
import { PagedList, PagedListOptions } from './paged-list';

/**
 * No answer at all, a time-out, and an answer that carries an error: the list treats the three
 * differently.
 */
const lost = new RequestFailure({ status: 0 });
const late = new RequestFailure({ timedOut: true });
const refused = new RequestFailure({ status: 200, body: { error: { code: 500 } } });

/**
 * Consecutive rows, so that a gap or a repeated page shows: numbers(15, 3) is 15, 16, 17.
 */
const numbers = (from: number, count: number) => Array.from({ length: count }, (_, i) => from + i);

describe('PagedList', () => {
  /** Each load waits until the test answers it, by its place in the order of asking. */
  const asked: { page: number; text: string; answer: (rows: number[]) => void; fail: (failure: Error) => void }[] = [];
  const toast = vi.fn();
  const alert = vi.fn();
  let network = 'wifi';

  // PagedList injects its providers in field initialisers, so it can only be made inside an
  // injection context.
  function listOf(options: Partial<PagedListOptions<number>> = {}): PagedList<number> {
    const load = (page: number, text: string) =>
      new Promise<number[]>((answer, fail) => asked.push({ page, text, answer, fail }));
    return TestBed.runInInjectionContext(() => new PagedList<number>({ load, ...options }));
  }

  beforeEach(() => {
    asked.length = 0;
    network = 'wifi';
    toast.mockReset();
    alert.mockReset();
    // Overrides count only until the injector exists, so they come before the first list is made.
    TestBed.overrideProvider(DialogProvider, {
      useValue: { presentToast: toast, handle_error: alert, errorText: () => 'No' },
    });
    // Reads `network` at the time of the call, so a test may still change it after this.
    TestBed.overrideProvider(NetworkState, { useValue: { isNone: async () => network === 'none' } });
  });

  // A full page has 15 rows by default. With 15 and then 0 the list only learns from the empty
  // second page that it has ended, and `noResult` stays false because 15 rows are there.
  it.each([
    [[15, 3], 18, false, false],
    [[15, 0], 15, false, false],
    [[14], 14, false, false],
    [[15], 15, true, false],
    [[0], 0, false, true],
  ])('with pages of %s rows ends with the first that is not full', async (pages, total, haveMore, noResult) => {
    const list = listOf();
    for (const [i, count] of pages.entries()) {
      const loading = i ? list.infiniteList() : list.initializeList();
      asked[i].answer(numbers(15 * i, count));
      await loading;
    }
    // Where the list has ended, one more call must ask for nothing, or the pages below would not
    // match. Where more is to come the call is left out, since nobody would answer it.
    await (haveMore ? undefined : list.infiniteList());
    expect(asked.map(({ page }) => page)).toEqual(pages.map((_, i) => i + 1));
    expect([list.rows, list.haveMore, list.noResult]).toEqual([numbers(0, total), haveMore, noResult]);
  });

  it('never shows the answer to a search that another has followed', async () => {
    const list = listOf();
    const first = list.search('a');
    const second = list.search('ab');
    asked[1].answer([2]);
    await second;
    asked[0].answer([1]);
    await first;
    expect([list.rows, list.showSpinner]).toEqual([[2], false]);

    // A failure that has been overtaken must neither alert nor stop the spinner, which by now
    // belongs to the fourth search.
    const third = list.search('abc');
    const fourth = list.search('abcd');
    asked[2].fail(refused);
    await third;
    expect([alert.mock.calls, list.showSpinner]).toEqual([[], true]);
    asked[3].answer([4]);
    await fourth;
  });

  // The list has no rows here, so a lost request counts as offline even by `networkOnly`. A
  // time-out does so by `failure`, but by the other two only when the device has no network.
  it.each([
    ['failure', lost, 'wifi', true],
    ['failure', late, 'wifi', true],
    ['failure', refused, 'none', false],
    ['network', lost, 'wifi', true],
    ['network', late, 'wifi', false],
    ['network', late, 'none', true],
    ['networkOnly', lost, 'wifi', true],
    ['networkOnly', late, 'wifi', false],
    ['networkOnly', lost, 'none', true],
  ] as const)('counts as offline by %s: %s on %s', async (offlineWhen, failure, type, offline) => {
    network = type;
    const list = listOf({ offlineWhen });
    const loading = list.initializeList();
    asked[0].fail(failure);
    await loading;
    expect([list.offLine, list.failure]).toEqual([offline, offline ? '' : 'No']);
    expect([toast.mock.calls, alert.mock.calls]).toEqual([[], []]);
    void list.refreshList();
    // A refresh awaits `beforeRefresh` before it loads, so the second request appears only after a
    // turn. Offline, the refresh returns early and the count stays at 1.
    await new Promise((resolve) => setTimeout(resolve));
    expect(asked).toHaveLength(offline ? 1 : 2);
  });

  // The card removes the rows, and `nextFailed` stays false, so that no second retry for the later
  // page stands beside it.
  it('offers one retry where the offline card takes the place of the rows', async () => {
    const list = listOf({ lostOnNextPage: 'card' });
    const first = list.initializeList();
    asked[0].answer(numbers(0, 15));
    await first;
    const next = list.infiniteList();
    asked[1].fail(lost);
    await next;
    expect([list.offLine, list.nextFailed, list.rows]).toEqual([true, false, []]);
  });

  // The columns are the ids shown, the hand-back, the names afterwards and the pages asked for.
  // The id '2' as a string must still find the row with the number 2.
  it.each<[string, number[], HandBack | undefined, string, number[]]>([
    ['changes the row of the record alone', [1, 2, 3], { kind: 'it', id: '2' }, '1 two 3', []],
    ['drops a row that has no place here any more', [1, 4, 3], { kind: 'it', id: 4 }, '1 3', []],
    ['asks the server when that was the last row', [4], { kind: 'it', id: 4 }, '', [1]],
    ['asks the server for a record that it does not know, and keeps its rows', [1, 2], { kind: 'it' }, '1 2', [1]],
    ['asks the server for more than it is told', [1, 2], { kind: 'it', id: 2, isEdited: true }, '1 two', [1]],
    ['leaves its rows alone without a hand-back', [1, 2], undefined, '1 2', []],
    ['asks the server when it has no rows', [], undefined, '', [1]],
  ])('shown again %s', async (_, ids, back, names, pages) => {
    // Never settles, so the rows checked are those that `takeBack` itself left, before any answer.
    const load = vi.fn(() => new Promise<{ id: number; name: string }[]>(() => undefined));
    const list = TestBed.runInInjectionContext(() => new PagedList({ load }));
    list.rows = ids.map((id) => ({ id, name: String(id) }));
    list.takeBack(back, (row) => (row.id === 4 ? undefined : { ...row, name: 'two' }));
    await new Promise((resolve) => setTimeout(resolve));
    expect(list.rows.map(({ name }) => name).join(' ')).toBe(names);
    expect(load.mock.calls.map(([page]: unknown[]) => page)).toEqual(pages);
  });

  describe('on a refresh', () => {
    let list: PagedList<number>;

    // Leaves 30 rows with page 3 as the next. Two requests are used up, so the refresh in the
    // tests below is asked[2].
    beforeEach(async () => {
      list = listOf();
      const first = list.initializeList();
      asked[0].answer(numbers(0, 15));
      await first;
      const second = list.infiniteList();
      asked[1].answer(numbers(15, 15));
      await second;
    });

    it.each([
      [lost, 1, 0],
      [refused, 0, 1],
    ])('that fails keeps rows and paging (%s)', async (failure, toasts, alerts) => {
      const refresh = list.refreshList();
      expect(list.rows).toHaveLength(30);
      // Until the refresh has asked, asked[2] is undefined and the callback throws; `waitFor` then
      // tries again.
      await vi.waitFor(() => asked[2].fail(failure));
      await refresh;
      expect([toast.mock.calls.length, alert.mock.calls.length]).toEqual([toasts, alerts]);
      const next = list.infiniteList();
      expect(asked[3].page).toBe(3);
      asked[3].answer(numbers(30, 2));
      await next;
      expect(list.rows).toEqual(numbers(0, 32));
    });

    // Page 3 is asked for after the refresh has begun, so it isn't void by its turn alone. The
    // refresh sets the next page to 2, and the answer for 3 no longer fits: appended, it would
    // leave out rows 15 to 29.
    it('leaves no page out when the user scrolls on meanwhile', async () => {
      const refresh = list.refreshList();
      await vi.waitFor(() => expect(asked).toHaveLength(3));
      const next = list.infiniteList();
      asked[2].answer(numbers(0, 15));
      await refresh;
      asked[3].answer(numbers(30, 15));
      await next;
      expect([list.rows, list.page]).toEqual([numbers(0, 15), 2]);
    });

    // The page number moves on only with an answer, so a retry asks for page 3 again.
    it('offers a later page again that failed', async () => {
      const next = list.infiniteList();
      asked[2].fail(lost);
      await next;
      expect([list.nextFailed, list.rows.length, list.page]).toEqual([true, 30, 3]);
    });
  });
});
