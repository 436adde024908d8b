/*
 * Swaps the description of a work order for HTML with a tall linked image, an anchor and a link to
 * a document, and checks that the screen stays usable. Links that lead away must open in a new tab
 * while the app keeps its address. Both routes have to be in place before the work order is
 * opened.
 */
import { expect, openWorkOrder, signIn, test } from './support';

const FOREIGN = 'http://foreign.test/login';
const DESCRIPTION = `
  <div class="ion-page"><a href="${FOREIGN}"><img alt="Sign in" width="390" height="900"></a></div>
  <a href="#top">Contents</a>
  <a href="/docs/1.pdf">Drawing</a>`;

test('a text from the server neither covers the screen nor takes its place', async ({ page, demo, context }) => {
  await context.route(/foreign\.test|docs/, (route) => route.fulfill({ body: 'elsewhere' }));
  await page.route(/work_orders\/4012\b/, async (route) => {
    const response = await route.fetch();
    const json = await response.json();
    // Answers without a wo pass through unchanged.
    if (json.wo) json.wo.wo_description = DESCRIPTION;
    await route.fulfill({ response, json });
  });
  await signIn(page, demo.user);
  await openWorkOrder(page, demo, 4012);
  const screen = page.locator('page-wo-execute');
  const address = page.url();

  // A trial click checks that the button can be reached and is not covered, but does not press it,
  // so the work order is not started.
  await screen.getByRole('button', { name: 'Start', exact: true }).first().click({ trial: true });
  await screen.getByText('Contents').click();
  await expect(screen.getByRole('heading', { level: 1 })).toBeAttached();

  for (const [link, target] of [
    [screen.getByAltText('Sign in'), FOREIGN],
    [screen.getByText('Drawing'), /docs.1\.pdf$/],
  ] as const) {
    // The wait begins together with the click; started after it, it could miss the new tab.
    const [tab] = await Promise.all([context.waitForEvent('page'), link.click()]);
    await expect(tab).toHaveURL(target);
    await tab.close();
  }
  expect(page.url()).toBe(address);
  await expect(screen.getByRole('heading', { level: 1 })).toBeAttached();
});
