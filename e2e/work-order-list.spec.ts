import type { Page } from '@playwright/test';
import { answerAlert, expect, signIn, test } from './support';

const rows = (page: Page) => page.locator('page-wo-list work-order-item');
const segment = (page: Page, name: string) => page.locator('ion-segment-button', { hasText: name }).first();

async function openList(page: Page, who: string, title: string) {
  await signIn(page, who);
  await page.locator('ion-tab-button', { hasText: 'Maint.' }).click();
  await page.getByRole('button', { name: title }).click();
  await expect(rows(page).first()).toBeVisible();
}

test.describe('without network', () => {
  test.use({ allowedErrors: [/ERR_CONNECTION|ERR_FAILED/] });

  test('a technician finds today’s work and takes it along', async ({ page, demo }) => {
    await openList(page, demo.user, 'Work Orders To Execute');
    const all = await rows(page).count();

    await segment(page, 'Later').click();
    await expect.poll(() => rows(page).count()).toBeLessThan(all);
    await page.getByRole('button', { name: 'Filter of work orders' }).click();
    await page.getByRole('button', { name: '3. Scheduled', exact: true }).click();
    await page.getByRole('button', { name: 'Close' }).click();
    await expect
      .poll(async () => (await demo.requests('GET', '/work_orders')).at(-1)?.query)
      .toMatchObject({
        list_type: 'later',
        status: '3',
      });

    // The rows of the tab before go at once.
    const answered = page.waitForResponse(/list_type=all/);
    await segment(page, 'All').click();
    await answered;
    const [id] = ((await rows(page).first().textContent()) ?? '').trim().split(' ');
    await page.getByPlaceholder('Search').fill(id);
    await expect(rows(page)).toHaveCount(1);

    await page.getByRole('button', { name: 'Download WO' }).click();
    await rows(page).click();
    await expect(page.getByText('Work order downloaded')).toBeVisible();
    await page.getByRole('button', { name: 'Stop download WO' }).click();

    await demo.rules({ match: 'GET M/maintenance/work_orders', drop: true });
    await page.getByPlaceholder('Search').fill('elsewhere');
    await page.getByRole('button', { name: 'Display offline WO' }).click();
    await expect(rows(page)).toHaveCount(1);
    await expect(rows(page)).toContainText(id);
  });
});

test.describe('a started work order', () => {
  test.use({ user: 'E114' });

  test('shows so in the list, which asks the server for nothing', async ({ page, demo }) => {
    await openList(page, demo.user, 'Work Orders To Execute');
    const row = rows(page).filter({ hasText: 'Chip conveyor jams' });
    await row.click();
    await page.locator('page-wo-execute').getByRole('button', { name: 'Start', exact: true }).click();
    await answerAlert(page, 'OK');
    await expect(page.locator('page-wo-execute status-badge')).toHaveText('5. On going');
    await demo.clear();
    await page.locator('page-wo-execute').getByRole('button', { name: 'Back', exact: true }).click();
    await expect(page.locator('page-wo-execute')).toHaveCount(0);
    await expect(row).toContainText('5. On going');
    expect((await demo.requests('GET')).filter(({ path }) => path.endsWith('/work_orders'))).toEqual([]);
  });
});

test.describe('a supervisor', () => {
  test.use({ user: 'katrin@nord.example' });

  test('confirms several work orders with one answer; what is refused stays ticked', async ({ page, demo }) => {
    await openList(page, demo.user, 'Work Orders To Confirm');
    await page.getByRole('button', { name: 'Select batch' }).click();
    const names = ['Jaw chuck', 'Motor bearing'];
    for (const name of names) await rows(page).filter({ hasText: name }).click();
    await demo.rules({
      match: 'PATCH A/maintenance/work_orders/4026',
      times: 1,
      refuse: { code: 409, message: 'Somebody works on it' },
    });

    await page.getByRole('button', { name: 'Confirm the batch (2)' }).click();
    const confirm = page.getByRole('button', { name: 'Confirm', exact: true });
    await expect(confirm).toBeDisabled();
    await page.getByText('partially executed').click();
    await expect(page.getByPlaceholder('Feedback')).toBeFocused();
    await page.keyboard.type('Filter follows');
    await confirm.click();

    await expect(page.getByText('Somebody works on it')).toBeVisible();
    await answerAlert(page, 'Close');
    await expect(rows(page).filter({ hasText: names[0] })).toContainText('7. Confirmed');
    await expect(rows(page).filter({ hasText: names[1] })).toContainText('6. Finished');
    await expect(page.getByRole('button', { name: 'Confirm the batch (1)' })).toBeVisible();
    expect((await demo.requests('PATCH')).map(({ body }) => body)).toEqual(
      Array(2).fill({ field: 'wo_confirmation', wo_confirmation: '2', wo_feedback: 'Filter follows' }),
    );
  });
});
