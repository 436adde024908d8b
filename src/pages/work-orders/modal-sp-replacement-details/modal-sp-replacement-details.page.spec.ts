import { TestBed } from '@angular/core/testing';
import { Navigation } from '../../../providers/navigation/navigation';
import { FakeServer } from '../../../testing/fake-server';
import { renderPage } from '../../../testing/render-page';
import { ModalSpReplacementDetailsPage } from './modal-sp-replacement-details.page';

const A = '/tarvo/api/v1/assets/register';
const subject = { wo_id: 7, asset_id: 3, asset_code: 'A/B#1', asset_name: 'Belt', sp_id: 5, sp_code: 'HY-1' };
const record = { replacement_sp_id: 9, asset_id: 3, asset_code: 'P&1', asset_name: 'Pump' };

function open(params: object) {
  vi.stubEnv('TZ', 'Europe/Berlin');
  vi.useFakeTimers({ now: new Date('2026-01-15T09:30:20+01:00'), toFake: ['Date'] });
  const fake = new FakeServer().on('', { data: { items: [] } });
  const navigation = TestBed.inject(Navigation);
  vi.spyOn(navigation, 'isFirst').mockReturnValue(false);
  vi.spyOn(navigation, 'isInModal').mockReturnValue(true);
  vi.spyOn(navigation, 'closePage').mockResolvedValue();
  const page = renderPage(ModalSpReplacementDetailsPage, params).componentInstance;
  return { fake, page };
}

afterAll(() => void vi.unstubAllEnvs());

it('records a replacement at its asset, at this moment', async () => {
  const { fake, page } = open(subject);
  expect(page.canLeave('back')).toBe(true);
  await page.saveItem();
  const [{ path, body }] = fake.seen('POST /sp_replacement');
  expect(path).toBe(`${A}/A__--__B_----_1/sp_replacement`);
  expect(body).toEqual({ ...subject, replacement_sp_wo_id: 7, replacement_sp_time: '2026-01-15T09:30:20+01:00' });
});

it.each([
  ['2025-07-01 08:00:00', '2025-07-01T08:00:00+02:00'],
  ['0000-00-00 00:00:00', undefined],
])('sends the time %s of a record as %s', async (replacement_sp_time, sent) => {
  const { fake, page } = open({ ...record, replacement_sp_time });
  await page.saveItem();
  const [{ path, body }] = fake.seen('PUT /sp_replacement');
  expect(path).toBe(`${A}/P%261/sp_replacement/9`);
  expect((body as typeof record & { replacement_sp_time?: string }).replacement_sp_time).toBe(sent);
});
