import { TestBed } from '@angular/core/testing';
import { DialogProvider } from '../../providers/dialog-provider';
import { Navigation } from '../../providers/navigation/navigation';
import { FakeServer } from '../../testing/fake-server';
import { renderPage } from '../../testing/render-page';
import { FreeTable, FreetableRow } from './free-table';
import { FreeTableForm } from './free-table-form';
import { FreeTableScreen } from './free-table-screen';

describe('FreeTable', () => {
  it.each([
    ['/tarvo/api/v1/maintenance/work_orders', 'wo_ft2', 'wo_ft2_id'],
    ['/tarvo/api/v1/assets/register', 'asset_register_ft1', 'asset_ft1_id'],
  ])('shows what the server of %s/… has taken, row by row', async (records, name, id) => {
    const path = (segment: number) => `${records}/${segment}/freetables/${name}`;
    const refused = { error: { code: 400, message: 'NO' } };
    const fake = new FakeServer().on(`GET ${path(7)}`, { data: { fields: [], items: [{ [id]: 5, a: 'old' }] } });
    const table = TestBed.runInInjectionContext(() => new FreeTable(records, 7, name));
    await table.load();

    fake.on(`POST ${path(7)}`, { data: { id: 6 } });
    await table.save({ a: 'new' });
    expect(table.items).toEqual([
      { [id]: 6, a: 'new' },
      { [id]: 5, a: 'old' },
    ]);
    expect(fake.seen(`POST ${records}`)[0].body).toEqual({ a: 'new' });

    // The row's own id stands in the path.
    fake.on(`PUT ${path(6)}`, refused);
    await expect(table.save({ ...table.items[0], a: 'changed' })).rejects.toThrow('NO');
    expect(table.items[0]['a']).toBe('new');
    fake.on(`PUT ${path(6)}`, { data: {} });
    await table.save({ ...table.items[0], a: 'changed' });
    expect(table.items.map(({ a }) => a)).toEqual(['changed', 'old']);
  });

  it('deletes each confirmed row, also while another one is on its way or when its answer is lost', async () => {
    const path = '/assets/7/freetables/asset_register_ft1';
    let items = [1, 2, 3].map((id) => ({ asset_ft1_id: id, a: `Row ${id}` }));
    const letGo: (() => void)[] = [];
    new FakeServer()
      .on(`GET ${path}`, () => ({ data: { fields: [{ field_name: 'a', field_description: 'A' }], items } }))
      .on('DELETE /assets', async ({ path }: { path: string }) => {
        await new Promise<void>((resolve) => letGo.push(resolve));
        items = items.filter(({ asset_ft1_id }) => !path.startsWith(`/assets/${asset_ft1_id}/`));
        if (letGo.length === 2) throw new TypeError('Failed to fetch');
        return {};
      });
    const dialogs = TestBed.inject(DialogProvider);
    const confirm = vi.spyOn(dialogs, 'stdConfirm').mockResolvedValue(true);
    const toast = vi.spyOn(dialogs, 'presentToast').mockResolvedValue();
    const screen = TestBed.createComponent(FreeTableScreen);
    const table = TestBed.runInInjectionContext(() => new FreeTable('/assets', 7, 'asset_register_ft1'));
    for (const [name, value] of Object.entries({ table, heading: '', form: 'AssetRegisterFreetableFormPage' }))
      screen.componentRef.setInput(name, value);
    screen.detectChanges();
    await vi.waitFor(() => expect(table.items).toHaveLength(3));
    const deletions = [];
    for (const row of table.items.slice(0, 2)) {
      deletions.push(screen.componentInstance.deleteLines(row));
      await vi.waitFor(() => expect(confirm).toHaveBeenCalledTimes(deletions.length));
    }
    for (const at of [0, 1]) {
      await vi.waitFor(() => expect(letGo).toHaveLength(at + 1));
      letGo[at]();
    }
    await Promise.all(deletions);
    expect(table.items).toEqual([{ asset_ft1_id: 3, a: 'Row 3' }]);
    expect(toast.mock.calls).toEqual([['SUCCESSFULLY_DELETED'], ['SUCCESSFULLY_DELETED']]);
  });

  it.each([
    ['a new row', {}],
    ['a stored one', { asset_ft1_id: 5, a: 'grease' }],
  ])('keeps the form of %s open for what is typed while it is saved', async (_, row) => {
    const path = '/assets/7/freetables/asset_register_ft1';
    let items: FreetableRow[] = [{ asset_ft1_id: 5, a: 'grease' }];
    const table = TestBed.runInInjectionContext(() => new FreeTable('/assets', 7, 'asset_register_ft1'));
    const close = vi.spyOn(TestBed.inject(Navigation), 'closePage').mockResolvedValue();
    vi.spyOn(TestBed.inject(DialogProvider), 'presentToast').mockResolvedValue();
    const typed: FreetableRow = { ...row };
    const store = ({ body }: { body: FreetableRow }) => {
      items = [{ ...body, asset_ft1_id: 5 }];
      form['row'].value['a'] = 'oil, 20 ml';
      return { data: { id: 5 } };
    };
    new FakeServer()
      .on(`GET ${path}`, () => ({ data: { fields: [], items } }))
      .on(`POST ${path}`, store)
      .on('PUT /assets/5', store);
    const form = renderPage(FreeTableForm, { table, row: typed, title: '' }).componentInstance;
    form['row'].value['a'] = 'oil';
    await form.saveItem();
    expect([items[0]['a'], close.mock.calls.length]).toEqual(['oil', 0]);
    await form.saveItem();
    expect([items[0]['a'], close.mock.calls.length]).toEqual(['oil, 20 ml', 1]);
  });

  it('adds a row once, however often its answer is lost', async () => {
    const path = '/assets/7/freetables/asset_register_ft1';
    const items = [{ asset_ft1_id: 5, a: '1' }];
    const read = () => ({ data: { fields: [], items: [...items] } });
    const gone = () => Promise.reject(new TypeError('Failed to fetch'));
    const fake = new FakeServer()
      .on(`GET ${path}`, read)
      .on(`POST ${path}`, ({ body }: { body: { a: unknown } }) => {
        items.push({ asset_ft1_id: 6, a: String(body.a) });
        fake.on(`GET ${path}`, gone);
        return gone();
      })
      .on('PUT /assets/6', { data: {} });
    const table = TestBed.runInInjectionContext(() => new FreeTable('/assets', 7, 'asset_register_ft1'));
    await table.load();
    const row: FreetableRow = { asset_ft1_id: null, a: 1 };
    await expect(table.save(row)).rejects.toThrow();
    fake.on(`GET ${path}`, read);
    row['a'] = 2;
    await table.save(row);
    expect(table.items).toEqual([
      { asset_ft1_id: 5, a: '1' },
      { asset_ft1_id: 6, a: 2 },
    ]);
    expect(fake.seen('POST /assets')).toHaveLength(1);
  });
});
