/*
 * Adds up, over Chrome's debugging protocol, the bytes that scripts and styles take on the wire
 * until the login screen is at rest. Kind and size arrive in separate events and are joined by
 * request id.
 */
import { expect, test } from './support';

test('the login screen needs at most 250 kB of script and style', async ({ page }) => {
  const browser = await page.context().newCDPSession(page);
  const kinds = new Map<string, string>();
  const sizes = new Map<string, number>();
  browser.on('Network.responseReceived', ({ requestId, type }) => kinds.set(requestId, type));
  browser.on('Network.loadingFinished', ({ requestId, encodedDataLength }) => sizes.set(requestId, encodedDataLength));
  // Must precede `goto`, or the first requests go uncounted.
  await browser.send('Network.enable');

  await page.goto('/');
  await expect(page.getByRole('button', { name: 'Sign In' })).toBeEnabled();
  await page.waitForLoadState('networkidle');

  const code = [...sizes].filter(([id]) => ['Script', 'Stylesheet'].includes(kinds.get(id) ?? ''));
  // Without any match the sum would be 0 and the limit would pass unnoticed.
  expect(code.length).toBeGreaterThan(0);
  expect(code.reduce((sum, [, size]) => sum + size, 0)).toBeLessThanOrEqual(250_000);
});
