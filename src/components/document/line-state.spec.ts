import { TestBed } from '@angular/core/testing';
import { DialogProvider } from '../../providers/dialog-provider';
import { Navigation } from '../../providers/navigation/navigation';
import { OpenPage } from '../../providers/navigation/open-page';
import { EamServer } from '../../providers/server/eam-server';
import { ChangedMeanwhile } from '../../providers/server/request-failure';
import { FakeServer } from '../../testing/fake-server';
import { onPage } from '../../testing/on-page';
import { LineSettings, LineState } from './line-state';
import type { ChosenPart, LinePart } from './spare-part-chooser';

const PATH = '/tarvo/mobile/api/v1/stock/issues';
const gone = () => Promise.reject(new TypeError('Failed to fetch'));

interface Line extends LinePart {
  issue_details_id: number | '';
  issue_qty: number | string;
}

const part = { sp_code: 'A', sp_name: 'Hose', sp_specification: '', sp_storage_bin: 'B-1', sp_unit: 'pc' };
const blank: Line = { ...part, sp_code: '', issue_details_id: '', issue_qty: '' };

describe('LineState', () => {
  let server: FakeServer;
  let saved: Line[];
  let close: ReturnType<typeof vi.spyOn>;
  let toast: ReturnType<typeof vi.spyOn>;

  function open(params: { line?: Line } = {}, own: Partial<LineSettings<Line>> = {}) {
    saved = [];
    server = new FakeServer().on(`GET ${PATH}/7`, { data: { details: params.line ? [params.line] : [] } });
    close = vi.spyOn(TestBed.inject(Navigation), 'closePage').mockResolvedValue();
    vi.spyOn(TestBed.inject(DialogProvider), 'handle_error').mockReturnValue();
    toast = vi.spyOn(TestBed.inject(DialogProvider), 'presentToast').mockResolvedValue();
    const document = `${PATH}/7`;
    const lines = async () =>
      (await TestBed.inject(EamServer).get<{ data: { details: Line[] } }>(document)).data.details;
    const opening = { document: 7, lines, saved: (line: Line) => saved.push(line), ...params };
    return onPage(
      opening,
      () =>
        new LineState<Line>({
          kind: 'issue',
          path: PATH,
          blank: () => ({ ...blank }),
          form: ({ sp_code, issue_qty }) => ({ sp_code, issue_qty }),
          quantity: 'issue_qty',
          ...own,
        }),
    );
  }

  const lost = () => {
    server.on('GET', gone);
    return gone();
  };

  it('goes on to the next part after a scanned one, and closes after a picked one', async () => {
    const line = open();
    server.on(`POST ${PATH}/7/details/`, { data: { rowCount: 1, id: 31 } });
    line.choose({ ...part }, true);
    expect([line.isComplete, line.draft.changed]).toEqual([false, false]);
    line.value.issue_qty = 4;
    expect(await line.save()).toBe(true);
    expect([line.value, line.draft.changed, close.mock.calls.length]).toEqual([blank, false, 0]);
    line.choose({ ...part });
    line.value.issue_qty = 1;
    expect(await line.save()).toBe(false);
    expect([saved.length, close.mock.calls.length]).toEqual([2, 1]);
  });

  it('gives each of the lines into which the server has split a new one', async () => {
    const line = open();
    server.on(`POST ${PATH}/7/details/`, { data: { rowCount: 2, id: [31, 32], issue_qty: [3, 1] } });
    Object.assign(line.value, part, { issue_qty: 4 });
    await line.save();
    expect(saved.map(({ issue_details_id, issue_qty }) => [issue_details_id, issue_qty])).toEqual([
      [31, 3],
      [32, 1],
    ]);
  });

  describe('whoever corrects a line while it is being saved', () => {
    const details: Line[] = [];
    const later = (act: () => void, answer: unknown) => () => {
      act();
      return answer;
    };

    it.each<[kind: string, params: { line?: Line }, isScanned: boolean]>([
      ['new', {}, false],
      ['scanned', {}, true],
      ['stored', { line: { ...part, issue_details_id: 31, issue_qty: 1 } }, false],
    ])('saves the correction, too, into the same line: %s', async (_, params, isScanned) => {
      const line = open(params);
      const correct = () => (line.value.issue_qty = 3);
      details.splice(0, Infinity, { ...part, issue_details_id: 31, issue_qty: 2 });
      server.on('POST', later(correct, { data: { rowCount: 1, id: 31 } })).on('PUT', later(correct, {}));
      if (!params.line) line.choose({ ...part }, isScanned);
      line.value.issue_qty = 2;
      expect(await line.save()).toBe(false);
      expect([saved.at(-1)!.issue_qty, line.value.issue_qty, close.mock.calls.length]).toEqual([2, 3, 0]);
      // Another part belongs to another line.
      expect([line.draft.changed, line.isPartLocked]).toEqual([true, !params.line]);

      server.on(`GET ${PATH}/7`, { data: { item: {}, details } });
      expect(await line.save()).toBe(isScanned);
      expect(server.seen('PUT /details/31').at(-1)!.body).toMatchObject({ issue_qty: 3 });
      expect([saved.at(-1)!.issue_qty, line.isPartLocked]).toEqual([3, false]);
      expect(close.mock.calls.length).toBe(isScanned ? 0 : 1);
    });

    it('is told when the server has split it: there is no single line to correct', async () => {
      const line = open();
      const alert = vi.spyOn(TestBed.inject(DialogProvider), 'stdAlert').mockResolvedValue(true);
      const answer = { data: { rowCount: 2, id: [31, 32], issue_qty: [3, 1] } };
      server.on(
        'POST',
        later(() => (line.value.issue_qty = 5), answer),
      );
      Object.assign(line.value, part, { issue_qty: 4 });
      await line.save();
      expect(saved.map(({ issue_qty }) => issue_qty)).toEqual([3, 1]);
      expect([alert.mock.calls.map(([, text]) => text), close.mock.calls.length]).toEqual([['CHANGED_MEANWHILE'], 1]);
    });
  });

  it('reads no next label for a user who has gone on', async () => {
    const line = open();
    server.on('POST', { data: { rowCount: 1, id: 31 } });
    line.choose({ ...part }, true);
    line.value.issue_qty = 1;
    vi.spyOn(TestBed.inject(Navigation), 'top', 'get').mockReturnValue(new OpenPage('WoListPage', {}, false));
    expect([await line.save(), saved.length]).toEqual([false, 1]);
  });

  it('changes only what was typed, over the line as it is by then', async () => {
    const stored: Line = { ...part, issue_details_id: 5, issue_qty: 2 };
    const line = open({ line: stored });
    line.value.issue_qty = 99;
    const theirs = { ...stored, sp_storage_bin: 'B-2' };
    server.on(`GET ${PATH}/7`, { data: { item: {}, details: [theirs] } }).on('PUT', gone);
    await line.save();
    expect([stored.issue_qty, line.value.issue_qty, saved, close.mock.calls.length]).toEqual([2, 99, [], 0]);
    // It had arrived.
    server.on(`GET ${PATH}/7`, { data: { item: {}, details: [{ ...theirs, issue_qty: '99.00' }] } });
    await line.save();
    expect([saved, close.mock.calls.length]).toMatchObject([[{ issue_qty: 99, sp_storage_bin: 'B-2' }], 1]);
  });

  it.each<[theirs: Partial<Line>, mine: Partial<Line>, own: Partial<LineSettings<Line>>]>([
    [{ sp_code: 'B' }, { issue_qty: 3 }, {}],
    [{ issue_qty: 20 }, { sp_code: 'B' }, {}],
    [{ sp_code: 'B' }, { issue_qty: 3 }, { listed: true }],
    [{ issue_qty: 20 }, { issue_qty: 3 }, { listed: true }],
  ])('never saves one person’s part with another’s quantity: theirs %j, mine %j, %j', async (theirs, mine, own) => {
    const stored: Line = { ...part, issue_details_id: 5, issue_qty: 2 };
    const line = open({ line: stored }, own);
    Object.assign(line.value, mine);
    const now = { ...stored, ...theirs };
    server.on(`GET ${PATH}/7`, { data: { item: {}, details: [now], items: [now] } }).on('PUT', {});
    await line.save();
    expect([server.seen('PUT /details/5'), saved, close.mock.calls.length]).toEqual([[], [], 0]);
    expect(TestBed.inject(DialogProvider).handle_error).toHaveBeenCalledWith(expect.any(ChangedMeanwhile));
    // It shows as it is now; where the part is the way to the line, there is none to show.
    if (!own.listed) expect([line.value, line.draft.changed]).toEqual([now, false]);
  });

  it('stores the part that was scanned into a stored line', async () => {
    const stored: Line = { ...part, issue_details_id: 5, issue_qty: 2 };
    const line = open({ line: stored });
    server.on(`GET ${PATH}/7`, { data: { item: {}, details: [stored] } }).on('PUT', {});
    await line.take({ ...part, sp_code: 'B' }, true);
    await line.save();
    expect(server.seen('PUT /details/5')[0]!.body).toMatchObject({ sp_code: 'B', issue_qty: 2 });
  });

  describe('while a scanned part is looked up', () => {
    const other = { ...part, sp_code: 'B', sp_current_quantity: 8 };
    const stored: Line = { ...part, issue_details_id: 5, issue_qty: 2 };
    let answer: (found: ChosenPart | string) => void;
    const lookUp = () => new Promise<ChosenPart | string>((resolve) => (answer = resolve));

    it.each<[next: string, own: Partial<LineSettings<Line>>]>([
      ['picks another', {}],
      ['scans another', {}],
      ['picks another', { oncePerPart: true, listed: true }],
    ])('who %s gets that one: %j', async (next, own) => {
      const line = open({}, own);
      server.on(`GET ${PATH}/7/details/`, { data: { items: [] } });
      for (const late of [other, 'NOT_FOUND']) {
        const scanning = line.take(lookUp(), true);
        expect(line.isChoosing).toBe(true);
        const first = answer;
        const isScanned = next.startsWith('scans');
        const choosing = line.take(isScanned ? lookUp() : { ...part }, isScanned);
        if (isScanned) answer({ ...other, ...part });
        first(late);
        expect(await Promise.all([scanning, choosing])).toEqual([false, true]);
        expect([line.value.sp_code, line.isChoosing, toast.mock.calls]).toEqual(['A', false, []]);
      }
    });

    it('a save stores the part that the user sees, on this line and on the next', async () => {
      const line = open({ line: stored });
      server.on('PUT', {});
      const scanning = line.take(lookUp(), true);
      line.value.issue_qty = 9;
      const saving = line.save();
      answer(other);
      expect(await scanning).toBe(false);
      await saving;
      expect(server.seen('PUT /details/5')[0]!.body).toMatchObject({ sp_code: 'A', issue_qty: 9 });

      const next = open();
      server.on('POST', { data: { rowCount: 1, id: 31 } });
      next.choose({ ...part }, true);
      next.value.issue_qty = 1;
      const late = next.take(lookUp(), true);
      await next.save();
      answer(other);
      expect([await late, next.value]).toEqual([false, blank]);
    });

    it('a save that can’t be made yet leaves it alone; then the user learns why there is none', async () => {
      const line = open();
      let scanning = line.take(lookUp(), true);
      await line.save();
      answer(other);
      expect([await scanning, line.value.sp_code]).toEqual([true, 'B']);
      scanning = line.take(lookUp(), true);
      answer('NOT_FOUND');
      expect([await scanning, line.value.sp_code, toast.mock.calls]).toEqual([false, 'B', [['NOT_FOUND']]]);
    });
  });

  it('finds a line whose answer was lost, and changes it when something else was typed since', async () => {
    const before: Line = { ...part, issue_details_id: 5, issue_qty: 4 };
    const line = open();
    Object.assign(line.value, part, { issue_qty: 4 });
    server.on(`GET ${PATH}/7`, { data: { details: [before] } }).on('POST', lost);
    await line.save();
    expect(saved).toEqual([]);
    const arrived = { ...before, issue_details_id: 31, issue_qty: '4.000' };
    server.on(`GET ${PATH}/7`, { data: { item: {}, details: [before, arrived] } }).on(`PUT ${PATH}/7/details/31`, {});
    line.value.issue_qty = 6;
    await line.save();
    expect(server.seen('POST /details')).toHaveLength(1);
    expect(saved).toMatchObject([{ issue_details_id: 31, issue_qty: 6 }]);
  });

  it('leaves a line whose answer was lost alone once it is right, and adds the next one', async () => {
    const line = open();
    line.choose({ ...part }, true);
    line.value.issue_qty = 4;
    server.on('POST', lost);
    await line.save();
    server.on(`GET ${PATH}/7`, { data: { item: {}, details: [{ ...part, issue_details_id: 31, issue_qty: 4 }] } });
    for (const answer of [{ error: { code: 409, message: 'No' } }, {}]) {
      server.on('PUT', answer);
      line.value.issue_qty = 6;
      await line.save();
    }
    server.on('POST', { data: { rowCount: 1, id: 32 } });
    line.choose({ ...part, sp_code: 'B' }, true);
    line.value.issue_qty = 1;
    await line.save();
    expect(saved.map(({ issue_details_id, issue_qty }) => [issue_details_id, issue_qty])).toEqual([
      [31, 6],
      [32, 1],
    ]);
  });

  it('goes on with the line that a scanned part has already, and then with the next part', async () => {
    const stored: Line = { ...part, issue_details_id: 5, issue_qty: 2 };
    const line = open({}, { listed: true, oncePerPart: true });
    server
      .on(`GET ${PATH}/7/details/`, { data: { items: [{ ...stored, sp_code: 'AB', issue_details_id: 4 }, stored] } })
      .on(`PUT ${PATH}/7/details/5`, {});
    await line.take({ ...part }, true);
    expect([line.value.issue_qty, line.draft.changed]).toEqual([2, false]);
    line.value.issue_qty = 3;
    expect(await line.save()).toBe(true);
    expect([saved, line.value]).toMatchObject([[{ issue_details_id: 5, issue_qty: 3 }], blank]);

    // The quantity may have been typed before the scan.
    line.value.issue_qty = 7;
    await line.take({ ...part }, true);
    await line.save();
    expect(saved.at(-1)).toMatchObject({ issue_details_id: 5, issue_qty: 7 });

    // A part that is left for another one takes its line along.
    await line.take({ ...part }, true);
    await line.take({ ...part, sp_code: 'C' }, true);
    expect(line.value).toMatchObject({ sp_code: 'C', issue_details_id: '', issue_qty: '' });

    // It may be on a later page of what the search finds.
    const others = Array.from({ length: 15 }, (_, at) => ({
      ...stored,
      sp_code: `A${at}`,
      issue_details_id: 100 + at,
    }));
    server.on(`GET ${PATH}/7/details/`, ({ query }: { query: Record<string, string> }) => ({
      data: { items: query['p'] === '1' ? others : [stored] },
    }));
    await line.take({ ...part }, true);
    expect(line.value.issue_details_id).toBe(5);
    await line.take({ ...part, sp_code: 'C' }, true);

    // The label names it: part and line are looked up at once.
    const { length } = server.seen('GET /details/');
    const taking = line.take(new Promise(() => undefined), true, 'A');
    await vi.waitFor(() => expect(server.seen('GET /details/').length).toBeGreaterThan(length));
    await line.take({ ...part, sp_code: 'C' }, true);
    void taking;

    // Without an answer nobody knows whether there is a line.
    server.on('GET', gone);
    expect(await line.take({ ...part }, true)).toBe(false);
    expect(line.value.sp_code).toBe('C');
  });
});
