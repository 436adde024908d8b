import { TestBed } from '@angular/core/testing';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { FakeServer } from '../../../testing/fake-server';
import { renderPage, tap, textOf } from '../../../testing/render-page';
import { AssetRegisterMovementPage } from './asset-register-movement.page';

const PATH = '/tarvo/api/v1/assets/register/A__--__B_----_1/movements';
const stored = {
  // In another order than the form has for a new one.
  location_id: 1,
  movement_id: 9,
  movement_status: 0,
  movement_creator: 'E1 Ann',
  movement_time: '2026-01-15 08:30:00',
  from_location: 'L1 Hall',
  to_location: 'L2 Yard',
  movement_to_location_id: 2,
  submitted_to: 'E2 Bob',
  movement_submitted_to_employee_id: 102,
  movement_remarks: '',
};

describe('AssetRegisterMovementPage', () => {
  let fake: FakeServer;

  beforeEach(() => {
    vi.stubEnv('TZ', 'Europe/Berlin');
    fake = new FakeServer().on(`GET ${PATH}`, { data: { item: null } });
    const dialogs = TestBed.inject(DialogProvider);
    vi.spyOn(dialogs, 'presentToast').mockResolvedValue();
    vi.spyOn(dialogs, 'errorAlert').mockReturnValue();
  });
  afterEach(() => vi.unstubAllEnvs());

  async function open(...workflows: number[]) {
    vi.spyOn(TestBed.inject(AuthProvider), 'getWorkflow').mockImplementation((number) =>
      workflows.includes(number) ? 1 : 0,
    );
    const fixture = renderPage(AssetRegisterMovementPage, { asset_code: 'A/B#1', location: 'L1 Hall' });
    const page = fixture.componentInstance;
    await vi.waitFor(() => expect(page.record.busy).toBe(false));
    fixture.detectChanges();
    const buttons = () => {
      fixture.detectChanges();
      const all = (fixture.nativeElement as HTMLElement).querySelectorAll<HTMLIonButtonElement>(
        'ion-footer ion-button',
      );
      return [...all].map(({ textContent, disabled }) => textContent.trim() + (disabled ? ' off' : ''));
    };
    return { fixture, page, buttons };
  }

  it.each([
    { workflows: [20], item: null, offers: [] },
    { workflows: [19], item: null, offers: ['CANCEL', 'SAVE off'] },
    { workflows: [19], item: stored, offers: ['CANCEL', 'SAVE'] },
    { workflows: [20], item: stored, offers: ['DECLINE', 'ACCEPT'] },
    { workflows: [19, 20], item: { ...stored, movement_status: '6' }, offers: [] },
  ])('offers $offers to the workflows $workflows', async ({ workflows, item, offers }) => {
    fake.on(`GET ${PATH}`, { data: { item } });
    expect((await open(...workflows)).buttons()).toEqual(offers);
  });

  it('submits a new movement, and sends it whole from then on', async () => {
    const { fixture, page, buttons } = await open(19);
    const movement = page.record.value!;
    const item = movement.value;
    expect(textOf(fixture)).toContain('L1 Hall');
    Object.assign(item, { movement_time: '2026-07-01T06:00:00.000', movement_to_location_id: 2 });
    expect(buttons()).toEqual(['CANCEL', 'SAVE off']);
    item.movement_submitted_to_employee_id = 102;

    fake
      .on(`POST ${PATH}`, () => {
        fake.on(`GET ${PATH}`, { data: { item: { ...stored, from_location: 'L1 Hall' } } });
        return { data: { id: 9, user: 'E1 Ann' } };
      })
      .on(`PUT ${PATH}/9`, { data: {} });
    tap(fixture, 'SAVE', 'ion-footer ion-button');
    await vi.waitFor(() => expect(textOf(fixture)).toContain('E1 Ann'));
    await vi.waitFor(() => expect(page.record.busy).toBe(false));
    expect(fake.seen(`POST ${PATH}`)[0].body).toEqual({
      movement_time: '2026-07-01T06:00:00+02:00',
      movement_to_location_id: 2,
      movement_submitted_to_employee_id: 102,
      movement_remarks: '',
    });
    await page.saveItem(movement);
    expect(fake.seen(`PUT ${PATH}`)[0].body).toMatchObject({ movement_id: 9, from_location: 'L1 Hall' });
    // What is saved is no change, also where the server writes it in its own way.
    item.movement_remarks = 'soon ';
    fake.on(`PUT ${PATH}/9`, () => {
      fake.on(`GET ${PATH}`, { data: { item: { ...stored, movement_remarks: 'soon' } } });
      return { data: {} };
    });
    await page.saveItem(movement);
    expect(movement.changed).toBe(false);
  });

  it('asks for one movement, however often its answer is lost', async () => {
    const { page } = await open(19);
    const movement = page.record.value!;
    const item = movement.value;
    item.movement_to_location_id = 2;
    fake.on(`POST ${PATH}`, () => Promise.reject(new TypeError('Failed to fetch')));
    await page.saveItem(movement);
    fake.on(`GET ${PATH}`, { data: { item: stored } }).on(`PUT ${PATH}/9`, { data: {} });
    item.movement_remarks = 'soon';
    await page.saveItem(movement);
    expect(fake.seen(`POST ${PATH}`)).toHaveLength(1);
    expect(fake.seen(`PUT ${PATH}`)[0].body).toMatchObject({ movement_id: 9, movement_remarks: 'soon' });
  });

  it('is judged only when the server has agreed; its time keeps the clock and the offset of its day', async () => {
    fake.on(`GET ${PATH}`, { data: { item: stored } }).on(`PUT ${PATH}/9`, { error: { code: 409, message: 'NO' } });
    const { fixture, buttons } = await open(20);
    tap(fixture, 'ACCEPT', 'ion-button');
    await vi.waitFor(() => expect(fake.seen(`PUT ${PATH}`)).toHaveLength(1));
    expect(fake.seen(`PUT ${PATH}`)[0].body).toMatchObject({
      movement_status: 6,
      movement_time: '2026-01-15T08:30:00+01:00',
      location_id: 1,
    });
    await vi.waitFor(() => expect(buttons()).toEqual(['DECLINE', 'ACCEPT']));
    // The server tells only of what waits; here it does so in the lost answer's place.
    fake.on(`PUT ${PATH}/9`, () => {
      fake.on(`GET ${PATH}`, { data: { item: null } });
      throw new TypeError('Failed to fetch');
    });
    tap(fixture, 'DECLINE', 'ion-button');
    await vi.waitFor(() => expect(buttons()).toEqual([]));
    expect(textOf(fixture)).toContain('L2 Yard');
    expect(TestBed.inject(DialogProvider).errorAlert).toHaveBeenCalledOnce();
  });

  it('is never accepted for a place that the user has not seen', async () => {
    fake.on(`GET ${PATH}`, { data: { item: stored } });
    const { fixture, page, buttons } = await open(20);
    const said = vi.spyOn(TestBed.inject(DialogProvider), 'stdAlert').mockResolvedValue(true);
    fake.on(`GET ${PATH}`, { data: { item: { ...stored, to_location: 'L3 Roof', movement_to_location_id: 3 } } });
    tap(fixture, 'ACCEPT', 'ion-button');
    await vi.waitFor(() => expect(said.mock.lastCall?.[1]).toBe('CHANGED_MEANWHILE'));
    await vi.waitFor(() => expect(page.record.isChanging).toBe(false));
    expect([textOf(fixture).includes('L3 Roof'), fake.seen(`PUT ${PATH}`)]).toEqual([true, []]);
    expect(buttons()).toEqual(['DECLINE', 'ACCEPT']);
  });

  it('offers nothing to save when it could not be loaded', async () => {
    fake.on(`GET ${PATH}`, { error: { code: 500, message: 'DOWN' } });
    const { fixture, buttons } = await open(19, 20);
    expect([buttons(), textOf(fixture).includes('RETRY')]).toEqual([[], true]);
  });
});
