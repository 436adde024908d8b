import { onPage } from '../../../testing/on-page';
import { Tool } from '../tool';
import { StockToolsCreatePage } from './stock-tools-create.page';

const tool = { asset_code: 'TL-1', asset_name: 'Wrench', asset_status: 0, location_id: 0 } as Tool;

it.each([
  ['a tool whose status and stock have the id 0', {}, true],
  ['a tool without a name', { asset_name: '' }, false],
  ['a tool without a status', { asset_status: null }, false],
  ['a tool without a stock', { location_id: null }, false],
])('judges %s', (_, changes, isValid) => {
  const page = onPage({ asset: { ...tool, ...changes } }, () => new StockToolsCreatePage());
  expect(page.isValid).toBe(isValid);
});
