import { TestBed } from '@angular/core/testing';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { FakeServer } from '../../../testing/fake-server';
import { renderPage, tap, textOf } from '../../../testing/render-page';
import { ModalSearchEmployeePage } from './modal-search-employee.page';

describe('ModalSearchEmployeePage', () => {
  const employee = { id: 7, code: 'E7', name: 'Farid', spe_id: 2, pic: 1, base64: '', on_line: 0, nb_wo: 3 };

  it("asks for an asset's employees by its code, and keeps the picker open for a look at their work orders", async () => {
    const server = new FakeServer().on('GET /tarvo', { data: { items: [employee] } });
    const close = vi.spyOn(TestBed.inject(Navigation), 'closePage').mockResolvedValue();
    const fixture = renderPage(ModalSearchEmployeePage, { asset_code: 'A/B#1', resp: true, wo_id: 5 });
    await vi.waitFor(() => expect(textOf(fixture)).toContain('E7 Farid'));
    tap(fixture, 'IN_ASSET_SCOPE', 'ion-segment-button');
    fixture.componentInstance.changeSpe(2);
    await vi.waitFor(() => expect(server.requests).toHaveLength(3));
    expect(server.requests[2].path).toBe('/tarvo/mobile/api/v1/assets/register/A__--__B_----_1/employees');
    expect(Object.entries(server.requests[2].query).flat().join(' ')).toBe(
      'p 1 q  workflow  scope asset resp true with_base64 1 wo_id 5 spe_id 2',
    );

    await vi.waitFor(() => expect(textOf(fixture)).toContain('E7 Farid'));
    const modal = vi.spyOn(TestBed.inject(Navigation), 'openModal').mockResolvedValue(undefined);
    tap(fixture, '3', '.row ion-button');
    expect(modal).toHaveBeenCalledWith('ModalEmployeeWorkOrdersPage', { employee });
    expect(close).not.toHaveBeenCalled();
    tap(fixture, 'Farid');
    expect(close).toHaveBeenCalledWith(fixture.componentInstance, { id: 7, code: 'E7', name: 'Farid', spe_id: 2 });
  });

  it('offers the user themself when there is no network', async () => {
    const { preferences } = TestBed.inject(AuthProvider);
    Object.assign(preferences.user, { id: 1, code: 'E1', name: 'Jonas' });
    preferences.speciality.id = 4;
    new FakeServer().on('GET /tarvo', () => Promise.reject(new TypeError('Failed to fetch')));
    const close = vi.spyOn(TestBed.inject(Navigation), 'closePage').mockResolvedValue();
    const fixture = renderPage(ModalSearchEmployeePage);
    await vi.waitFor(() => expect(textOf(fixture)).toContain('NO_NETWORK'));
    tap(fixture, 'SELECT_YOURSELF', 'ion-button');
    expect(close).toHaveBeenCalledWith(fixture.componentInstance, { id: 1, code: 'E1', name: 'Jonas', spe_id: 4 });
  });
});
