import { TestBed } from '@angular/core/testing';
import { GeoLocation } from '../../../platform/geo-location';
import type { Attachment } from '../../../providers/records/attachment';
import { AttachmentProvider } from '../../../providers/records/attachment-provider';
import type { BasicData } from '../../../providers/records/basic-data';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { Outbox } from '../../../providers/offline/outbox';
import { RequestFailure } from '../../../providers/server/request-failure';
import { FakeServer } from '../../../testing/fake-server';
import { renderPage, textOf } from '../../../testing/render-page';
import { restart } from '../../../testing/restart';
import { REQUESTS } from '../request';
import { MrCreatePage } from './mr-create.page';

const codes = (first: number, ...names: string[]) =>
  names.map((name, at) => ({ id: first + at, code: name.slice(0, 2), name, in_mr: name === 'Hidden' ? 0 : 1 }));

const NO_TIME = '0000-00-00 00:00:00';

describe('MrCreatePage', () => {
  let server: FakeServer;
  let said: string[];
  let close: ReturnType<typeof vi.spyOn>;

  async function open(params: object = {}, config: Record<number, string> = {}, required = 0) {
    TestBed.inject(BasicDataProvider).basic_data = {
      config: Object.entries({ 93: '0', ...config }).map(([id, value]) => ({ id, value })),
      types: { corr: codes(1, 'Hidden', 'Repair'), prev: codes(3, 'Inspection'), imp: [] },
      priorities: { corr: codes(1, 'Hidden', 'Now', 'Later'), prev: [], imp: [] },
      specialities: codes(5, 'Mechanics', 'Electrics'),
      f_impacts: [{ id: 1, name: 'Standstill', can_request: 1 }],
      freefields: [
        { module: 'mr_list', name: 'mr_ff_1', description: 'Line', type: 'text', required: 0, readonly: 0 },
        { module: 'mr_list', name: 'mr_ff_2', description: 'Risk', type: 'text', required, readonly: 0 },
      ],
    } as unknown as BasicData;
    const fixture = renderPage(MrCreatePage, params);
    await fixture.whenStable();
    await new Promise((resolve) => setTimeout(resolve, 20));
    return fixture;
  }

  beforeEach(() => {
    TestBed.overrideProvider(GeoLocation, {
      useValue: { current: async () => ({ latitude: 53, longitude: 10, altitude: null }) },
    });
    server = new FakeServer().on(`POST ${REQUESTS}`, { data: { id: 70 } }).on(`PUT ${REQUESTS}`, { data: {} });
    said = [];
    const dialogCtrl = TestBed.inject(DialogProvider);
    vi.spyOn(dialogCtrl, 'stdConfirm').mockImplementation(async (_, text) => !!said.push(text));
    vi.spyOn(dialogCtrl, 'stdAlert').mockImplementation(async (_, text) => !!said.push(text) as true);
    vi.spyOn(dialogCtrl, 'presentToast').mockImplementation(async (text) => void said.push(text));
    close = vi.spyOn(TestBed.inject(Navigation), 'closePage').mockResolvedValue();
  });

  /** The server has the request, and takes what is sent of it. */
  function keep(mr: object): void {
    keepReading(mr);
    server.on(`PUT ${REQUESTS}/`, ({ body }: { body: object }) => {
      keepReading((mr = { ...mr, ...body }));
      return { data: {} };
    });
  }

  function keepReading(mr: object): void {
    server.on(`GET ${REQUESTS}/`, { data: { mr, attachments: [] } });
  }

  const asset = { asset_code: 'A/B#1', asset_name: 'Belt' };

  it('sends a report of one sentence with what the site proposes, and the place', async () => {
    const page = (await open({ asset, mr_previous_wo_id: 9 }, { 90: '6,1' })).componentInstance;
    expect(await page.canLeave('back')).toBe(true);
    page.mr.mr_name = 'Squeals';
    await Promise.all([page.onSubmit(), page.onSubmit()]);
    const [{ body }, ...others] = server.seen(`POST ${REQUESTS}`);
    expect(others).toEqual([]);
    expect(body).toEqual({
      ...{ mr_id: null, mr_previous_wo_id: 9, asset_code: 'A/B#1', mr_name: 'Squeals', mr_description: '' },
      mr_failure_time: expect.stringMatching(/^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d\.\d{3}$/),
      ...{ mr_type_id: 2, mr_priority_id: 2, mr_speciality_id: 6, mr_impact_function: '', mr_failure_mode_id: '' },
      ...{ error_message: '', mr_error_message_id: null, mr_latitude: 53, mr_longitude: 10, mr_altitude: null },
    });
    expect(said).toEqual(['REQUEST_SUCCESSFULLY_CREATED']);
    expect(close).toHaveBeenCalled();
  });

  it.each<[string, Record<number, string>, number, string, object]>([
    ['the speciality', { 10: '2' }, 0, 'SPECIALITY', { mr_speciality_id: 5 }],
    ['the impact, though it is hidden', { 33: '1', 52: '1,1,1' }, 0, 'Standstill', { mr_impact_function: '1' }],
    ['the priority', { 34: '1' }, 0, 'PRIORITY', { mr_priority_id: 3 }],
    ['the description', { 77: '2,0' }, 0, 'REQUEST_DESCRIPTION', { mr_description: 'x' }],
    ["the site's own field", {}, 1, 'Risk', { mr_ff_2: 'x' }],
  ])('waits for %s where the site wants it', async (_, config, required, label, answer) => {
    const fixture = await open({ asset, mr_name: 'Squeals' }, config, required);
    const page = fixture.componentInstance;
    expect(page.isValid).toBe(false);
    fixture.detectChanges();
    const missing = [...(fixture.nativeElement as HTMLElement).querySelectorAll('.f_error')];
    expect(missing.map((row) => row.innerHTML).join()).toContain(label);
    Object.assign(page.mr, answer);
    expect(page.isValid).toBe(true);
  });

  it('keeps the photo that the server did not take, and sends it again without a second request', async () => {
    const fixture = await open({ asset, mr_name: 'Squeals' });
    const page = fixture.componentInstance;
    const attCtrl = TestBed.inject(AttachmentProvider);
    const sent: string[] = [];
    let full = true;
    vi.spyOn(attCtrl, 'uploadAttachmentNew').mockImplementation(async ({ file, target_id }) => {
      sent.push(`${target_id} ${file}`);
      if (full && file === 'b.jpg') throw new Error('The file store is full.');
      return { id: sent.length, name: file, ext: 'jpg' };
    });
    const discard = vi.spyOn(attCtrl, 'discard').mockResolvedValue();
    page.mr_attachments.push(...['a.jpg', 'b.jpg', 'c.jpg'].map((name): Attachment => ({ name, ext: 'jpg' })));
    await page.onSubmit();
    expect(page.unsent.map(({ name }) => name)).toEqual(['b.jpg']);
    expect(discard.mock.calls.flat()).toEqual(['a.jpg', 'c.jpg']);
    expect(said).toEqual(['The file store is full.']);
    expect(close).not.toHaveBeenCalled();
    expect(textOf(fixture)).toContain('MR_P.FILES_WAITING');
    await page.canLeave('back');
    expect(said.pop()).toBe('WANT_TO_LEAVE_PAGE');

    full = false;
    await page.onSubmit();
    expect(sent).toEqual(['70 a.jpg', '70 b.jpg', '70 c.jpg', '70 b.jpg']);
    expect(server.seen(`POST ${REQUESTS}`)).toHaveLength(1);
    expect(said.at(-1)).toBe('REQUEST_SUCCESSFULLY_CREATED');
    expect(close).toHaveBeenCalled();
  });

  it('leaves its photos to the next sign-in when the session ends before the server has them', async () => {
    const fixture = await open({ asset, mr_name: 'Squeals' });
    const page = fixture.componentInstance;
    const upload = vi.spyOn(TestBed.inject(AttachmentProvider), 'uploadAttachmentNew');
    upload.mockResolvedValueOnce({ id: 1, name: 'a.jpg', ext: 'jpg' });
    upload.mockRejectedValueOnce(new RequestFailure({ ended: true }));
    page.mr_attachments.push(...['a.jpg', 'b.jpg', 'c.jpg'].map((name): Attachment => ({ name, ext: 'jpg' })));
    await page.onSubmit();
    expect(upload).toHaveBeenCalledTimes(2);
    // No sync sends meanwhile what the open form does.
    expect(TestBed.inject(Outbox).entries).toEqual([]);

    fixture.destroy();
    upload.mockImplementation(async ({ file }) => ({ id: 2, name: file, ext: 'jpg' }));
    upload.mockClear();
    const taskCtrl = await restart();
    await taskCtrl.resumeUploads();
    await vi.waitFor(() => expect(upload).toHaveBeenCalledTimes(2));
    expect(upload.mock.calls.map(([{ file, page, target_id }]) => [file, page, target_id])).toEqual([
      ['b.jpg', 'mr', 70],
      ['c.jpg', 'mr', 70],
    ]);
  });

  it('makes no second request when the answer to the first was lost, and still saves what was changed since', async () => {
    const page = (await open({ asset, mr_name: 'Squeals' })).componentInstance;
    const row = { name: 'Squeals', asset_code: 'A/B#1', time: page.mr.mr_failure_time.slice(0, 19).replace('T', ' ') };
    const older = { ...row, id: 69 };
    server
      .on(`GET ${REQUESTS}`, { data: { items: [older] } })
      .on(`POST ${REQUESTS}`, () => Promise.reject(new TypeError('Failed to fetch')));
    await page.onSubmit();
    page.mr.mr_description = 'Since noon';
    server.on(`GET ${REQUESTS}`, { data: { items: [older, { ...row, id: 70 }] } });
    keep({ ...page.mr, mr_id: 70, mr_description: '' });
    await page.onSubmit();
    expect(server.seen(`POST ${REQUESTS}`)).toHaveLength(1);
    expect(server.seen(`PUT ${REQUESTS}/70`).map(({ body }) => body)).toMatchObject([{ mr_description: 'Since noon' }]);
    expect(close).toHaveBeenCalled();
  });

  it('leaves the record below alone, and tells it of an edit that is saved', async () => {
    const mr = { mr_id: 7, ...asset, mr_name: 'Old', mr_priority_id: 3, mr_speciality_id: 5, mr_failure_time: NO_TIME };
    const records = { mr, mr_attachments: [] };
    const page = (await open(records, { 34: '1', 90: '6' })).componentInstance;
    keep(mr);
    page.mr.mr_name = 'New';
    server.on(`PUT ${REQUESTS}/7`, { error: { code: 409, message: 'Decided already' } });
    await page.onSubmit();
    expect([page.handBack()?.name, said]).toEqual(['Old', ['Decided already']]);
    keep(mr);
    await page.onSubmit();
    expect([page.handBack()?.name, mr.mr_name]).toEqual(['New', 'Old']);
    expect(server.seen('PUT /requests/7')[1].body).toMatchObject({
      ...{ mr_id: 7, mr_priority_id: 3, mr_speciality_id: 5, mr_failure_time: NO_TIME },
    });
    said.length = 0;
    expect(await page.canLeave('back')).toBe(true);
    expect(said).toEqual([]);
  });

  it('shows the text of a formatted description, not its markup', async () => {
    const mr = { mr_id: 7, ...asset, mr_name: 'Old', mr_description: '<p>The <b>upper</b> roller</p>' };
    expect(textOf(await open({ mr, mr_attachments: [] }))).toContain('The upper roller');
  });

  it('takes up a description as it was typed, and saves it so that it shows whole', async () => {
    const mr_description = 'Below &lt;Tmin &amp; &lt;b&gt;cold&lt;/b&gt;\nKeep off';
    const mr = { mr_id: 7, ...asset, mr_name: 'Old', mr_priority_id: 3, mr_description };
    const page = (await open({ mr, mr_attachments: [] })).componentInstance;
    keep(mr);
    expect(page.mr.mr_description).toBe('Below <Tmin & <b>cold</b>\nKeep off');
    page.mr.mr_name = 'New';
    await page.onSubmit();
    page.mr.mr_description += ' <5 m';
    await page.onSubmit();
    const saved = server.seen('PUT /requests/7').map(({ body }) => body);
    expect(saved).toMatchObject([{ mr_description }, { mr_description: `${mr_description} &lt;5 m` }]);
  });

  it('has each new error message made once, however often the request is saved', async () => {
    const records = { mr: { mr_id: 7, ...asset, mr_name: 'Old', mr_priority_id: 3 }, mr_attachments: [] };
    const page = (await open(records)).componentInstance;
    keep(records.mr);
    const messages: string[] = [];
    const answers = ['taken', 'taken', 'refused', 'lost', 'taken'];
    server.on(`PUT ${REQUESTS}/`, ({ body }: { body: { mr_error_message_id: number; error_message: string } }) => {
      const answer = answers.shift();
      if (answer === 'refused') return { error: { code: 500, message: 'No' } };
      const { mr_error_message_id: id, error_message } = body;
      const mr_error_message_id = id === -1 ? 54 + messages.push(error_message) : id;
      expect(messages[mr_error_message_id - 55]).toBe(error_message);
      keepReading({ ...records.mr, ...body, mr_error_message_id });
      if (answer === 'lost') throw new TypeError('Failed to fetch');
      return { data: {} };
    });
    page.setErrorMessage({ id: -1, name: 'E 17' });
    await page.onSubmit();
    page.mr.mr_name = 'New';
    await page.onSubmit();
    page.setErrorMessage({ id: -1, name: 'E 18' });
    await page.onSubmit();
    await page.onSubmit();
    page.mr.mr_name = 'Newer';
    await page.onSubmit();
    expect(messages).toEqual(['E 17', 'E 18']);
    expect([answers, said]).toEqual([
      [],
      ['SUCCESSFULLY_UPDATED', 'SUCCESSFULLY_UPDATED', 'No', 'SUCCESSFULLY_UPDATED', 'SUCCESSFULLY_UPDATED'],
    ]);
  });

  it('stays open for what was typed while the request was being made', async () => {
    const page = (await open({ asset, mr_name: 'Squeals' })).componentInstance;
    server.on(`POST ${REQUESTS}`, () => {
      page.mr.mr_name = 'Squeals loudly';
      return { data: { id: 70 } };
    });
    await page.onSubmit();
    expect(close).not.toHaveBeenCalled();
    keep({ ...page.mr, mr_name: 'Squeals' });
    await page.onSubmit();
    expect(server.seen(`POST ${REQUESTS}`)).toHaveLength(1);
    expect(server.seen(`PUT ${REQUESTS}/70`)[0].body).toMatchObject({ mr_name: 'Squeals loudly' });
    expect(close).toHaveBeenCalled();
  });

  it('saves a description that was emptied, and then what is typed anew', async () => {
    const mr = { mr_id: 7, ...asset, mr_name: 'Old', mr_priority_id: 3, mr_description: '<p>The <b>roller</b></p>' };
    const page = (await open({ mr, mr_attachments: [] })).componentInstance;
    keep(mr);
    for (const text of ['', 'p < 5 bar']) {
      page.mr.mr_description = text;
      await page.onSubmit();
      page.mr.mr_name += '!';
      await page.onSubmit();
    }
    expect(said).toEqual(Array(4).fill('SUCCESSFULLY_UPDATED'));
    expect(server.seen('PUT /requests/7').at(-1)!.body).toMatchObject({ mr_description: 'p &lt; 5 bar' });
  });
});
