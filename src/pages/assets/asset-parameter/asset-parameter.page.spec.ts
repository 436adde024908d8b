import { TestBed } from '@angular/core/testing';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { QrScannerProvider } from '../../../providers/qr-scanner-provider';
import { FakeServer } from '../../../testing/fake-server';
import { renderPage, textOf } from '../../../testing/render-page';
import { AssetParameterPage } from './asset-parameter.page';

const PARAMETERS = '/tarvo/mobile/api/v1/assets/parameters';
const parameter = (code: string, values = ['70', '71']) => ({
  data: {
    item: {
      parameter_id: 1,
      parameter_code: code,
      parameter_name: 'Oil',
      parameter_unit: '°C',
      parameter_alarm_high: 90,
    },
    readings: { values, time: values.map((_, at) => `2026-07-0${at + 1} 08:00:00`) },
  },
});

describe('AssetParameterPage', () => {
  let fake: FakeServer;
  let said: string[];

  beforeEach(() => {
    said = [];
    fake = new FakeServer()
      .on(`GET ${PARAMETERS}`, ({ path }: { path: string }) => parameter(decodeURIComponent(path.split('/').pop()!)))
      .on(`POST ${PARAMETERS}`, { data: { id: 5, updated: '2026-07-03T09:15:00' } })
      .on(`PUT ${PARAMETERS}`, { data: { updated: '2026-07-03 09:16:00' } });
    const dialogs = TestBed.inject(DialogProvider);
    vi.spyOn(dialogs, 'presentToast').mockImplementation(async (text) => void said.push(text));
    vi.spyOn(dialogs, 'errorAlert').mockImplementation((code) => void said.push(`error ${code}`));
  });

  async function open(params: object = { code: 'T/1' }, right = 2) {
    vi.spyOn(TestBed.inject(AuthProvider), 'getUserRight').mockReturnValue(right);
    const fixture = renderPage(AssetParameterPage, params);
    const page = fixture.componentInstance;
    await vi.waitFor(() => expect(page.record.busy).toBe(false));
    const save = (value: string) => {
      page.reading = value;
      return page.recordReading();
    };
    const points = () => page.record.value!.parameter.readings;
    return { fixture, page, save, points };
  }

  it('leaves one reading, however often it is corrected', async () => {
    const { fixture, page, save, points } = await open();
    await save('95');
    expect(textOf(fixture)).toContain('ALARM_HIGH_REACHED');
    await save('80');
    expect(textOf(fixture)).not.toContain('ALARM_HIGH_REACHED');
    expect(points()).toEqual({
      values: ['70', '71', '80'],
      time: ['2026-07-01 08:00:00', '2026-07-02 08:00:00', '2026-07-03 09:16:00'],
    });
    expect(page.record.value!.chart.places).toHaveLength(3);
    const sent = fake.requests.filter(({ method }) => method !== 'GET');
    expect(sent.map(({ method, path, body }) => [method, path, body])).toEqual([
      ['POST', `${PARAMETERS}/T%2F1/readings/`, { parameter_reading_value: '95' }],
      ['PUT', `${PARAMETERS}/T%2F1/readings/`, { parameter_reading_id: 5, parameter_reading_value: '80' }],
    ]);
    expect([page.reading, said]).toEqual(['', ['SUCCESSFULLY_SAVED', 'SUCCESSFULLY_UPDATED']]);

    vi.spyOn(TestBed.inject(QrScannerProvider), 'scanText').mockResolvedValue('T2');
    await page.scanQRcode();
    await save('60');
    expect(fake.seen('POST T2/readings')).toHaveLength(1);
  });

  it('keeps a number that could not be saved, and says so', async () => {
    const { fixture, page, save, points } = await open();
    await save('');
    expect(fake.seen('POST readings')).toEqual([]);
    fake.on(`POST ${PARAMETERS}`, { error: { code: 400, message: 'NO' } });
    await save('75');
    expect([page.reading, points().values.length, said]).toEqual(['75', 2, ['error 400']]);
    expect(textOf(fixture)).toContain('PARAMETER_TASK_NOT_SAVED');
  });

  it('takes a double tap for one, and asks before a number is lost', async () => {
    const { fixture, page, save } = await open();
    const saving = save('75');
    await page.recordReading();
    expect(textOf(fixture)).not.toContain('PARAMETER_TASK_NOT_SAVED');
    const confirm = vi.spyOn(TestBed.inject(DialogProvider), 'stdConfirm').mockResolvedValue(false);
    expect(await page.canLeave('back')).toBe(false);
    await saving;
    expect(await page.canLeave('back')).toBe(true);
    expect(confirm).toHaveBeenCalledOnce();
  });

  it.each([
    { then: '75', posts: 1 },
    { then: '76', posts: 2 },
  ])('books 75 once when its answer was lost, and then $then', async ({ then, posts }) => {
    const { save, points } = await open();
    fake.on(`POST ${PARAMETERS}`, () => Promise.reject(new TypeError('Failed to fetch')));
    await save('75');
    fake.on(`GET ${PARAMETERS}`, parameter('T/1', ['70', '71', '75.0']));
    fake.on(`POST ${PARAMETERS}`, { data: { id: 6, updated: '2026-07-03 09:15:00' } });
    await save(then);
    expect(fake.seen('POST readings')).toHaveLength(posts);
    expect(Number(points().values.at(-1))).toBe(Number(then));
  });

  it('asks before it leaves a second reading, when nobody knows the id of the first', async () => {
    const { save } = await open();
    fake.on(`POST ${PARAMETERS}`, () => {
      fake.on(`GET ${PARAMETERS}`, parameter('T/1', ['70', '71', '77']));
      throw new TypeError('Failed to fetch');
    });
    await save('77');
    const confirm = vi.spyOn(TestBed.inject(DialogProvider), 'stdConfirm').mockResolvedValue(false);
    await save('7.3');
    expect(fake.seen('POST readings')).toHaveLength(1);
    confirm.mockResolvedValue(true);
    fake.on(`POST ${PARAMETERS}`, { data: { id: 6, updated: '2026-07-03 09:15:00' } });
    await save('7.3');
    await save('7.4');
    expect([fake.seen('POST readings').length, fake.seen('PUT readings').length]).toEqual([2, 1]);
  });

  it('asks before a typed number gives way to another label', async () => {
    const { page } = await open();
    const scan = vi.spyOn(TestBed.inject(QrScannerProvider), 'scanText').mockResolvedValue('T2');
    const confirm = vi.spyOn(TestBed.inject(DialogProvider), 'stdConfirm').mockResolvedValue(false);
    page.reading = '75';
    await page.scanQRcode();
    expect([confirm.mock.calls.length, scan.mock.calls.length, page.reading]).toEqual([1, 0, '75']);
  });

  it('closes when the server does not know the parameter any more', async () => {
    const close = vi.spyOn(TestBed.inject(Navigation), 'closePage').mockResolvedValue();
    const { save } = await open();
    fake.on(`POST ${PARAMETERS}`, { error: { code: 404, message: 'NOT_FOUND' } });
    await save('75');
    expect(close).toHaveBeenCalled();
  });

  it('opens what it is given, and stays when a scanned label is unknown', async () => {
    const { fixture, page } = await open({ parameter_code: 'P1', code: 'P2' }, 1);
    expect(fake.requests.map(({ path }) => path)).toEqual([`${PARAMETERS}/P1`]);
    expect((fixture.nativeElement as HTMLElement).querySelector('ion-footer')).toBeNull();

    fake.on(`GET ${PARAMETERS}/X`, { error: { code: 404, message: 'NOT_FOUND' } });
    const scan = vi.spyOn(TestBed.inject(QrScannerProvider), 'scanText').mockResolvedValue('X');
    await page.scanQRcode();
    scan.mockResolvedValue(undefined);
    await page.scanQRcode();
    expect(textOf(fixture)).toContain('P1 Oil');
    expect(fake.requests).toHaveLength(2);
  });

  it('waits for a scan when it is given nothing', async () => {
    const { fixture } = await open({});
    expect([textOf(fixture).includes('SELECT_A_PARAMETER'), fake.requests]).toEqual([true, []]);
  });
});
