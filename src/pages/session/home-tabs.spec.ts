import { TestBed } from '@angular/core/testing';
import { AuthProvider } from '../../providers/session/auth-provider';
import type { PageName } from '../../providers/navigation/pages';
import { PAGE_REGISTRY } from '../../providers/navigation/page-registry';
import { FakeServer } from '../../testing/fake-server';
import type { Tile } from './home-tab';
type Levels = Record<number, number>;

interface Case {
  tab: PageName;
  rights?: Levels;
  workflows?: Levels;
  isResponsible?: number;
  labels: string[];
}

/** One after the other, a right for each tile. */
const all = (...numbers: number[]): Levels => Object.fromEntries(numbers.map((n) => [n, 1]));

async function openTab({ tab, rights = {}, workflows = {}, isResponsible = 1 }: Omit<Case, 'labels'>): Promise<Tile[]> {
  const auth = TestBed.inject(AuthProvider);
  // The server may send the numbers as text.
  auth.setUserRights(Object.entries(rights).map(([p, u]) => ({ p, u })));
  auth.setWorkflows(Object.entries(workflows).map(([i, v]) => ({ i, v })));
  auth.preferences.user.role_can_be_wo_resp = isResponsible;
  const Tab = await TestBed.inject(PAGE_REGISTRY)[tab].load();
  return TestBed.runInInjectionContext(() => new Tab() as { tiles: Tile[] }).tiles;
}

const cases: Case[] = [
  { tab: 'TabAssetPage', labels: [] },
  {
    tab: 'TabAssetPage',
    rights: all(10, 13, 5, 26, 63, 21, 24, 36, 41, 55, 57, 47, 51),
    labels: [
      ...['REGISTER', 'PARAMETERS', 'ERROR_MESSAGES', 'CALIBRATIONS', 'MENU.MOULDS', 'MAINTENANCE_PLANS', 'DOCUMENTS'],
      ...['PROJECTS', 'REPORTS', 'MENU.TRAININGS', 'MENU.EXAMS', 'MENU.CERTIFICATES', 'MENU.TESTS'],
    ],
  },
  { tab: 'TabAssetPage', rights: all(13, 47), labels: ['PARAMETERS', 'MENU.CERTIFICATES'] },

  { tab: 'TabMaintenancePage', workflows: all(5), labels: ['CREATE_WORK_ORDER', 'WORK_ORDERS_I_CREATED'] },
  { tab: 'TabMaintenancePage', rights: all(42), labels: ['WORK_ORDERS_TO_EXECUTE', 'WORK_ORDERS_RESPONSIBLE'] },
  { tab: 'TabMaintenancePage', rights: all(42), isResponsible: 0, labels: ['WORK_ORDERS_TO_EXECUTE'] },
  { tab: 'TabMaintenancePage', workflows: all(9), labels: ['WORK_ORDERS_TO_CONFIRM'] },
  { tab: 'TabMaintenancePage', workflows: all(10), labels: ['WORK_ORDERS_TO_CONFIRM'] },
  {
    tab: 'TabMaintenancePage',
    rights: all(9, 49),
    workflows: all(16),
    labels: ['ALL_WORK_ORDERS', 'HISTORY', 'WORK_PERMITS'],
  },

  { tab: 'TabRequestPage', rights: { 1: 1 }, labels: ['DECLINED_REQUESTS'] },
  { tab: 'TabRequestPage', rights: { 1: 2 }, labels: ['NEW_REQUEST', 'MY_REQUESTS', 'DECLINED_REQUESTS'] },
  { tab: 'TabRequestPage', workflows: all(1), labels: ['REQUESTS_TO_VALID', 'DECLINED_REQUESTS'] },
  { tab: 'TabRequestPage', rights: { 1: 1 }, workflows: all(15), labels: ['ALL_REQUESTS', 'DECLINED_REQUESTS'] },

  { tab: 'TabStockPage', rights: all(14, 20, 45), labels: ['SPARE_PARTS', 'SUPPLIERS', 'TOOLS'] },
  {
    tab: 'TabStockPage',
    rights: all(6, 14, 20, 16, 17, 18, 19, 45, 32, 15),
    labels: [
      ...['CATALOGUE_OF_ARTICLES', 'SPARE_PARTS', 'RECEIPTS', 'ISSUES', 'RETURNS', 'ADJUSTMENTS', 'TOOLS', 'SUPPLIERS'],
      ...['REQUISITIONS', 'PURCHASE_ORDERS'],
    ],
  },
];

it.each(cases)('shows the tiles of $tab for rights $rights, workflows $workflows', async ({ labels, ...user }) => {
  const shown = (await openTab(user)).filter(({ shown }) => shown);
  expect(shown.map(({ label }) => label)).toEqual(labels);
});

it('fetches the counters when they are older than a tab allows, and after a failure the next time', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  const server = new FakeServer().on('GET /tarvo/mobile/api/v1/admin/employees', {
    data: { indicators: { nb_wo: 3 } },
  });
  const auth = TestBed.inject(AuthProvider);
  const fetchesAfter = async (seconds: number, age: number) => {
    vi.setSystemTime(Date.now() + seconds * 1000);
    const before = server.requests.length;
    await auth.refreshIndicators(age);
    return server.requests.length - before;
  };

  expect(await fetchesAfter(0, 20)).toBe(1);
  expect(auth.indicators.nb_wo).toBe(3);
  expect(await fetchesAfter(15, 20)).toBe(0);
  expect(await fetchesAfter(0, 10)).toBe(1);

  server.on('GET /tarvo/mobile/api/v1/admin/employees', { error: { code: 500, message: 'No' } });
  expect(await fetchesAfter(21, 20)).toBe(1);
  expect(auth.indicators.nb_wo).toBe(3);
  expect(await fetchesAfter(1, 20)).toBe(1);
});
