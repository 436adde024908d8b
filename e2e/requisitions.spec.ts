/*
 * Takes a purchase requisition through two browser sessions. The first user creates it from a
 * spare part, adds a line and a photo and submits it; a second user, in a browser context of her
 * own, validates it; the first session, still showing the old status, then has its edit turned
 * down. Both sessions work on the same stored document, so the steps of that test build on each
 * other and cannot be reordered. The other test starts at a work order and checks that the
 * requisition stays tied to it. Rules on the demo object change how chosen requests are answered
 * between the steps.
 */
import type { Page } from '@playwright/test';
import { loseAnswer, openStockTile } from './documents';
import { answerAlert, Demo, equip, expect, openWorkOrder, signIn, test } from './support';

/**
 * The page is a parameter because the first test drives two of them, page and validator. The scope
 * keeps buttons and labels of the same name on other screens out of the match.
 */
const requisition = (page: Page) => page.locator('page-purchase-requisitions-create');

/**
 * Has to run before the first save, with the form open. The value is looked up in the modal that
 * the row opens, which is an element of its own beside the form.
 */
async function giveReason(page: Page, reason: string) {
  await requisition(page).locator('freefield-row', { hasText: 'Reason' }).click();
  await page.locator('page-modal-search-freefield').getByText(reason).click();
}

test.describe('a part runs out', () => {
  test.use({ user: 'bruno@nord.example' });

  test('its requisition needs a few taps, and is decided on the phone', async ({ page, browser, demo, request }) => {
    await equip(page);
    await signIn(page, demo.user);
    await openStockTile(page, 'Spare parts');
    await page.getByPlaceholder('Search').fill('IG-8010');
    await page.locator('page-stock-spare-parts-list ion-item', { hasText: 'IG-8010' }).click();
    await page.getByRole('button', { name: 'Create requisition' }).click();
    await giveReason(page, 'Repair');
    // Set just before the save, so that signing in and searching run without it. It stays in force
    // until the clear below, when the form for the line is already open.
    await demo.rules(loseAnswer('POST A/purchase/requisitions'));
    await requisition(page).getByRole('button', { name: 'Save requisition' }).click();

    // The part is there already.
    const line = page.locator('page-purchase-requisitions-sp');
    // The focus matters for the typing below: keyboard.type sends its keys to whatever has the
    // focus.
    await expect(line.getByLabel('Quantity')).toBeFocused();
    await demo.clear();
    await expect(line).toContainText('IG-8010');
    await page.keyboard.type('2');
    await line.getByText('Requested date').click();
    await page.getByRole('button', { name: 'OK' }).click();
    await line.locator('picker-row', { hasText: 'Supplier' }).click();
    // This choice has to survive the later edit of the quantity, whose PUT is checked for supplier
    // id 3.
    await page.locator('page-modal-search-supplier').getByText('Osaka Seiki').click();
    await line.getByRole('button', { name: 'Insert Spare Part' }).click();

    // The locator is evaluated anew at each use, so it follows the line through insert and edit.
    // As text checks and clicks accept one match only, a second line would make them fail.
    const stored = requisition(page).locator('document-lines ion-item-sliding');
    await expect(stored).toContainText('2 pc');
    await requisition(page).getByRole('button', { name: 'Take a photo' }).click();
    await expect(requisition(page).locator('attachment-list')).toContainText('.jpg');

    // What is typed and dropped was never there; what is changed keeps its supplier.
    await stored.click();
    await line.getByLabel('Quantity').fill('9');
    // The 9 has not been saved, so closing asks first. OK drops it, and the list must still read 2
    // pc.
    await line.getByRole('button', { name: 'Close' }).click();
    await answerAlert(page, 'OK', 'Not saved data');
    await expect(stored).toContainText('2 pc');
    await stored.click();
    await line.getByLabel('Quantity').fill('3');
    await expect(line).toContainText('Osaka Seiki');
    await line.getByRole('button', { name: 'Save modifications' }).click();
    // The request may be recorded a little after the click, hence the poll. Until a PUT is there,
    // [0]?.body is undefined and the poll tries again. toMatchObject ignores the other fields of
    // the body.
    await expect
      .poll(async () => (await demo.requests('PUT', '/details/'))[0]?.body)
      .toMatchObject({ requisition_qty: 3, requisition_details_supplier_id: 3 });

    // The first attempt to submit meets the 403 and must leave the status at 0. Created. With
    // times: 1 the rule is then used up, so the same two clicks succeed the second time.
    await demo.rules({ match: 'PUT A/purchase/requisitions', times: 1, refuse: { code: 403, message: 'Not today' } });
    const submit = requisition(page).getByRole('button', { name: 'Submit' });
    await submit.click();
    const validators = page.locator('page-purchase-requisitions-submit');
    await validators.getByText('Marta Nowak').click();
    await answerAlert(page, 'Close', 'Not today');
    await expect(requisition(page).getByText('0. Created')).toBeVisible();
    await submit.click();
    await validators.getByText('Marta Nowak').click();
    await expect(requisition(page).getByText('5. Submitted')).toBeVisible();

    // A new context has its own cookies and storage. A second page in the first context would
    // share the first user's session.
    const validator = await (await browser.newContext()).newPage();
    const her = new Demo(request, 'marta@nord.example');
    await signIn(validator, her.user);
    await openStockTile(validator, 'Requisitions');
    const row = validator.locator('page-purchase-requisitions-list ion-item', { hasText: 'IG-8010' });
    await row.click();
    // With the PUT dropped, declining must end in a toast and leave 5. Submitted in place. The
    // validation further down needs a document that was not declined after all.
    await her.rules({ match: 'PUT A/purchase/requisitions', drop: true });
    const decline = requisition(validator).getByText('Decline', { exact: true });
    await decline.click();
    await validator.locator('ion-alert input').fill('There are two in the cage');
    await answerAlert(validator, 'Save', 'reason');
    await expect(validator.locator('ion-toast', { hasText: 'not connected' })).toBeVisible();
    await expect(requisition(validator).getByText('5. Submitted')).toBeVisible();
    await her.clear();
    await requisition(validator).getByRole('button', { name: 'Validation' }).click();
    await answerAlert(validator, 'OK', 'Are you sure to valid?');
    await expect(requisition(validator).getByText('6. Validated')).toBeVisible();
    // Ionic keeps the screens below the current one in the DOM, each with its own Back button; the
    // last one belongs to the screen on top.
    await validator.getByRole('button', { name: 'Back' }).last().click();
    // The row was clicked before the validation but is looked up again here, so this shows whether
    // the list has taken over the new status.
    await expect(row).toContainText('6. Validated');

    // Who comes too late learns it.
    await requisition(page).getByText('5. Submitted').click();
    await requisition(page).getByLabel('Description').fill('Two flame detectors');
    await requisition(page).getByRole('button', { name: 'Save modifications' }).click();
    await answerAlert(page, 'Close', 'Nothing has been changed');
    await expect(requisition(page).getByText('6. Validated')).toBeVisible();
  });
});

