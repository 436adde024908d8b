import { TestBed } from '@angular/core/testing';
import type { BasicData } from '../../../providers/records/basic-data';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { renderPage } from '../../../testing/render-page';
import { ModalSearchFreefieldMultiplePage } from './modal-search-freefield-multiple.page';

it.each([
  ['a,b', ['c'], ['a', 'b', 'c']],
  ['', ['c', 'a'], ['c', 'a']],
  ['a,c', ['a', 'a'], ['c', 'a']],
  [null, [], []],
])('turns the choices "%s" by taps on %o into %o', (results, taps, value) => {
  const options = ['a', 'c'].map((option) => ({ field: 'parts', value: option }));
  TestBed.inject(BasicDataProvider).basic_data = { selects: options } as BasicData;
  const close = vi.spyOn(TestBed.inject(Navigation), 'closePage').mockResolvedValue();
  const page = renderPage(ModalSearchFreefieldMultiplePage, {
    freefield: { name: 'parts' },
    results,
  }).componentInstance;
  for (const choice of taps) page.getItem({ field: 'parts', value: choice });
  page.save();
  expect(close).toHaveBeenCalledWith(page, { value });
});
