import { TestBed } from '@angular/core/testing';
import { AuthProvider } from '../../providers/session/auth-provider';
import { BasicDataProvider } from '../../providers/records/basic-data-provider';
import { DialogProvider } from '../../providers/dialog-provider';
import { Navigation } from '../../providers/navigation/navigation';
import { OpenPage } from '../../providers/navigation/open-page';
import { RunningSaves } from '../../providers/running-saves';
import { RequestFailure } from '../../providers/server/request-failure';
import { FakeServer } from '../../testing/fake-server';
import { onPage } from '../../testing/on-page';
import { DocumentState } from './document-state';

const PATH = '/tarvo/mobile/api/v1/stock/issues';
const gone = () => Promise.reject(new TypeError('Failed to fetch'));

interface Issue {
  issue_id: number | '';
  issue_status: number;
  issue_time: string;
  issue_destination: number;
}

interface Line {
  issue_details_id: number;
  sp_code: string;
  issue_qty?: number | string;
}

describe('DocumentState', () => {
  let server: FakeServer;
  let said: string[];
  /** What the server has. */
  let item: Issue;
  let details: Line[];

  beforeEach(() => {
    said = [];
    server = new FakeServer().on(`GET ${PATH}/7`, () => ({ data: { item: { ...item }, details: [...details] } }));
    item = { issue_id: 7, issue_status: 0, issue_time: '2026-03-01 08:00:00', issue_destination: 0 };
    details = [
      { issue_details_id: 1, sp_code: 'A' },
      { issue_details_id: 2, sp_code: 'B' },
    ];
    const dialogCtrl = TestBed.inject(DialogProvider);
    vi.spyOn(dialogCtrl, 'handle_error').mockImplementation((failure) => void said.push((failure as Error).message));
    vi.spyOn(dialogCtrl, 'presentToast').mockImplementation(async (text) => void said.push(text));
    vi.spyOn(dialogCtrl, 'stdAlert').mockImplementation(async (_, text) => !!said.push(text) as true);
    vi.spyOn(dialogCtrl, 'stdConfirm').mockResolvedValue(true);
    vi.spyOn(TestBed.inject(AuthProvider), 'getWorkflow').mockReturnValue(1);
  });

  async function open(params: object = { id: 7 }, config95 = '0') {
    vi.spyOn(TestBed.inject(BasicDataProvider), 'config').mockReturnValue(config95);
    const document = onPage(
      params,
      () =>
        new DocumentState<Issue, Line>({
          kind: 'issue',
          path: PATH,
          blank: () => ({
            issue_id: '',
            issue_status: -1,
            issue_time: '2026-03-01T08:00:00.123',
            issue_destination: 0,
          }),
          form: ({ issue_time, issue_destination }) => ({ issue_time, issue_destination }),
          newDocument: (issue) => issue,
          isComplete: () => true,
          workflow: 12,
          signed: true,
          lines: { form: () => ({ page: 'StockIssuesListPage' }) },
        }),
    );
    await vi.waitFor(() => expect(document.record.busy).toBe(false));
    return document;
  }

  it('offers nothing of a document that did not load, and hands nothing back', async () => {
    server.on(`GET ${PATH}/7`, { error: { code: 403, message: 'No' } });
    const document = await open();
    await document.save();
    expect([document.loaded, document.record.failure, document.isOpen, document.handBack()]).toEqual([
      ...[false, 'No', false, undefined],
    ]);
    expect(server.seen('PUT /issues')).toHaveLength(0);
    server.on(`GET ${PATH}/7`, { data: { item, details } });
    await document.record.load();
    expect(document.handBack()).toEqual({ kind: 'issue', id: 7, status: 0, time: '2026-03-01T08:00:00.000' });
  });

  it('shows after a lost answer what the server has, and goes on with the next step', async () => {
    const document = await open();
    server.on(`DELETE ${PATH}/7/details/1`, () => {
      details.shift();
      server.on(`GET ${PATH}/7`, gone);
      return gone();
    });
    await document.deleteDetails(document.details[0]);
    // Nobody knows: neither the old lines show, nor does the list below keep its row.
    expect([document.loaded, document.isOpen, document.handBack()]).toEqual([false, false, { kind: 'issue' }]);

    server.on(`GET ${PATH}/7`, () => ({ data: { item: { ...item }, details: [...details] } }));
    await document.record.load();
    expect(document.details).toEqual([{ issue_details_id: 2, sp_code: 'B' }]);
    server.on(`PATCH ${PATH}/7`, () => {
      item.issue_status = 6;
      return gone();
    });
    await document.validate();
    expect([document.status, server.seen(`PATCH ${PATH}/7`).length]).toEqual([6, 1]);
  });

  it('shows what stands when somebody else was quicker, and keeps what is typed while it can be saved', async () => {
    const document = await open();
    document.value.issue_destination = 3;
    for (const [status, destination] of [
      [5, 3],
      [6, 0],
    ]) {
      server.on(`DELETE ${PATH}/7/details/1`, () => {
        item.issue_status = status;
        return { error: { code: 409, message: `Now ${status}` } };
      });
      await document.deleteDetails(document.details[0]);
      expect([document.status, document.value.issue_destination]).toEqual([status, destination]);
    }
    expect([said, document.changed, document.isOpen]).toEqual([['Now 5', 'Now 6'], false, false]);
  });

  it('saves what was typed into the header over what a colleague has saved meanwhile', async () => {
    const document = await open();
    document.value.issue_destination = 3;
    item.issue_time = '2026-03-05 10:00:00';
    server.on(`PUT ${PATH}/7`, { data: { rowCount: 1 } });
    await document.save();
    expect(server.seen(`PUT ${PATH}/7`)[0].body).toMatchObject({
      issue_destination: 3,
      issue_time: '2026-03-05T10:00:00.000',
    });
  });

  it('saves a choice with what a colleague has chosen beside it only once the user has seen that', async () => {
    Object.assign(item, { wo_id: 4001 });
    const document = await open();
    Object.assign(document.settings, { together: ['issue_destination', 'wo_id'] });
    server.on(`PUT ${PATH}/7`, { data: { rowCount: 1 } });
    document.value.issue_time = '2026-03-05T10:00:00.000';
    Object.assign(item, { wo_id: 4002 });
    await document.save();
    expect(server.seen('PUT /issues/7')).toHaveLength(1);

    document.value.issue_destination = 3;
    Object.assign(item, { wo_id: 4003 });
    await document.save();
    expect([said.pop(), server.seen('PUT /issues/7').length]).toEqual(['CHANGED_MEANWHILE', 1]);
    expect(document.value).toMatchObject({ issue_destination: 3, wo_id: 4003 });
    await document.save();
    expect(server.seen('PUT /issues/7')).toHaveLength(2);
  });

  it('finds a new document again whose answer was lost, and then sends only what was typed since', async () => {
    const document = await open({});
    // A colleague's, of the same content.
    const older = { id: 8, time: item.issue_time };
    server.on(`GET ${PATH}`, { data: { items: [older] } }).on(`POST ${PATH}`, () => {
      server.on('GET', gone);
      return gone();
    });
    await document.save();
    expect([document.isNew, said.length]).toEqual([true, 1]);

    document.value.issue_destination = 3;
    server
      .on(`GET ${PATH}`, { data: { items: [older, { id: 7, time: item.issue_time }] } })
      .on(`GET ${PATH}/7`, () => ({ data: { item: { ...item, issue_code: 'I-7' } } }))
      .on(`PUT ${PATH}/7`, ({ body }: { body: object }) => {
        Object.assign(item, body);
        return { data: { rowCount: 1 } };
      });
    await document.save();
    expect([document.id, document.code, document.status, document.changed]).toEqual([7, 'I-7', 0, false]);
    expect(server.seen('POST /issues')).toHaveLength(1);
    expect(server.seen('PUT /issues/7')[0].body).toMatchObject({ issue_destination: 3 });
  });

  it('makes a new document as it stood at the tap, and leaves what is typed meanwhile unsaved', async () => {
    const document = await open({});
    server.on(`POST ${PATH}`, { data: { id: 7 } }).on(`GET ${PATH}`, { data: { items: [] } });
    server.on(`GET ${PATH}/7`, () => ({ data: { item } })).on('PUT ', { data: { rowCount: 1 } });
    const saving = document.save();
    document.value.issue_destination = 3;
    await saving;
    const writes = server.requests.filter(({ method }) => method !== 'GET');
    expect(writes).toMatchObject([{ method: 'POST', body: { issue_destination: 0 } }]);
    expect([document.id, document.changed]).toEqual([7, true]);
  });

  it('is not validated without the line that it has waited for', async () => {
    const document = await open();
    server.on('PATCH ', { data: {} });
    void TestBed.inject(RunningSaves).run('issue 7', Promise.reject(new RequestFailure({ status: 403 })));
    await document.validate();
    expect([server.seen('PATCH '), said]).toEqual([[], ['CHAT_P.NOT_SENT']]);
    await document.validate();
    expect(server.seen('PATCH ')).toHaveLength(1);
  });

  it('writes nothing once somebody has taken the document further, also when it is tried again', async () => {
    type Write = (document: DocumentState<Issue, Line>) => Promise<unknown>;
    const header: Write = (document) => {
      document.value.issue_destination = 3;
      return document.save();
    };
    const deletion: Write = (document) => document.deleteDetails(document.details[0]);
    for (const write of [header, deletion]) {
      item.issue_status = 0;
      const document = await open();
      const lines = document.linesWhileOpen();
      item.issue_status = 6;
      await write(document);
      expect([document.status, document.isOpen, said.pop()]).toEqual([6, false, 'DATA_NOT_UPDATED']);
      await expect(lines()).rejects.toThrow('DATA_NOT_UPDATED');
    }
    expect(server.requests.filter(({ method }) => method !== 'GET')).toEqual([]);
  });

  it('keeps the changes that the server did not take', async () => {
    const document = await open();
    document.value.issue_destination = 3;
    server.on(`PUT ${PATH}/7`, { data: { rowCount: 0 } });
    await document.save();
    expect([said, document.changed, document.canGoOn]).toEqual([['DATA_NOT_UPDATED'], true, false]);
  });

  it.each([
    { mode: '1', isEmpty: true, sent: undefined },
    { mode: '1', isEmpty: false, sent: 'data:drawn' },
    { mode: '2', isEmpty: true, sent: '' },
    { mode: '2', isEmpty: false, sent: 'data:drawn' },
  ])('validates in signature mode $mode, with an empty pad: $isEmpty', async ({ mode, isEmpty, sent }) => {
    const document = await open({ id: 7 }, mode);
    document.pad = { isEmpty, toPicture: () => 'data:drawn' };
    server.on(`PATCH ${PATH}/7`, { data: { status: 6 } });
    await document.validate();
    const [request] = server.seen('PATCH /issues/7');
    expect(request?.body).toEqual(sent === undefined ? undefined : { a: '', data_URI: sent });
    expect(said).toEqual(sent === undefined ? ['PLEASE_SIGN_SIGNATURE'] : []);
  });

  it('validates only what the user has seen', async () => {
    details = [{ issue_details_id: 1, sp_code: 'A', issue_qty: 1 }];
    const document = await open();
    server.on(`PATCH ${PATH}/7`, { data: { status: 6 } });
    const changes = [
      () => (details = [{ ...details[0], issue_qty: 10 }]),
      () => (details = [{ ...details[0], sp_code: 'B' }]),
      () => (details = [...details, { issue_details_id: 2, sp_code: 'C', issue_qty: 1 }]),
      () => (item.issue_destination = 3),
    ];
    for (const change of changes) {
      // While the question stands.
      vi.mocked(TestBed.inject(DialogProvider).stdConfirm).mockImplementationOnce(async () => !!change());
      await document.validate();
      expect([document.details, document.value.issue_destination]).toEqual([details, item.issue_destination]);
    }
    expect([said, server.seen('PATCH /issues/7').length]).toEqual([Array(4).fill('CHANGED_MEANWHILE'), 0]);
    // How far the work order is says nothing about its issue.
    const moveOn = async () => !!Object.assign(item, { wo_status: 5 });
    vi.mocked(TestBed.inject(DialogProvider).stdConfirm).mockImplementationOnce(moveOn as never);
    await document.validate();
    expect(server.seen('PATCH /issues/7')).toHaveLength(1);
  });

  it('shows no old lines after an editor was closed while its answer was missing', async () => {
    const document = await open();
    const openModal = vi.spyOn(TestBed.inject(Navigation), 'openModal').mockImplementation(async () => {
      details[0] = { ...details[0], issue_qty: 200 };
      server.on(`GET ${PATH}/7`, gone);
      const save = TestBed.inject(RunningSaves).run('issue 7', Promise.reject(new RequestFailure({ status: 0 })));
      return save.catch(() => undefined);
    });
    await document.editDetails(document.details[0]);
    expect([openModal.mock.calls.length, document.loaded]).toEqual([1, false]);
    server.on(`GET ${PATH}/7`, () => ({ data: { item, details } }));
    await document.record.load();
    expect(document.details[0].issue_qty).toBe(200);
  });

  it('opens a line at once after another one was saved, but waits for a save of which it knows nothing', async () => {
    const document = await open();
    const openModal = vi.spyOn(TestBed.inject(Navigation), 'openModal').mockResolvedValue(undefined);
    const form = vi.spyOn(document.settings.lines, 'form');
    const saves = TestBed.inject(RunningSaves);
    await document.openModalSP();
    const { saved } = form.mock.lastCall![0];
    const answers: (() => void)[] = [];
    server.on(`GET ${PATH}/7`, async () => {
      await new Promise<void>((answer) => answers.push(answer));
      return { data: { item, details: [...details] } };
    });
    await saves.run('issue 7', Promise.resolve());
    saved({ issue_details_id: 3, sp_code: 'C' });
    void document.record.load();
    void document.editDetails(document.details[2]);
    await vi.waitFor(() => expect(openModal).toHaveBeenCalledTimes(2));
    expect(form.mock.lastCall![0].line).toMatchObject({ sp_code: 'C' });

    await saves.run('issue 7', Promise.resolve());
    details[0] = { ...details[0], issue_qty: 200 };
    void document.editDetails(document.details[0]);
    await vi.waitFor(() => expect(answers.length).toBeGreaterThan(0));
    expect(openModal).toHaveBeenCalledTimes(2);
    answers.forEach((answer) => answer());
    await vi.waitFor(() => expect(openModal).toHaveBeenCalledTimes(3));
    expect(form.mock.lastCall![0].line).toMatchObject({ issue_qty: 200 });
  });

  it.each([true, false])('goes on from a new document before it is read, if its user is there: %s', async (isThere) => {
    const page = new OpenPage('WoListPage', {}, false);
    const document = await open(page);
    document.settings.created = vi.fn();
    vi.spyOn(TestBed.inject(Navigation), 'top', 'get').mockReturnValue(
      isThere ? page : new OpenPage('WoListPage', {}, false),
    );
    server
      .on(`GET ${PATH}`, { data: { items: [] } })
      .on(`POST ${PATH}`, { data: { id: 7 } })
      .on(`GET ${PATH}/7`, () => new Promise(() => undefined));
    await document.save();
    expect(document.settings.created).toHaveBeenCalledTimes(isThere ? 1 : 0);
    expect([document.id, document.busy]).toEqual([7, false]);
  });

  it('takes a signature that stands for given', async () => {
    server.on(`GET ${PATH}/7`, { data: { item, details, data_URI: 'data:signed' } });
    const document = await open({ id: 7 }, '1');
    server.on(`PATCH ${PATH}/7`, { data: { status: 6 } });
    await document.validate();
    expect(server.seen('PATCH /issues/7')[0]?.body).toEqual({ a: '', data_URI: 'data:signed' });
  });

  it('keeps the reason of a refusal that did not arrive', async () => {
    const document = await open();
    const prompt = vi.spyOn(TestBed.inject(DialogProvider), 'stdPrompt').mockResolvedValue({ inputted_text: 'Wrong' });
    await document.decline(() => Promise.reject(new RequestFailure({ status: 0 })));
    await document.decline(async () => (item.issue_status = 9));
    expect([prompt.mock.lastCall?.[5], document.status]).toEqual(['Wrong', 9]);
    vi.spyOn(TestBed.inject(Navigation), 'openModal');
    await document.editDetails(document.details[0]);
    expect(TestBed.inject(Navigation).openModal).not.toHaveBeenCalled();
  });
});