test.describe('a supervisor at a work order', () => {
  test.use({ user: 'henrik@nord.example' });

  test('asks for parts that belong to it, and finds them there again', async ({ page, demo }) => {
    await signIn(page, demo.user);
    await openWorkOrder(page, demo, 4003);
    const order = page.locator('page-wo-execute');
    await order.getByRole('button', { name: /^Spare parts/ }).click();
    await order.getByRole('button', { name: 'Create requisition', exact: true }).click();
    await requisition(page).getByLabel('Description').fill('Seals for the press');
    await giveReason(page, 'Repair');
    await requisition(page).getByRole('button', { name: 'Save requisition' }).click();
    await expect(requisition(page).getByText('0. Created')).toBeVisible();
    // The screen already reads 0. Created, so the POST has been made and needs no polling. Its
    // requisition_wo_id has to be 4003, the work order opened above.
    const [sent] = await demo.requests('POST', '/purchase/requisitions');
    expect(sent!.body).toMatchObject({ requisition_wo_id: 4003, requisition_status: -1 });
    await page.getByRole('button', { name: 'Back' }).last().click();
    await order.locator('ion-item', { hasText: 'Requisitions' }).click();
    const rows = page.locator('page-purchase-requisitions-list ion-item');
    // The count comes first: more than one row would mean that the list is not limited to this
    // work order.
    await expect(rows).toHaveCount(1);
    await expect(rows).toContainText('Seals for the press');
  });
});
