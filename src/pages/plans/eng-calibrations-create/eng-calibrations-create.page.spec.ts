import { ComponentFixture, TestBed } from '@angular/core/testing';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { Draft } from '../../../providers/draft';
import { FakeServer, SeenRequest } from '../../../testing/fake-server';
import { renderPage, textOf } from '../../../testing/render-page';
import type { CalibrationRecord } from '../calibration';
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

const lost = () => Promise.reject(new TypeError('Failed to fetch'));
const refused = () => new Response('{"error":{"code":409,"message":"No"}}', { status: 409 });

describe('EngCalibrationsCreatePage', () => {
  let server: FakeServer;
  let stored: { item: Record<string, unknown>; details: ReturnType<typeof record>[]; attachments: object[] };
  let fixture: ComponentFixture<EngCalibrationsCreatePage>;
  let page: EngCalibrationsCreatePage;
  const report = vi.fn();
  const alert = vi.fn();
  const openModal = vi.fn();

  beforeEach(async () => {
    for (const mock of [report, alert, openModal]) mock.mockReset();
    const dialogCtrl = TestBed.inject(DialogProvider);
    vi.spyOn(dialogCtrl, 'handle_error').mockImplementation(report);
    vi.spyOn(dialogCtrl, 'stdAlert').mockImplementation(alert);
    vi.spyOn(dialogCtrl, 'stdConfirm').mockResolvedValue(true);
    vi.spyOn(dialogCtrl, 'presentToast').mockResolvedValue();
    vi.spyOn(TestBed.inject(Navigation), 'openModal').mockImplementation(openModal);
    stored = { item: { ...item }, details: [record(1, 1.1), record(2, 1.2), record(3, 1.3)], attachments: [] };
    server = new FakeServer()
      .on(`GET ${PATH}`, () => ({ data: stored }))
      .on(`PUT ${PATH}`, ({ body }: SeenRequest) => {
        stored = { ...stored, item: body as typeof item };
        return {};
      })
      .on(`DELETE ${PATH}`, () => {
        stored = { ...stored, item: { ...stored.item, calibration_status: 8 } };
        return {};
      });
    fixture = renderPage(EngCalibrationsCreatePage, { id: 5 });
    page = fixture.componentInstance;
    await vi.waitFor(() => expect(textOf(fixture)).toContain('CALIBRATION_P.ADD_RECORDS'));
  });

  const form = () => page.form;
  const readings = () => page.record.value!.details.map(({ record_value_read }) => record_value_read);

  it('keeps the edits when the server refuses to cancel it, and sends them with the next try', async () => {
    form().value.calibration_remarks = 'Scratched';
    server.on(`PUT ${PATH}`, refused);
    await page.decline();
    expect([form().value.calibration_status, form().changed, report.mock.calls.length]).toEqual(['0', true, 1]);
    expect(textOf(fixture)).toContain('SAVE');

    server.on(`PUT ${PATH}`, ({ body }: SeenRequest) => {
      stored = { ...stored, item: body as typeof item };
      return lost();
    });
    await page.decline();
    expect(stored.item).toEqual({ ...item, calibration_remarks: 'Scratched', calibration_status: 9 });
    expect([form().changed, report.mock.calls.length]).toEqual([false, 1]);
    expect(textOf(fixture)).not.toMatch(/SAVE|ADD_RECORDS|CALIBRATION_P.ARCHIVE/);
  });

  it('takes what was typed into the archive, and stays open when that is refused', async () => {
    form().value.calibration_certificate_number = 'K-77';
    server.on(`PUT ${PATH}`, refused);
    await page.archive();
    expect([stored.item['calibration_status'], form().value.calibration_certificate_number]).toEqual(['0', 'K-77']);

    server.on(`PUT ${PATH}`, ({ body }: SeenRequest) => {
      stored = { ...stored, item: body as typeof item };
      return {};
    });
    await page.archive();
    expect(stored.item).toEqual({ ...item, calibration_certificate_number: 'K-77', calibration_status: 8 });
    expect([textOf(fixture).includes('K-77'), form().changed]).toEqual([true, false]);
  });

  it('is not closed with results that the user has not seen, and a save leaves them alone', async () => {
    stored = { ...stored, item: { ...item, calibration_result: 2 } };
    form().value.calibration_remarks = 'Scratched';
    await page.archive();
    expect(alert).toHaveBeenCalledExactlyOnceWith('ALERT', 'CHANGED_MEANWHILE', 'CLOSE');
    expect([stored.item['calibration_status'], form().value.calibration_result]).toEqual(['0', 2]);

    stored = { ...stored, item: { ...item, calibration_result: 1 } };
    await page.saveItem();
    expect(stored.item).toEqual({ ...item, calibration_result: 1, calibration_remarks: 'Scratched' });
    await page.archive();
    expect([alert.mock.calls.length, stored.item['calibration_status']]).toEqual([1, 8]);
  });

  it('has the same measurements as the server, whatever became of the answers', async () => {
    server.on(`DELETE ${PATH}/records/1`, () => {
      stored = { ...stored, details: stored.details.slice(1) };
      return lost();
    });
    await page.measurements.delete(page.record.value!.details[0]);
    expect([readings(), report.mock.calls.length]).toEqual([[1.2, 1.3], 0]);

    const enter =
      (value: number) =>
      async (_: string, { detail }: { detail: Draft<CalibrationRecord> }) => {
        detail.value.record_value_read = value;
        return true;
      };
    openModal.mockImplementation(enter(7));
    server.on(`POST ${PATH}/records`, lost);
    await page.measurements.add();
    expect([page.measurements.hasUnsaved, report.mock.calls.length]).toEqual([true, 1]);
    // It has arrived after all, and the list has been read since.
    stored = { ...stored, details: [...stored.details, { ...record(9, 7), record_value_applied: null as never }] };
    await page.record.load();
    // What is entered next is another one.
    openModal.mockImplementation(enter(8));
    server.on(`POST ${PATH}/records`, () => {
      stored = { ...stored, details: [...stored.details, record(10, 8)] };
      return {};
    });
    await page.measurements.add();
    await vi.waitFor(() => expect(readings()).toEqual([1.2, 1.3, 7, 8]));
    expect(server.seen('PUT /records')).toEqual([]);
    expect(page.measurements.hasUnsaved).toBe(false);
  });

  it('keeps a measurement that was not sent: asks before it is dropped, and takes it into the archive', async () => {
    const ask = vi.spyOn(TestBed.inject(DialogProvider), 'confirmLeave').mockResolvedValue(false);
    openModal.mockResolvedValue(true);
    server.on(`POST ${PATH}/records`, refused);
    await page.measurements.add();
    expect([await page.canLeave('back'), ask.mock.calls.length]).toEqual([false, 1]);
    await page.archive();
    expect([stored.item['calibration_status'], report.mock.calls.length]).toEqual(['0', 2]);
    openModal.mockResolvedValue(undefined);
    await page.measurements.add();
    expect(await page.canLeave('back')).toBe(true);

    openModal.mockResolvedValue(true);
    await page.measurements.add();
    server.on(`POST ${PATH}/records`, () => {
      stored = { ...stored, details: [...stored.details, record(4, 1.4)] };
      return {};
    });
    await page.archive();
    expect([readings(), stored.item['calibration_status']]).toEqual([[1.1, 1.2, 1.3, 1.4], 8]);
    // Nobody leaves.
    expect(ask).toHaveBeenCalledOnce();
  });
});
