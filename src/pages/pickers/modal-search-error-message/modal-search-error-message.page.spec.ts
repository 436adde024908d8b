import { TestBed } from '@angular/core/testing';
import { Navigation } from '../../../providers/navigation/navigation';
import { FakeServer } from '../../../testing/fake-server';
import { renderPage, tap, textOf } from '../../../testing/render-page';
import { ModalSearchErrorMessagePage } from './modal-search-error-message.page';

it('offers a typed error message as a new one, also when nothing is found', async () => {
  new FakeServer().on('GET /tarvo', { data: { items: [] } });
  const close = vi.spyOn(TestBed.inject(Navigation), 'closePage').mockResolvedValue();
  const fixture = renderPage(ModalSearchErrorMessagePage);
  const searchbar = (fixture.nativeElement as HTMLElement).querySelector('ion-searchbar')!;
  const type = (value: string) => {
    searchbar.value = value;
    searchbar.dispatchEvent(new Event('input'));
  };
  type('Glass');
  await fixture.componentInstance.items.search('Glass');
  // The search for the whole text has yet to begin.
  type('Glass cracked');
  expect(textOf(fixture).trim()).toMatch(/ERROR_MESSAGEGlass crackedNEW$/);
  tap(fixture, 'Glass cracked');
  expect(close).toHaveBeenCalledWith(fixture.componentInstance, { id: -1, name: 'Glass cracked' });
});
