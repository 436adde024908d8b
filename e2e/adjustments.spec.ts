/*
 * Walks through stock adjustments in the browser, once as a long inventory counted line by line
 * and once as a single correction that is validated. The codes to be read are given before
 * sign-in, then the Scan button leads from part to part while `count` types each quantity. `demo`
 * is the server's side of it: rules lose or refuse an answer, and recorded requests show what was
 * sent. The stock itself is read apart from the pages, so that a number on the screen can be held
 * against it.
 */
import type { Page } from '@playwright/test';
import { loseAnswer, openStockTile, quantityInStock, readLabels } from './documents';
import { answerAlert, expect, signIn, test } from './support';

test.describe('a storekeeper who counts', () => {
  test.use({ user: 'rosa@nord.example' });

  const adjustment = (page: Page) => page.locator('page-stock-adjustments-create');
  const line = (page: Page) => page.locator('page-stock-adjustments-sp');

  // Both waits come before the typing because `page.keyboard` sends its keys to whatever has the
  // focus. Without them the digits could land in the field of the part before, while the next one
  // is still being read.
  async function count(page: Page, code: string, quantity: string) {
    await expect(line(page).locator('spare-part-chooser')).toContainText(code);
    await expect(line(page).getByLabel('Counted Quantity')).toBeFocused();
    await page.keyboard.type(quantity);
    await page.keyboard.press('Enter');
  }

  test('goes through an inventory of 2,000 parts by scanner, and sees what differs', async ({ page, demo }) => {
    // The second one has been counted before.
    await readLabels(page, 'ST-24-105-88', 'SB-03-010-88', 'SC-08-025-88');
    await signIn(page, demo.user);
    await openStockTile(page, 'Adjustments');
    await page.locator('page-stock-adjustments-list ion-item', { hasText: 'Yearly inventory' }).click();
    await expect(adjustment(page).getByText('Browse spare parts (2000)')).toBeVisible();
    await adjustment(page).getByRole('button', { name: 'Add a spare part' }).click();
    await line(page).locator('ion-footer').getByRole('button', { name: 'Scan' }).click();
    await count(page, 'ST-24-105-88', '3');
    await count(page, 'SB-03-010-88', '71');
    await count(page, 'SC-08-025-88', '0');
    await expect(line(page).locator('ion-list').last().locator('ion-item')).toHaveCount(3);
    await line(page).getByRole('button', { name: 'Close' }).click();
    // The three counts are on the page by now, and none of them may have gone out as a POST to the
    // details.
    expect(await demo.requests('POST', '/details')).toHaveLength(0);

    await adjustment(page).getByText('Browse spare parts (2000)').click();
    const lines = page.locator('page-stock-adjustments-sp-list');
    const rows = lines.locator('paged-list ion-list ion-item');
    await lines.locator('ion-segment-button', { hasText: 'Storage Bin ↓' }).click();
    await expect(rows.first()).toContainText('J-10-20');
    await expect(rows.first()).toContainText('ST-24-105');
    const counted = rows.filter({ hasText: 'ST-24-105-88' });
    // Only the sign of the difference is fixed: 3 has to be less than the stock, however much that
    // is. `\s*` lets the two figures stand on separate lines.
    await expect(counted).toContainText(/3 pc\s*Diff. -\d+ pc/);
    await rows.last().scrollIntoViewIfNeeded();
    // Scrolling to the last row makes the list load more. `count()` doesn't wait by itself, so it
    // is polled.
    await expect.poll(() => rows.count()).toBeGreaterThan(15);

    await lines.getByRole('searchbox').fill('SB-03-010');
    await expect(rows).toHaveCount(2);
    await rows.filter({ hasText: '010-88' }).click();
    await count(page, 'SB-03-010-88', '75');
    // 75 gives +4, so the stock is 71, the very quantity the scanner round entered for this part.
    await expect(rows.filter({ hasText: '010-88' })).toContainText(/75 pc\s*Diff. \+4 pc/);

    // A slip of the finger doesn't erase the count.
    await rows.filter({ hasText: '010-88' }).click();
    // The alert must quote “12-” and not “7512-”: what is typed takes the place of the 75 counted
    // before. The page stays open on the faulty entry, which is why the next step can fill the
    // same field.
    await count(page, 'SB-03-010-88', '12-');
    await expect(line(page).getByRole('alert')).toHaveText("“12-” can't be read as a number");
    await line(page).getByLabel('Counted Quantity').fill('1,250');
    await page.keyboard.press('Enter');
    await expect(rows.filter({ hasText: '010-88' })).toContainText('1,250 pc');

    // It can be taken back: not counted is something else than none.
    await rows.filter({ hasText: '010-88' }).click();
    await line(page).getByLabel('Counted Quantity').fill('');
    await line(page).getByRole('button', { name: 'Save modifications' }).click();
    await expect(line(page)).toBeHidden();
    // Neither the 1,250 nor a difference may be left on the row, and the missing unit tells both
    // at once.
    await expect(rows.filter({ hasText: '010-88' })).not.toContainText('pc');
  });

  test('puts the quantity of a single part right', async ({ page, demo }) => {
    await readLabels(page, 'BL-5001');
    const quantity = await quantityInStock(page, 'BL-5001');
    // The stock is taken before anything is entered, and the later checks are relative to it. With
    // 12 sets in stock the test counts 11 and ends at 11.
    const before = await quantity();
    await signIn(page, demo.user);
    await openStockTile(page, 'Adjustments');
    const list = page.locator('page-stock-adjustments-list');
    await list.getByRole('button', { name: 'Add' }).click();
    await adjustment(page).getByLabel('Description').fill('One set was torn');
    await adjustment(page).getByRole('button', { name: 'Save adjustment' }).click();
    await adjustment(page).getByRole('button', { name: 'Add a spare part' }).click();
    await line(page).locator('ion-footer').getByRole('button', { name: 'Scan' }).click();
    // Set only after the adjustment has been saved, so that the rule can't meet that request. It
    // stays on while the line is entered, and the single line found after closing shows that the
    // lost answer didn't double it.
    await demo.rules(loseAnswer('POST M/stock/adjustments'));
    await count(page, 'BL-5001', String(before - 1));
    await expect(line(page).locator('ion-list').nth(1)).toContainText('BL-5001');
    await demo.clear();
    await line(page).getByRole('button', { name: 'Close' }).click();
    await expect(adjustment(page).locator('document-lines ion-item-sliding')).toHaveCount(1);
    await expect(adjustment(page).locator('document-lines')).toContainText('Diff. -1 set');

    // Refused, nothing has changed, and it can be tried again.
    await demo.rules({ match: 'PATCH M/stock/adjustments', times: 1, refuse: { code: 409, message: 'Closed today' } });
    const validate = adjustment(page).getByRole('button', { name: 'Validation' });
    await validate.click();
    await answerAlert(page, 'OK', 'Are you sure to valid?');
    await answerAlert(page, 'Close', 'Closed today');
    expect(await quantity()).toBe(before);
    await validate.click();
    await answerAlert(page, 'OK', 'Are you sure to valid?');
    await expect(adjustment(page).getByText('6. Validated')).toBeVisible();
    // `quantity()` asks once and isn't retried, so the validated status is awaited first. Counting
    // alone left the stock as it was; the validation takes off the one set.
    expect(await quantity()).toBe(before - 1);
    await page.getByRole('button', { name: 'Back' }).last().click();
    await expect(list.locator('ion-item', { hasText: 'One set was torn' })).toContainText('6. Validated');
  });
});
