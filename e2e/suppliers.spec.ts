/*
 * Follows a buyer through the register of suppliers: a refused list, a look at a supplier and its
 * part, then a new supplier that is created, changed from the same form and changed again from its
 * view. The journey runs on one page and one demo server, so later steps rely on the codes,
 * numbers and names entered earlier. Rules for the server are set just before the action they are
 * to disturb.
 */
import { loseAnswer, openStockTile } from './documents';
import { answerAlert, expect, signIn, test } from './support';

test.describe('a buyer', () => {
  test.use({ user: 'E128' });

  test('finds a supplier, and adds another under a code that is free', async ({ page, demo }) => {
    await signIn(page, demo.user);
    // A server without the register says so, and the empty list goes.
    await demo.rules({ match: 'GET M/purchase/suppliers', times: 1, refuse: { code: 400, message: 'No suppliers' } });
    await openStockTile(page, 'Suppliers');
    await answerAlert(page, 'Close', 'not available on your server. No suppliers');
    await expect(page.locator('page-purchase-suppliers-list')).toHaveCount(0);

    // The refusal counted for one request, so the same tile now opens the list.
    await openStockTile(page, 'Suppliers');
    const list = page.locator('page-purchase-suppliers-list');
    const view = page.locator('page-purchase-suppliers');
    const form = page.locator('page-purchase-suppliers-create');
    await list.getByPlaceholder('Search').fill('brandt');
    await list.getByText('Hydraulik Brandt').click();
    await expect(view.getByRole('button', { name: '+49 40' })).toBeVisible();
    await expect(view).toContainText('Heike Paulsen');
    await view.getByText('HY-1042').click();
    await expect(page.locator('page-stock-spare-parts')).toContainText('800 mm');
    await page.getByRole('button', { name: 'Back' }).last().click();
    // Two steps back: from the part to the supplier, and from there to the list.
    await page.getByRole('button', { name: 'Back' }).last().click();

    await list.getByRole('button', { name: 'Add' }).click();
    // Labels match by part of their text unless `exact` is set, so a longer label containing
    // "Code" would match as well.
    await form.getByLabel('Code', { exact: true }).fill('S001');
    await form.getByLabel('Name', { exact: true }).fill('Federn Petrov');
    await expect(form.getByText('This code already exists!')).toBeVisible();
    const save = form.getByRole('button', { name: 'Save' });
    // The hint about the code does not block the button; pressing it brings an alert, and the form
    // keeps its entries for another try.
    await save.click();
    await answerAlert(page, 'Close', 'S001 is taken');
    await form.getByLabel('Code', { exact: true }).fill('FP/1#2');
    await form.getByLabel('Phone').fill('0049 12');
    await expect(form.getByText('This code is valid')).toBeVisible();
    await demo.rules(loseAnswer('POST A/purchase/suppliers'));
    await save.click();
    await answerAlert(page, 'OK', 'successfully created');
    // Besides lifting the rule this leaves a mark in the list of requests, so `requests` below
    // returns only what was sent after the creation.
    await demo.clear();

    // From now on the form changes the supplier that it has made.
    await form.getByLabel('Phone').fill('0049 123');
    await save.click();
    // Saving a change closes the form, whereas after the creation it stayed open.
    await expect(form).toHaveCount(0);
    const [saved] = await demo.requests('PUT', '/purchase/suppliers/');
    // The code has to be encoded as one path segment: `/` becomes `%2F` and `#` becomes `%23`, so
    // `FP/1#2` ends as `FP%2F1%232`. A bare `#` would cut the path off.
    expect(saved!.path).toContain('/FP%2F1%232');
    await expect(list.getByText('Hydraulik Brandt')).toBeVisible();
    await list.getByPlaceholder('Search').fill('petrov');
    await expect(list.locator('ion-item')).toHaveCount(1);
    await list.getByText('Federn Petrov').click();
    // The number first saved, "0049 12", does not contain this one, so only the changed supplier
    // passes.
    await expect(view.getByRole('button', { name: '0049 123' })).toBeVisible();
    await view.getByRole('button', { name: 'Edit' }).click();
    await form.getByLabel('Name', { exact: true }).fill('Federn Petrov GmbH');
    await form.getByText('Is manufacturer').click();
    await save.click();
    await expect(view.getByRole('heading', { level: 1 })).toContainText('Federn Petrov GmbH');
    await expect(view).toContainText('Is manufacturer');
    await page.getByRole('button', { name: 'Back' }).last().click();
    await expect(list.getByText('Federn Petrov GmbH')).toBeVisible();
  });
});
