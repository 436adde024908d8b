import { TestBed } from '@angular/core/testing';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { FakeServer } from '../../../testing/fake-server';
import { onPage } from '../../../testing/on-page';
import { WoPermitsCreatePage } from './wo-permits-create.page';

const template = (id: number, have_supplier: number) => ({ id, code: `T${id}`, name: '', have_supplier });
const field = { module: 'wo_permit', name: 'permit_ff_1', description: '', type: 'text', required: '1,start' } as const;

describe('WoPermitsCreatePage', () => {
  let server: FakeServer;
  let close: ReturnType<typeof vi.spyOn>;
  let handle_error: ReturnType<typeof vi.spyOn>;

  beforeEach(() => {
    server = new FakeServer();
    const dialogCtrl = TestBed.inject(DialogProvider);
    close = vi.spyOn(TestBed.inject(Navigation), 'closePage').mockResolvedValue();
    handle_error = vi.spyOn(dialogCtrl, 'handle_error').mockReturnValue();
    vi.spyOn(dialogCtrl, 'stdConfirm').mockResolvedValue(true);
    vi.spyOn(dialogCtrl, 'stdAlert').mockResolvedValue(true);
    vi.spyOn(TestBed.inject(BasicDataProvider), 'getFreefields').mockReturnValue([{ ...field, readonly: 0 }]);
  });

  it('asks for the supplier that a template wants, and keeps the form when the server refuses', async () => {
    const page = onPage({ wo_id: 4, wo_name: 'Burner' }, () => new WoPermitsCreatePage());
    expect([page.isComplete, page.record.value!.changed]).toEqual([false, false]);
    page.setTemplate(template(3, 1));
    expect(page.isComplete).toBe(false);
    page.setSupplier({ id: 8, code: 'S8', name: '' });
    page.setTemplate(template(2, 0));
    server.on('POST', { error: { code: 403, message: 'No' } });
    await page.savePermit();
    expect([handle_error.mock.calls.length, close.mock.calls.length, page.record.value!.changed]).toEqual([1, 0, true]);
    server.on('POST', { data: {} });
    await page.savePermit();
    expect(server.requests[1].body).toEqual({ wp_id: 2, wo_id: 4, permit_supplier_id: 8, permit_ff_1: null });
    expect([close.mock.calls.length, page.record.canLeave('back')]).toEqual([1, true]);
  });

  it('stays open for what was typed while it was being made, and makes no second permit of it', async () => {
    const page = onPage({ wo_id: 4, wo_name: 'Burner' }, () => new WoPermitsCreatePage());
    page.setTemplate(template(2, 0));
    const item = { permit_id: 7, permit_status: 0, permit_wp_id: 2, wo_id: 4, permit_wp_next_sequence: 1 };
    server.on('GET', { data: { items: [] } }).on('GET /tarvo/mobile/api/v1/maintenance/permits/7', { data: { item } });
    server.on('PUT', {}).on('POST', () => {
      page.record.value!.value['permit_ff_1'] = 'Hose';
      return { data: { id: 7 } };
    });
    await page.savePermit();
    expect(close).not.toHaveBeenCalled();
    await page.savePermit();
    expect(server.seen('POST /permits')).toHaveLength(1);
    expect(server.seen('PUT /permits/7')[0].body).toMatchObject({ wp_id: 2, permit_ff_1: 'Hose' });
    expect(close).toHaveBeenCalledTimes(1);
  });

  it('never makes a new permit of one that did not load, takes back no signature, and saves no cancelled one', async () => {
    server.on('GET', { error: { code: 500, message: 'No' } });
    const page = onPage({ permit_id: 7 }, () => new WoPermitsCreatePage());
    await vi.waitFor(() => expect(page.record.failure).toBe('No'));
    await page.savePermit();
    expect(server.requests).toHaveLength(1);

    const item = { permit_id: 7, permit_status: 5, permit_wp_id: 2, wo_id: 4, permit_wp_next_sequence: 1 };
    server.on('GET', () => ({ data: { item } })).on('PUT', {});
    await page.record.load();
    // Somebody signs while the form is open.
    item.permit_wp_next_sequence = 2;
    await page.savePermit();
    expect(server.seen('PUT /permits/7')[0].body).toMatchObject({ wp_id: 2, permit_wp_next_sequence: 2 });
    server.on('PATCH', () => {
      item.permit_status = 9;
      throw new TypeError('Failed to fetch');
    });
    await page.cancelPermit();
    await page.savePermit();
    expect([server.seen('PUT /permits/7').length, page.isOpen, page.record.canLeave('back')]).toEqual([1, false, true]);
  });
});
