/*
 * Drives the error message list in a browser and checks how it pages, draws, searches, copes with
 * a lost network and reloads. The hook signs in and opens the list before each test, so a first
 * request has already been made when a test begins. Some tests then compare the requests that the
 * demo server recorded for PATH, others step in between page and server by a route, a hold or the
 * offline switch.
 */
import { expect, hold, signIn, test } from './support';

const PATH = '/engineering/error_messages';

test.beforeEach(async ({ page, demo }) => {
  await signIn(page, demo.user);
  await page.getByRole('button', { name: 'Error Messages' }).click();
  await expect(page.getByText('E001 Emergency stop pressed')).toBeVisible();
});

test('loads page by page to the last row', async ({ page, demo }) => {
  const rows = page.locator('paged-list ion-item');
  await expect(rows).toHaveCount(15);
  await page.getByPlaceholder('Search').fill('E0');
  // The 15 rows of the unfiltered list would satisfy the next count too, so the search must have
  // reached the server first.
  await expect.poll(async () => (await demo.requests('GET', PATH)).at(-1)?.query['q']).toBe('E0');
  await expect(rows).toHaveCount(15);
  // Bringing the last row into view asks for page 2, whose 8 rows make 15 + 8 = 23.
  await rows.last().scrollIntoViewIfNeeded();
  await expect(rows).toHaveCount(23);
  await expect(page.getByText('The last result has been reached')).toBeVisible();
  // The exact list also shows that nothing more is requested after the last page; ' 1' is the
  // hook's load with an empty search.
  expect((await demo.requests('GET', PATH)).map(({ query }) => `${query['q']} ${query['p']}`)).toEqual([
    ' 1',
    'E0 1',
    'E0 2',
  ]);
});

test('draws the rows near view only, however many there are', async ({ page }) => {
  // The first page brings them all.
  await page.route(/error_messages\?/, async (route) => {
    const response = await route.fetch().catch(() => undefined);
    // The journey has ended meanwhile.
    if (!response) return;
    const reply = await response.json();
    const [rows] = Object.values<{ id: number; name: string }[]>(reply.data).filter(Array.isArray);
    // The arguments are worked out before splice empties the array, so rows[0] is still there to
    // be copied. Changing the array in place keeps it inside reply.
    rows!.splice(0, Infinity, ...Array.from({ length: 300 }, (_, at) => ({ ...rows![0]!, id: at, name: `Row ${at}` })));
    await route.fulfill({ response, json: reply });
  });
  await page.getByPlaceholder('Search').fill('E');
  await expect(page.getByText('Row 0', { exact: false }).first()).toBeVisible();
  const list = page.locator('paged-list ion-content');
  // A share of 1 asks for more than can be scrolled, and the browser stops at the end.
  const scrollTo = (share: number) =>
    list.evaluate(async (content: HTMLIonContentElement, share) => {
      const scroller = await content.getScrollElement();
      scroller.scrollTop = share * scroller.scrollHeight;
    }, share);
  await expect(async () => {
    await scrollTo(1);
    // The list may have grown past it meanwhile.
    await expect(page.getByText(/Row (29\d|[3-9]\d\d)$/).first()).toBeAttached({ timeout: 100 });
  }).toPass({ intervals: [100] });
  await expect.poll(() => list.locator('ion-item').count()).toBeLessThan(150);
  await scrollTo(0);
  // The anchor keeps Row 30 or Row 300 from matching.
  await expect(page.getByText(/Row 3$/)).toBeInViewport();
});

test('shows the answer to the last search, though an earlier one comes later', async ({ page }) => {
  const letGo = await hold(page, /q=Crane/);
  const search = page.getByPlaceholder('Search');
  // Both waits start before the typing, as an event that has already passed would be missed.
  const [asked, slow] = [page.waitForRequest(/q=Crane/), page.waitForResponse(/q=Crane/)];
  await search.fill('Crane');
  await asked;
  await search.fill('Robot');
  const rows = page.locator('paged-list ion-item');
  await expect(rows).toHaveText([/^E040 Robot/, /^E041 Robot/]);
  letGo();
  await slow;
  // A late answer needs a moment to be drawn; without the pause the check could pass before the
  // rows were replaced.
  await page.waitForTimeout(200);
  await expect(rows).toHaveText([/^E040 Robot/, /^E041 Robot/]);

  await search.fill('no such message');
  await expect(page.getByText('Unfortunately there are no results')).toBeVisible();
  await expect(page.getByText('The last result has been reached')).toBeHidden();
});

test.describe('without a network', () => {
  test.use({ allowedErrors: [/net::ERR_/] });

  test('says so and tries again when asked', async ({ page, context }) => {
    await context.setOffline(true);
    await page.getByPlaceholder('Search').fill('Crane');
    await expect(page.getByText('it seems you are not connected')).toBeVisible();
    await context.setOffline(false);
    await page.getByRole('button', { name: 'Retry' }).click();
    await expect(page.locator('paged-list ion-item')).toHaveCount(2);
    await expect(page.getByText('it seems you are not connected')).toBeHidden();
  });
});

test.describe('on a tall screen', () => {
  // A view this high may leave nothing to scroll, so further pages must come without it.
  test.use({ viewport: { width: 390, height: 2400 } });

  test('fills the view without being scrolled', async ({ page }) => {
    await expect(page.getByText('E160 UPS on battery')).toBeVisible();
  });
});

test('loads a list anew when its tab is chosen again', async ({ page, demo }) => {
  const loads = async () => (await demo.requests('GET', PATH)).length;
  expect(await loads()).toBe(1);
  await page.locator('ion-tab-button', { hasText: 'Requests' }).click();
  // Waiting for the old list to go keeps the next check from being met by it.
  await expect(page.getByText('E001 Emergency stop pressed')).toBeHidden();
  await page.locator('ion-tab-button', { hasText: 'Assets' }).click();
  await expect(page.getByText('E001 Emergency stop pressed')).toBeVisible();
  await expect.poll(loads).toBe(2);
});
