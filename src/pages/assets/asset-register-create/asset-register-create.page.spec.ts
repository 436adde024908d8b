import { TestBed } from '@angular/core/testing';
import { FreefieldRow } from '../../../components/freefields/freefield-row';
import type { BasicData } from '../../../providers/records/basic-data';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { FakeServer } from '../../../testing/fake-server';
import { renderPage } from '../../../testing/render-page';
import { blankAsset } from '../asset';
import { AssetCharacteristics } from './asset-characteristics';
import { AssetRegisterCreatePage } from './asset-register-create.page';

const REGISTER = '/tarvo/mobile/api/v1/assets/register';

describe('AssetRegisterCreatePage', () => {
  let fake: FakeServer;

  beforeEach(() => {
    fake = new FakeServer();
    const dialogCtrl = TestBed.inject(DialogProvider);
    vi.spyOn(dialogCtrl, 'presentToast').mockResolvedValue();
    vi.spyOn(dialogCtrl, 'stdAlert').mockResolvedValue(true);
    vi.spyOn(dialogCtrl, 'handle_error').mockReturnValue();
    vi.spyOn(TestBed.inject(Navigation), 'closePage').mockResolvedValue();
    const field = { module: 'asset_register', name: 'asset_ff_2', description: 'Checked', type: 'datetime' };
    TestBed.inject(BasicDataProvider).basic_data = {
      freefields: [{ ...field, required: '1', readonly: 0 }],
    } as Partial<BasicData> as BasicData;
  });

  const stored = () => ({
    ...blankAsset(),
    ...{ asset_id: 7, asset_code: 'A/B#1', asset_name: 'Conveyor', location_id: 3, asset_ff_2: '2026-01-01T08:00' },
    ...{ asset_longitude: '0', asset_latitude: '0', unknown_member: 'kept' },
  });

  it('sends a new asset once it has all that is required', async () => {
    fake.on(`POST ${REGISTER}`, { data: { id: 70 } });
    const page = renderPage(AssetRegisterCreatePage);
    const form = page.componentInstance;
    Object.assign(form.asset, { asset_code: 'P-9', asset_name: 'Pump' });
    const checked = page.debugElement.query((element) => element.componentInstance instanceof FreefieldRow);
    (checked.componentInstance as FreefieldRow).valueChange.emit('2026-03-01 10:15');
    expect(form.isValid).toBe(false);
    form.setLink(
      { label: 'LOCATION', id: 'location_id', text: 'location', picker: 'ModalSearchLocationPage' },
      { id: 4, code: 'WN', name: 'Nord' },
    );
    expect(form.isValid).toBe(true);
    await form.saveAsset();
    expect(fake.seen('POST /')[0]!.body).toEqual({
      ...{ asset_code: 'P-9', asset_name: 'Pump', asset_nature: 0, location_id: 4, asset_status: 1 },
      ...{ asset_class_id: 0, asset_type_id: 0, criticality_id: 0, function_id: 0, asset_cost_center_id: 0 },
      ...{ supplier_id: '', manufacturer_id: '', asset_model: '', asset_serial_number: '', asset_alternative_code: '' },
      asset_ff_2: '2026-03-01T10:15',
    });
    expect(form.handBack()).toEqual({ kind: 'asset', id: 70, name: 'Pump', isNew: true });
  });

  /** The server's asset, which the form changes, and others meanwhile. */
  function serve(lines: object[] = []) {
    const item = stored();
    const characteristics = lines;
    const bundle = () => structuredClone({ item, characteristics, attachments: [] });
    fake.on(`GET ${REGISTER}`, () => ({ data: bundle() }));
    fake.on('PUT', ({ body }: { body: object }) => {
      Object.assign(item, body);
      return { data: {} };
    });
    return { item, open: () => renderPage(AssetRegisterCreatePage, bundle()) };
  }

  it('leaves alone what others have changed since: a movement, the position', async () => {
    const { item, open } = serve();
    const page = open();
    const form = page.componentInstance;
    await vi.waitFor(() => expect(form.record.busy).toBe(false));
    form.asset.asset_name = 'Belt conveyor';
    const confirmLeave = vi.spyOn(TestBed.inject(DialogProvider), 'confirmLeave').mockResolvedValue(false);
    expect(await form.canLeave('back')).toBe(false);
    Object.assign(item, { location_id: 8, asset_longitude: '9.5' });
    await form.saveAsset();
    const [{ path, body }] = fake.seen('PUT register');
    expect(path).toBe(`${REGISTER}/A__--__B_----_1`);
    expect(body).toMatchObject({
      ...{ asset_name: 'Belt conveyor', location_id: 8, asset_longitude: '9.5', unknown_member: 'kept' },
    });
    confirmLeave.mockClear();
    expect(await form.canLeave('back')).toBe(true);
  });

  it('stays open for what was typed while it was saved', async () => {
    const form = serve().open().componentInstance;
    const close = vi.spyOn(TestBed.inject(Navigation), 'closePage');
    form.asset.asset_name = 'Belt conveyor';
    fake.on('PUT', () => {
      form.asset.asset_alternative_code = 'X-1';
      return { data: {} };
    });
    await form.saveAsset();
    expect(close).not.toHaveBeenCalled();
    await form.saveAsset();
    expect(fake.requests.at(-1)!.body).toMatchObject({ asset_alternative_code: 'X-1' });
    expect(close).toHaveBeenCalledOnce();
  });

  it('saves a characteristic under its own line when its text has changed, and creates its value once', async () => {
    const weight = (value: string | null, line_id: number | null) => ({ name: 'Weight', value, unit: 'kg', line_id });
    const [first, line, last] = [weight('80', 54), weight(null, null), weight('90', 56)];
    const page = serve([first, line, last]).open();
    await vi.waitFor(() => expect(page.componentInstance.record.busy).toBe(false));
    page.detectChanges();
    const found = page.debugElement.query((element) => element.componentInstance instanceof AssetCharacteristics);
    const characteristics = found.componentInstance as AssetCharacteristics;
    const store = ({ body }: { body: { value: string } }) => {
      Object.assign(line, { value: body.value, line_id: 55 });
      return { data: { id: 55 } };
    };
    fake.on('PUT', store).on('POST', store);
    const shown = page.componentInstance.record.value!.characteristics;
    await Promise.all(['', '1', '120', '120'].map((text) => characteristics.saveFF(text, shown[1])));
    await characteristics.saveFF('90', shown[2]);
    const writes = fake.requests.filter(({ method }) => method !== 'GET');
    expect(writes.map(({ method, path }) => `${method} ${path.split('/').pop()}`)).toEqual([
      'POST characteristic',
      'PUT 55',
    ]);
    expect([first.value, line.value]).toEqual(['80', '120']);
  });
});
