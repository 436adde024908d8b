import type { Page } from '@playwright/test';
import { answerAlert, expect, openWorkOrder, signIn, test } from './support';

const screen = (page: Page) => page.locator('page-wo-execute');
const button = (page: Page, name: string) => screen(page).getByRole('button', { name, exact: true });

async function step(page: Page, name: string, status: string) {
  await button(page, name).click();
  await answerAlert(page, 'OK');
  await expect(screen(page).locator('record-head status-badge')).toHaveText(status);
}

test.describe('a hose that leaks', () => {
  test.use({ user: 'E101' });

  test('is started, held, started again and finished by its technician', async ({ page, demo }) => {
    await signIn(page, demo.user);
    await openWorkOrder(page, demo, 4001);
    await expect(screen(page)).toContainText('Relieve the accumulator before loosening a hose');
    await step(page, 'Start', '5. On going');
    await step(page, 'On hold', '4. On hold');

    await expect.poll(() => demo.requests('PUT', '/work_orders_status')).toHaveLength(2);

    // Out of reach the work goes on; what was done follows as soon as the user says so.
    await demo.rules({ match: 'PUT M/maintenance', drop: true });
    const lost = page.waitForEvent('requestfailed');
    await step(page, 'Start', '5. On going');
    await lost;
    await expect(page.locator('ion-tab-bar')).toBeHidden();
    await demo.clear();
    await button(page, 'Click to sync off-line data').click();
    await answerAlert(page, 'OK');
    await expect(page.locator('ion-tab-bar')).toBeVisible();
    await expect(screen(page).locator('record-head status-badge')).toHaveText('5. On going');
    const [{ body }] = await demo.requests('PUT', '/maintenance/sync');
    expect(body).toMatchObject({ d: [{ w: 4001, s: 5 }] });

    await button(page, 'Finish work order').click();
    await answerAlert(page, 'OK');
    await expect(screen(page)).toHaveCount(0);
    await page.locator('page-modal-notification').getByText('Work order 4001').first().click();
    await expect(page.locator('ion-alert')).toContainText('already finished');
  });
});

test('work at a burner waits for its permit', async ({ page, demo }) => {
  await signIn(page, demo.user);
  await openWorkOrder(page, demo, 4008);
  await button(page, 'Start').click();
  await answerAlert(page, 'OK');
  await answerAlert(page, 'Close', 'You have not been authorised yet');
  await expect(screen(page).locator('record-head status-badge')).toHaveText('3. Scheduled');
  expect(await demo.requests('PUT')).toEqual([]);
});

test.describe('an improvement', () => {
  test.use({ user: 'E117' });

  test('is finished by a signature, which waits for the network', async ({ page, demo }) => {
    await signIn(page, demo.user);
    await openWorkOrder(page, demo, 4032);
    await step(page, 'Start', '5. On going');
    await demo.rules({ match: 'POST M/maintenance', drop: true });
    await button(page, 'Finish work order').click();
    await page.locator('page-modal-signature canvas').tap();
    await page.locator('page-modal-signature').getByRole('button', { name: 'OK' }).click();
    await answerAlert(page, 'OK');
    await expect(screen(page)).toHaveCount(0);

    await demo.clear();
    await page.locator('page-modal-notification').getByText('Work order 4032').first().click();
    await answerAlert(page, 'Close');
    await button(page, 'Accepted by E117 Uwe Schäfer').click();
    await expect(screen(page).locator('signature-image img')).toBeVisible();
    await button(page, 'Click to sync off-line data').click();
    await expect(page.locator('ion-alert', { hasText: 'successful' })).toBeVisible();
    const [{ body }] = await demo.requests('POST', '/4032/signature');
    expect(body).toMatchObject({ type: 2, data_URI: expect.stringMatching(/^data:image\/png;base64,/) });
  });
});
