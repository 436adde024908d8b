/*
 * Books the return of an issued spare part and checks that no more can come back than went out.
 * Stock is read before the return and after its validation, which must raise it by one. The
 * returned piece then counts against the issue, so a second return for the same issue is offered 0
 * pc. Both returns go through createReturn, which ends at the search for a part.
 */
import type { Page } from '@playwright/test';
import { loseAnswer, openStockTile, quantityInStock } from './documents';
import { answerAlert, expect, signIn, test } from './support';

test.describe('a storekeeper who gets parts back', () => {
  test.use({ user: 'solveig@nord.example' });

  const screen = (page: Page) => page.locator('page-stock-returns-create');
  const line = (page: Page) => page.locator('page-stock-returns-sp');

  // Needs the list of returns on screen. The document is saved before the line is added, and the
  // search for a part is left open with nothing chosen.
  async function createReturn(page: Page, issue: string) {
    await page.locator('page-stock-returns-list').getByRole('button', { name: 'Add' }).click();
    await screen(page).locator('picker-row', { hasText: 'Issue' }).click();
    const issues = page.locator('page-modal-search-issue');
    await issues.getByRole('searchbox').fill(issue);
    await issues.locator('ion-item', { hasText: issue }).click();
    await screen(page).locator('picker-row', { hasText: 'Requester' }).click();
    // The name can occur more than once in the modal, and a click needs exactly one element.
    await page.locator('page-modal-search-employee').getByText('Jonas Weber').last().click();
    await screen(page).getByRole('button', { name: 'Save return' }).click();
    await screen(page).getByRole('button', { name: 'Add a spare part' }).click();
    await line(page).locator('picker-row').click();
  }

  test('takes back what was issued, and no more, over several returns too', async ({ page, demo }) => {
    // What comes back is a function that reads the stock at each call, so the same reading serves
    // before and after.
    const quantity = await quantityInStock(page, 'IG-8001');
    const before = await quantity();
    await signIn(page, demo.user);
    await openStockTile(page, 'Returns');
    await createReturn(page, 'IS-7117');
    const issued = page.locator('page-stock-returns-sp-search ion-item', { hasText: 'IG-8001' });
    await expect(issued).toContainText('1 pc');
    await issued.click();
    await expect(line(page).getByLabel('Return quantity')).toBeFocused();
    // One more than the 1 pc issued, so the line must be refused. The fill below replaces the 2,
    // where typing would add to it.
    await page.keyboard.type('2');
    await page.keyboard.press('Enter');
    await answerAlert(page, 'Close', 'higher than the issued one');
    await line(page).getByLabel('Return quantity').fill('1');
    // Applies to the insertion of the line. Whatever becomes of the answer, the document must end
    // up with exactly one line.
    await demo.rules(loseAnswer('POST M/stock/returns'));
    await line(page).getByRole('button', { name: 'Insert Spare Part' }).click();
    const stored = screen(page).locator('document-lines ion-item-sliding');
    await expect(stored).toHaveCount(1);
    await demo.clear();

    // Opened again, the line still knows its limit.
    await stored.click();
    await line(page).getByLabel('Return quantity').fill('2');
    await line(page).getByRole('button', { name: 'Save modifications' }).click();
    await answerAlert(page, 'Close', 'higher than the issued one');
    // The refused 2 is still in the form, hence the question about unsaved data. Dropping it
    // leaves the stored 1 pc.
    await line(page).getByRole('button', { name: 'Close' }).click();
    await answerAlert(page, 'OK', 'Not saved data');
    await expect(stored).toContainText('1 pc');

    await screen(page).getByText('Submit', { exact: true }).click();
    await page.locator('page-modal-search-employee').getByText('Ole Jensen').last().click();
    await expect(screen(page).getByText('5. Submitted')).toBeVisible();
    await screen(page).getByRole('button', { name: 'Validation' }).click();
    await answerAlert(page, 'OK', 'Are you sure to valid?');
    await expect(screen(page).getByText('6. Validated')).toBeVisible();
    // Read only once the status has changed; an earlier reading could still give the old figure.
    expect(await quantity()).toBe(before + 1);

    await page.getByRole('button', { name: 'Back' }).last().click();
    await expect(page.locator('page-stock-returns-list ion-item').first()).toContainText('6. Validated');
    await createReturn(page, 'IS-7117');
    await expect(issued).toContainText('0 pc');
  });
});
