import { TestBed } from '@angular/core/testing';
import { AuthProvider } from '../../../providers/session/auth-provider';
import type { BasicData } from '../../../providers/records/basic-data';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { FakeServer } from '../../../testing/fake-server';
import { provideOpenPage, renderPage, textOf } from '../../../testing/render-page';
import { ModalWoConfirmPage } from './modal-wo-confirm.page';

const PATH = '/tarvo/mobile/api/v1/maintenance/work_orders/7';
const field = { module: 'wo', type: 'select', required: '0', readonly: 0 } as const;

describe('ModalWoConfirmPage', () => {
  let fake: FakeServer;

  async function show(record: object = {}, config: Record<number, string> = {}) {
    TestBed.configureTestingModule({ providers: [provideOpenPage] });
    fake = new FakeServer().on('PUT ', { updated: '2026-03-01 08:00:00', user: 'Katrin' });
    vi.spyOn(TestBed.inject(DialogProvider), 'presentToast').mockResolvedValue();
    TestBed.inject(BasicDataProvider).basic_data = {
      config: Object.entries(config).map(([id, value]) => ({ id, value })),
      freefields: [
        { ...field, name: 'wo_ff_1', description: 'Shift' },
        { ...field, name: 'wo_ff_2', description: 'Informed', status: 'BD,confirm' },
      ],
    } as Partial<BasicData> as BasicData;
    const confirm = (send: () => Promise<unknown>) =>
      send().then(
        () => true,
        (failure: unknown) => void TestBed.inject(DialogProvider).handle_error(failure),
      );
    const wo = { wo_id: 7, wo_name: 'Leak', wo_ff_1: 'Late', ...record };
    const fixture = renderPage(ModalWoConfirmPage, { ...wo, standing: () => wo, confirm });
    await vi.waitFor(() => expect(fixture.componentInstance.show_fields).toBe(config[26] ?? '0'));
    const close = vi.spyOn(TestBed.inject(Navigation), 'closePage').mockResolvedValue();
    return { fixture, page: fixture.componentInstance, close };
  }

  it.each([
    ['CORR', undefined, ['FAILURE_NOT_FIXED'], ['DOWNTIME', 'PRODUCTION_LOSSES', 'WORK_ORDER_NOT_EXECUTED']],
    ['IMP', '2', ['WORK_ORDER_NOT_EXECUTED', 'DOWNTIME'], ['PRODUCTION_LOSSES', 'FAILURE_NOT_FIXED']],
    ['PREV', '3', ['PRODUCTION_LOSSES'], ['DOWNTIME']],
    ['', '1', ['DOWNTIME', 'PRODUCTION_LOSSES', 'FAILURE_NOT_FIXED'], []],
  ])('%s with setting 26 %s asks for what the site wants', async (type_type, fields, shown, hidden) => {
    const { fixture } = await show({ type_type }, fields ? { 26: fields } : {});
    const text = textOf(fixture);
    for (const part of [...shown, 'Informed']) expect(text).toContain(part);
    for (const part of [...hidden, 'Shift']) expect(text).not.toContain(part);
  });

  it('sends the verdict and closes; a refusal leaves everything as it was', async () => {
    const { page, close } = await show({ wo_downtime: '1:00', wo_prod_losses: '0:30' }, { 26: '2' });
    page.form.value.wo_confirmation = '2';
    fake.on('PUT ', { error: { code: 409, message: 'NO' } });
    const alert = vi.spyOn(TestBed.inject(DialogProvider), 'stdAlert').mockResolvedValue(true);
    await page.confirmWO();
    expect([alert.mock.calls.length, close.mock.calls.length, page.form.changed]).toEqual([1, 0, true]);

    fake.on('PUT ', { updated: '2026-03-01 08:00:00', user: 'Katrin' });
    await page.confirmWO();
    expect(fake.seen(`PUT ${PATH}/confirmation`)[1].body).toEqual({
      wo_confirmation: '2',
      wo_downtime: '1:00',
      wo_prod_losses: '0:30',
    });
    expect(close).toHaveBeenCalledWith(page, true);
  });

  it('asks before what was entered is given up, but not when a picker opens over it', async () => {
    const { page } = await show();
    const ask = vi.spyOn(TestBed.inject(DialogProvider), 'confirmLeave').mockResolvedValue(false);
    // What a stoppage has cost is saved as soon as it is entered.
    await page.setCost({ field: 'wo_downtime', value: '1:00' });
    expect(fake.seen('PATCH ')).toHaveLength(1);
    expect(await page.canLeave('back')).toBe(true);
    page.form.value.wo_confirmation = '1';
    expect([await page.canLeave('forward'), ask.mock.calls.length]).toEqual([true, 0]);
    expect(await page.canLeave('back')).toBe(false);
  });

  it('is signed on the one site that asks for it', async () => {
    const { page } = await show({ wo_confirmation: 3 });
    TestBed.inject(AuthProvider).preferences.user.site_id = '00128';
    const sign = vi.spyOn(TestBed.inject(Navigation), 'openModal').mockResolvedValue(undefined);
    await page.confirmWO();
    expect(fake.requests).toEqual([]);
    sign.mockResolvedValue({ base64: 'data:AA' });
    await page.confirmWO();
    expect(fake.requests.map(({ body }) => body)).toEqual([{ wo_confirmation: '3', data_URI: 'data:AA' }]);
  });
});
