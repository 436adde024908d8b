import { TestBed } from '@angular/core/testing';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { RunningSaves } from '../../../providers/running-saves';
import { FakeServer } from '../../../testing/fake-server';
import { renderPage, tap, textOf } from '../../../testing/render-page';
import { blankAsset } from '../asset';
import { AssetRegisterPage } from './asset-register.page';

const REGISTER = '/tarvo/mobile/api/v1/assets/register';

interface Levels {
  rights?: Record<number, number>;
  workflows?: number[];
}

const bundle = (item: object = {}, more: object = {}) => ({
  data: {
    item: { ...blankAsset(), asset_id: 7, asset_code: 'A/B#1', asset_name: 'Conveyor', asset_longitude: '0', ...item },
    ...{ characteristics: [], parameters: [], bom: [], documents: [], attachments: [] },
    ...{ calibrations: 0, requests: [], mps: [], wos: [] },
    ...more,
  },
});

describe('AssetRegisterPage', () => {
  let fake: FakeServer;

  beforeEach(() => {
    fake = new FakeServer().on(`GET ${REGISTER}`, bundle());
  });

  async function open(params: object, levels: Levels = {}) {
    const auth = TestBed.inject(AuthProvider);
    vi.spyOn(auth, 'getUserRight').mockImplementation((right) => levels.rights?.[right] ?? 0);
    vi.spyOn(auth, 'getWorkflow').mockImplementation((number) => (levels.workflows?.includes(number) ? 1 : 0));
    const push = vi.spyOn(TestBed.inject(Navigation), 'push').mockResolvedValue();
    const page = renderPage(AssetRegisterPage, params);
    page.componentInstance.ionViewWillEnter();
    await vi.waitFor(() => expect(textOf(page)).toContain('FAULT_TREE'));
    return { page, push, text: () => textOf(page) };
  }

  it('loads by the code of its opener, then by that of the asset on display', async () => {
    const { page } = await open({ code: 'A/B#1', asset_code: 'X' });
    fake.on(`GET ${REGISTER}`, bundle({ asset_code: 'B' }));
    page.componentInstance.ionViewWillEnter();
    await vi.waitFor(() => expect(textOf(page)).toContain('REGISTERB'));
    page.componentInstance.ionViewWillEnter();
    await vi.waitFor(() => expect(fake.requests).toHaveLength(3));
    expect(fake.requests.map(({ path }) => path)).toEqual([
      `${REGISTER}/A__--__B_----_1`,
      `${REGISTER}/A__--__B_----_1`,
      `${REGISTER}/B`,
    ]);
  });

  it('looks again when the form that was left was still saving', async () => {
    let end: () => void = () => undefined;
    const saving = new Promise<void>((resolve) => (end = resolve));
    void TestBed.inject(RunningSaves).run('asset 7', saving);
    const { text } = await open({ code: 'A' });
    fake.on(`GET ${REGISTER}`, bundle({ asset_name: 'With its value' }));
    end();
    await vi.waitFor(() => expect(text()).toContain('With its value'));
  });

  it('drops an answer from before an edit that comes after the new one', async () => {
    const { page, text } = await open({ code: 'A' });
    let answerLate: (reply: unknown) => void = () => undefined;
    fake.on(`GET ${REGISTER}`, () => new Promise((resolve) => (answerLate = resolve)));
    page.componentInstance.ionViewWillEnter();
    await vi.waitFor(() => expect(fake.requests).toHaveLength(2));
    fake.on(`GET ${REGISTER}`, bundle({ asset_name: 'New name' }));
    page.componentInstance.ionViewWillEnter();
    await vi.waitFor(() => expect(text()).toContain('New name'));
    answerLate(bundle({ asset_name: 'Old name' }));
    await new Promise((resolve) => setTimeout(resolve, 20));
    expect(text()).toContain('New name');
  });

  it('shows the open work at once, the rest on demand, and opens a copy of the row', async () => {
    const row = (id: number, status: number) => ({ id, name: `Job ${id}`, status, time: '0000-00-00 00:00:00' });
    fake.on(`GET ${REGISTER}`, bundle({}, { wos: [row(1, 3), row(2, 7)], requests: [row(3, 6)] }));
    const { page, push, text } = await open({ code: 'A' });
    expect(text()).toContain('Job 1');
    expect(text()).not.toMatch(/Job [23]|0000/);
    tap(page, 'ALL (2)');
    expect(text()).toContain('Job 2');
    tap(page, 'ALL (1)');
    expect(text()).toContain('6. VALIDATED');
    expect(text()).not.toContain('Job 2');

    tap(page, 'Job 1');
    const [name, params] = push.mock.lastCall!;
    expect(name).toBe('WoExecutePage');
    Object.assign(params!, { name: 'Changed' });
    expect(text()).toContain('Job 1');
  });

  it.each<Levels & { shows: string }>([
    { shows: 'NEW_REQUEST', rights: { 1: 1 } },
    { shows: 'NEW_WORK_ORDER', workflows: [5] },
    { shows: 'MOVEMENT', workflows: [19] },
    { shows: 'MOVEMENT', workflows: [20] },
    { shows: 'CALIBRATIONS', rights: { 26: 1 } },
  ])('offers $shows to those who may', async ({ shows, ...levels }) => {
    fake.on(`GET ${REGISTER}`, bundle({}, { calibrations: 1 }));
    expect((await open({ code: 'A' })).text()).not.toContain(shows);
    expect((await open({ code: 'A' }, levels)).text()).toContain(shows);
  });

  it('keeps the way to the calibrations when a later answer says nothing of them', async () => {
    fake.on(`GET ${REGISTER}`, bundle({}, { calibrations: 1 }));
    const { page, text } = await open({ code: 'A' }, { rights: { 26: 1 } });
    fake.on(`GET ${REGISTER}`, bundle({ asset_name: 'Loaded again' }));
    page.componentInstance.ionViewWillEnter();
    await vi.waitFor(() => expect(text()).toContain('Loaded again'));
    expect(text()).toContain('CALIBRATIONS');
  });

  it('lets only those edit who may change the register', async () => {
    const canEdit = async (level: number) => {
      const { page } = await open({ code: 'A' }, { rights: { 10: level } });
      page.detectChanges();
      return Boolean((page.nativeElement as HTMLElement).querySelector('page-header ion-icon[name=create]'));
    };
    expect([await canEdit(1), await canEdit(2)]).toEqual([false, true]);
  });
});
