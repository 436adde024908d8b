import { FakeServer } from '../../../testing/fake-server';
import { renderPage, tap, textOf } from '../../../testing/render-page';
import { ModalAssetTypePage } from './modal-asset-type.page';

const TYPES = 'GET /tarvo/api/v1/admin/asset_types';

describe('ModalAssetTypePage', () => {
  it('never takes a failed load for a class without types, and asks again', async () => {
    const fake = new FakeServer().on(TYPES, { error: { code: 500, message: 'DOWN' } });
    const page = renderPage(ModalAssetTypePage, { class_id: 3 });
    await vi.waitFor(() => expect(textOf(page)).toContain('DOWN'));
    expect(textOf(page)).not.toContain('NO_ENTRIES');
    fake.on(TYPES, { data: { items: [] } });
    tap(page, 'RETRY', 'ion-button');
    await vi.waitFor(() => expect(textOf(page)).toContain('NO_ENTRIES'));
  });

  it('asks for a class first when a new asset has none', async () => {
    new FakeServer().on(TYPES, { data: { items: [] } });
    const page = renderPage(ModalAssetTypePage, { class_id: 0 });
    await vi.waitFor(() => expect(textOf(page)).toContain('CHOOSE_CLASS_FIRST'));
  });
});
