import { TestBed } from '@angular/core/testing';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { FakeServer } from '../../../testing/fake-server';
import { renderPage } from '../../../testing/render-page';
import { WoExecuteSparePartPage } from './wo-execute-spare-part.page';

const PATH = 'POST /tarvo/mobile/api/v1/maintenance/work_orders/7/spare_parts/';
const pick = {
  ...{ id: 5, code: 'HY-1', name: 'Hose', specification: 'DN 12' },
  ...{ storage_bin: 'A-1', current_quantity: 9, unit: 'pc' },
};

function open(line: object) {
  const params = { wo_id: 7, asset_code: 'P-1', ...line };
  const navigation = TestBed.inject(Navigation);
  vi.spyOn(navigation, 'isFirst').mockReturnValue(true);
  vi.spyOn(navigation, 'isInModal').mockReturnValue(true);
  const openModal = vi.spyOn(navigation, 'openModal').mockResolvedValue(pick);
  const close = vi.spyOn(navigation, 'closePage').mockResolvedValue();
  const page = renderPage(WoExecuteSparePartPage, params).componentInstance;
  return { params, page, openModal, close };
}

describe('WoExecuteSparePartPage', () => {
  it('asks for the part of a new line first, and hands it back when the server has it', async () => {
    const fake = new FakeServer().on(PATH, { data: { rowCount: 0 } });
    const alert = vi.spyOn(TestBed.inject(DialogProvider), 'stdAlert').mockResolvedValue(true);
    const { page, openModal, close } = open({ sp_code: '' });
    page.ionViewDidEnter();
    page.ionViewDidEnter();
    await vi.waitFor(() => expect(page.line).toMatchObject({ sp_code: 'HY-1', wo_sp_planned_quantity: 1 }));
    expect(openModal.mock.calls).toEqual([['ModalSearchSparePartPage', { asset_code: 'P-1' }]]);

    await page.saveSP();
    expect(alert).toHaveBeenCalledWith('ALERT', 'DATA_NOT_UPDATED', 'CLOSE');
    expect(close).not.toHaveBeenCalled();

    fake.on(PATH, { data: { rowCount: 1, id: 57 } });
    await page.saveSP();
    expect(fake.requests.at(-1)?.body).toEqual({ sp_id: 5, wo_sp_planned_quantity: 1 });
    expect(close.mock.lastCall?.[1]).toMatchObject({ wo_spare_part_id: 57, sp_code: 'HY-1', issued_qty: 0 });
  });

  it('finds a line whose answer was lost, and takes no older one for it', async () => {
    const equal = { sp_id: 5, wo_sp_planned_quantity: 1, wo_sp_remarks: '' };
    const spare_parts = [{ ...equal, wo_spare_part_id: 56 }];
    const fake = new FakeServer()
      .on('GET /tarvo/mobile/api/v1/maintenance/work_orders/7', () => ({ spare_parts: [...spare_parts] }))
      .on(PATH, () => Promise.reject(new TypeError('Failed to fetch')));
    const { page, close } = open({ ...equal, sp_code: 'HY-1' });
    await page.saveSP();
    expect(close).not.toHaveBeenCalled();
    spare_parts.push({ ...equal, wo_spare_part_id: 57 });
    await page.saveSP();
    expect(close.mock.lastCall?.[1]).toMatchObject({ wo_spare_part_id: 57 });
    expect(fake.seen(PATH)).toHaveLength(1);
  });

  it('changes a line only for itself until it is saved, and keeps its quantity for another part', async () => {
    const { params, page, openModal } = open({ wo_spare_part_id: 3, sp_code: 'X', wo_sp_planned_quantity: 4 });
    page.ionViewDidEnter();
    expect(openModal).not.toHaveBeenCalled();
    await page.openModalSearchSP();
    expect(page.line).toMatchObject({ sp_code: 'HY-1', wo_sp_planned_quantity: 4 });
    expect(params).toMatchObject({ sp_code: 'X' });
  });
});
