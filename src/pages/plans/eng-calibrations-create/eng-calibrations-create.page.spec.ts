import { TestBed } from '@angular/core/testing';
import { ComponentFixture } from '@angular/core/testing';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { FakeServer } from '../../../testing/fake-server';
import { renderPage, textOf } from '../../../testing/render-page';
import { EngCalibrationsCreatePage } from './eng-calibrations-create.page';

const PATH = '/tarvo/api/v1/assets/calibrations/5';
const record = (record_id: number, record_value_read: number) => ({
  ...{ record_id, record_value_applied: 1, record_value_read, record_range_min: null, record_range_max: null },
});
const item = {
  calibration_id: 5,
  calibration_status: '0',
  calibration_result: null,
  calibration_unit: 'bar',
  calibration_sent_date: '0000-00-00',
  calibration_remarks: '',
  calibration_creator: 'Jo',
};

describe('EngCalibrationsCreatePage', () => {
  let server: FakeServer;
  let fixture: ComponentFixture<EngCalibrationsCreatePage>;
  let page: EngCalibrationsCreatePage;
  const report = vi.fn();
  const openModal = vi.fn();

  beforeEach(async () => {
    report.mockReset();
    openModal.mockReset();
    const dialogCtrl = TestBed.inject(DialogProvider);
    vi.spyOn(dialogCtrl, 'handle_error').mockImplementation(report);
    vi.spyOn(dialogCtrl, 'stdConfirm').mockResolvedValue(true);
    vi.spyOn(dialogCtrl, 'presentToast').mockResolvedValue();
    vi.spyOn(TestBed.inject(Navigation), 'openModal').mockImplementation(openModal);
    const details = [record(1, 1.1), record(2, 1.2), record(3, 1.3)];
    server = new FakeServer().on(`GET ${PATH}`, { data: { item, details, attachments: [] } });
    fixture = renderPage(EngCalibrationsCreatePage, { id: 5 });
    page = fixture.componentInstance;
    await vi.waitFor(() => expect(textOf(fixture)).toContain('CALIBRATION_P.ADD_RECORDS'));
  });

  const form = () => page.record.value!.item;
  const readings = () => page.record.value!.details.map(({ record_value_read }) => record_value_read);

  it('keeps the edits when the server refuses to cancel it, and sends them with the next try', async () => {
    form().value.calibration_remarks = 'Scratched';
    server.on(`PUT ${PATH}`, new Response('{"error":{"code":409,"message":"No"}}', { status: 409 }));
    await page.decline(form());
    expect([form().value.calibration_status, form().changed, report.mock.calls.length]).toEqual(['0', true, 1]);
    expect(textOf(fixture)).toContain('SAVE');

    server.on(`PUT ${PATH}`, {});
    await page.decline(form());
    const sent = { ...item, calibration_remarks: 'Scratched', calibration_status: 9 };
    expect(server.seen('PUT /5').at(-1)?.body).toEqual(sent);
    expect(form().changed).toBe(false);
    expect(textOf(fixture)).not.toMatch(/SAVE|ADD_RECORDS|CALIBRATION_P.ARCHIVE/);
  });

  it.each([false, true])('goes into the archive without what was not saved (%s)', async (isChanged) => {
    if (isChanged) form().value.calibration_remarks = 'Scratched';
    server.on(`DELETE ${PATH}`, {});
    await page.archive(form());
    expect([form().value.calibration_status, form().changed]).toEqual([8, isChanged]);
  });

  it('has the same measurements as the server after quick changes', async () => {
    const measurements = fixture.debugElement.query(({ name }) => name === 'calibration-records').componentInstance;
    const [first, second] = page.record.value!.details;
    server.on('DELETE', { data: { rowCount: 1 } });
    await Promise.all([measurements.deleteDetails(first), measurements.deleteDetails(first)]);
    await measurements.deleteDetails(second);
    expect(readings()).toEqual([1.3]);

    openModal.mockResolvedValue(record(0, 7));
    server.on('POST', () => Promise.reject(new TypeError('Failed to fetch')));
    await measurements.addDetails();
    server.on(`GET ${PATH}`, { data: { item, details: [record(3, 1.3), record(9, 7)] } });
    await measurements.addDetails();
    expect([readings(), server.seen('POST /records').length]).toEqual([[1.3, 7], 1]);
    expect(openModal.mock.calls[1][1]).toMatchObject({ record_value_read: 7, calibration_unit: 'bar' });
  });
});
