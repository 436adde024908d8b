import type { Page } from '@playwright/test';
import { expect, openTile, signIn, test } from './support';

const report = (page: Page) => page.locator('page-reports-view');

async function openReport(page: Page, name: string) {
  await signIn(page, 'E120');
  await openTile(page, 'Reports', 'Assets');
  await page.locator('page-reports-list').getByText(name).tap();
}

test('a slice leads to the work orders behind it, for the chosen place', async ({ page }) => {
  await openReport(page, 'Maintenance overview');
  await report(page).getByText('Location').tap();
  await page.locator('page-modal-search-location').getByText('WN-MELT', { exact: true }).tap();
  await report(page).getByRole('button', { name: 'Refresh' }).tap();
  await expect(report(page).getByRole('button', { name: 'Refresh' })).toBeHidden();
  await expect(report(page).locator('section')).toHaveCount(8);

  const plot = report(page).locator('data-chart .plot').first();
  await expect(plot.locator('path').first()).toBeVisible();
  const { width, height } = (await plot.boundingBox())!;
  await plot.tap({ position: { x: width / 2 + 20, y: height / 2 - 20 } });
  const details = page.locator('page-reports-view-details');
  await details
    .getByRole('cell', { name: /^4\d\d\d / })
    .first()
    .tap();
  await expect(page.locator('page-wo-execute').getByRole('heading', { level: 1 })).toBeVisible();
  await page.locator('page-wo-execute').getByRole('button', { name: 'Back', exact: true }).tap();
  await details.getByRole('button', { name: 'Close' }).tap();
  await expect(report(page).getByText('WN-MELT Melt shop')).toBeVisible();
});

test('a query that fails or finds nothing leaves the others alone', async ({ page }) => {
  await openReport(page, 'Energy');
  const query = (name: string) => report(page).locator('section', { hasText: name });
  await expect(query('Gas by meter')).toContainText('could not run this query');
  await expect(query('Electricity by hall').locator('.legend li')).toHaveText(['2025', '2026', 'Target']);
  await expect(query('Solar power')).toContainText('No result');
  await expect(query('Alarms of the meters')).toContainText('No result');
});

test('a table of five thousand rows can be read to its end', async ({ page }) => {
  await openReport(page, 'Druckluft');
  const table = report(page).locator('data-table');
  await expect(table.getByRole('cell').first()).toBeVisible();
  await table.scrollIntoViewIfNeeded();
  const last = table.getByRole('cell', { name: / 05:50$/ }).last();
  await expect(async () => {
    await table.evaluate((frame) => frame.scrollTo(0, frame.scrollHeight));
    await expect(last).toBeInViewport({ timeout: 500 });
  }).toPass();
  expect(await table.getByRole('row').count()).toBeLessThan(300);
});
