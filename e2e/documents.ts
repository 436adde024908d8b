import type { Page } from '@playwright/test';
import { openTile, reader } from './support';

/** Opens a tile of the stock's tab. */
export const openStockTile = (page: Page, name: string) => openTile(page, name, 'Stock');

/** The answer is lost after the server has acted. */
export const loseAnswer = (match: string) => ({ match, times: 1, drop: 'after' as const });

/** The handheld reads these labels, one after the other. */
export const readLabels = (page: Page, ...codes: string[]) =>
  page.addInitScript((labels) => {
    Object.assign(window, { deviceStandIn: { scanner: () => labels.shift() ?? null } });
  }, codes);

/** Asks the server beside the app how many of a part there are. */
export async function quantityInStock(page: Page, code: string): Promise<() => Promise<number>> {
  const read = await reader(page, 'E102');
  return async () => Number((await read(`/stock/spare_parts/${code}`)).data.item.sp_current_quantity);
}
