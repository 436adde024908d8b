import { loseAnswer, openStockTile, quantityInStock, readLabels } from './documents';
import { answerAlert, expect, signIn, test } from './support';

test.describe('a storekeeper at the goods entrance', () => {
  test.use({ user: 'E135' });

  test('books what a supplier brought: scan, quantity, next; lost answers book nothing twice', async ({
    page,
    demo,
  }) => {
    await readLabels(page, 'FI-3022', 'nothing of ours', 'IG-8010');
    const quantity = await quantityInStock(page, 'FI-3022');
    await signIn(page, demo.user);
    await openStockTile(page, 'Receipts');
    const list = page.locator('page-stock-receipts-list');
    await list.getByRole('button', { name: 'Add' }).click();

    const receipt = page.locator('page-stock-receipts-create');
    const save = receipt.getByRole('button', { name: 'Save receipt' });
    await expect(save).toBeDisabled();
    await receipt.locator('picker-row', { hasText: 'Supplier' }).click();
    await page.locator('page-modal-search-supplier').getByText('Osaka Seiki').click();
    await receipt.getByLabel('Delivery Note').fill('LS 88');

    await demo.rules(loseAnswer('POST M/stock/receipts'));
    await save.click();
    await expect(receipt.getByText(/^Receipt \d+$/)).toBeVisible();
    await demo.clear();

    await receipt.getByRole('button', { name: 'Add a spare part' }).click();
    const line = page.locator('page-stock-receipts-sp');
    await line.locator('ion-footer').getByRole('button', { name: 'Scan' }).click();
    await expect(line.getByLabel('Quantity')).toBeFocused();
    // The comma counts also where the device writes a point.
    await page.keyboard.type('2,5');
    await demo.rules(loseAnswer('POST M/stock/receipts'));
    await page.keyboard.press('Enter');
    const stored = line.locator('ion-list').last().locator('ion-item', { hasText: 'pc' });
    await expect(stored).toHaveText([/FI-3022/]);
    await demo.clear();
    // The next label is unknown; the one after is not.
    await expect(page.locator('ion-toast', { hasText: 'not been found' })).toBeVisible();
    await line.locator('ion-footer').getByRole('button', { name: 'Scan' }).click();
    await expect(line.getByLabel('Quantity')).toBeFocused();
    await page.keyboard.type('2');
    await page.keyboard.press('Enter');
    await expect(stored).toHaveText([/IG-8010/, /FI-3022/]);
    const readings = async () => (await demo.requests('GET', 'stock/receipts/')).length;
    const sofar = await readings();
    await line.getByRole('button', { name: 'Close' }).click();
    await expect(receipt.locator('document-lines swipe-row')).toHaveCount(2);

    const before = await quantity();
    // The receipt reads itself again once its lines were changed.
    await expect.poll(readings).toBeGreaterThan(sofar);
    await demo.rules({ match: 'PATCH M/stock/receipts', drop: true }, { match: 'GET M/stock/receipts', drop: true });
    const validate = receipt.getByRole('button', { name: 'Validation' });
    await validate.click();
    await answerAlert(page, 'OK', 'Are you sure to valid?');
    await expect(page.locator('ion-toast', { hasText: 'not connected' })).toBeVisible();
    await expect(receipt.getByText('0. Created')).toBeVisible();
    await demo.clear();
    await validate.click();
    await answerAlert(page, 'OK', 'Are you sure to valid?');
    await expect(receipt.getByText('6. Validated')).toBeVisible();
    await expect(receipt.locator('ion-footer')).toHaveCount(0);
    expect(await quantity()).toBe(before + 2.5);

    await page.getByRole('button', { name: 'Back' }).last().click();
    await expect(list.locator('ion-item', { hasText: 'Osaka Seiki' }).first()).toContainText('6. Validated');
  });
});

test.describe('a storekeeper in bad luck', () => {
  test.use({ user: 'E136' });

  test('finds the reason and a way on when a receipt does not load, and keeps its row', async ({ page, demo }) => {
    await signIn(page, demo.user);
    await openStockTile(page, 'Receipts');
    const row = page.locator('page-stock-receipts-list ion-item', { hasText: '7002' });
    await demo.rules({ match: 'GET M/stock/receipts/7002', refuse: { code: 500, message: 'The database is closed' } });
    await row.click();
    const receipt = page.locator('page-stock-receipts-create');
    await expect(receipt.getByText('The database is closed')).toBeVisible();
    await expect(receipt.locator('ion-footer')).toHaveCount(0);
    await demo.clear();
    await receipt.getByRole('button', { name: 'Retry' }).click();
    await expect(receipt.getByText('5. Submitted')).toBeVisible();

    // A colleague is asked anew, but the server refuses: the status stays, and so does what is typed afterwards.
    await demo.rules({ match: 'POST A/stock/receipts', times: 1, refuse: { code: 403, message: 'Not today' } });
    await receipt.getByText('Submit', { exact: true }).click();
    await page.locator('page-modal-search-employee').getByText('Ralf Zimmermann').last().click();
    await answerAlert(page, 'Close', 'Not today');
    await receipt.getByText('5. Submitted').click();
    await receipt.getByLabel('Delivery Note').fill('LS 99');
    await page.getByRole('button', { name: 'Back' }).last().click();
    await answerAlert(page, 'OK', 'Not saved data');
    await expect(row).toContainText('5. Submitted');
  });
});
