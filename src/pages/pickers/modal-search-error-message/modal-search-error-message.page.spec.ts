import { TestBed } from '@angular/core/testing';
import { Navigation } from '../../../providers/navigation/navigation';
import { FakeServer } from '../../../testing/fake-server';
import { renderPage, tap, textOf } from '../../../testing/render-page';
import { ModalSearchErrorMessagePage } from './modal-search-error-message.page';

it('offers a typed error message as a new one, also when nothing is found', async () => {
  new FakeServer().on('GET /tarvo', { data: { items: [] } });
  const close = vi.spyOn(TestBed.inject(Navigation), 'closePage').mockResolvedValue();
  const fixture = renderPage(ModalSearchErrorMessagePage);
  await fixture.componentInstance.items.search('Glass cracked');
  expect(textOf(fixture).trim()).toMatch(/ERROR_MESSAGEGlass crackedNEW$/);
  tap(fixture, 'Glass cracked');
  expect(close).toHaveBeenCalledWith(fixture.componentInstance, { id: -1, name: 'Glass cracked' });
});
