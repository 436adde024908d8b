import type { Page } from '@playwright/test';

/** Opens a tile of the stock's tab. */
export async function openStockTile(page: Page, name: string) {
  await page.locator('ion-tab-button', { hasText: 'Stock' }).click();
  await page.locator('.tile:visible', { hasText: name }).click();
}

/**
 * The answer is lost after the server has acted. The browser then repeats the request by itself, which is in vain until
 * the rules are cleared.
 */
export const loseAnswer = (match: string) => [
  { match, times: 1, drop: 'after' as const },
  { match, drop: true as const },
];

/** The handheld reads these labels, one after the other. */
export const readLabels = (page: Page, ...codes: string[]) =>
  page.addInitScript((labels) => {
    Object.assign(window, { deviceStandIn: { scanner: () => labels.shift() ?? null } });
  }, codes);

/** Asks the server beside the app how many of a part there are. */
export async function quantityInStock(page: Page, code: string): Promise<() => Promise<number>> {
  const M = '/tarvo/mobile/api/v1';
  const login = await page.request.post(`${M}/login`, { data: { user_email: 'E102', user_password: 'demo' } });
  const headers = { Authorization: `Bearer ${(await login.json()).data.jwt}` };
  return async () => {
    const reply = await page.request.get(`${M}/stock/spare_parts/${code}`, { headers });
    return Number((await reply.json()).data.item.sp_current_quantity);
  };
}
