/*
 * Follows one failure from its report to the confirmed repair, through five people who are signed
 * in at the same time, each in a browser context of their own. They share nothing but the server,
 * so what one of them saves has to show up on another's screen. The steps must run in this order:
 * the request becomes a work order, stock and a tool are issued to it, the repair is synchronised,
 * and a missing part is bought. Several screens stay open between steps, and later steps carry on
 * from where a person stopped.
 */
import type { Browser, Locator, Page } from '@playwright/test';
import { openStockTile } from './documents';
import { answerAlert, expect, signIn, test } from './support';

// Five people work through a whole day.
test.slow();

/**
 * Stands in the label that the operator scans, begins the label of the temperature parameter, and
 * names the row looked up in the report.
 */
const ASSET = 'LT-201';
/**
 * The thread through the day: it is typed once as the name of the request, and then finds the
 * notification, the work order, the picker entries and the report cell. It must not fit another
 * record, because a click on several matches fails.
 */
const FAILURE = 'Leak test bench does not see its parts';
/**
 * Must be the displayed name of the person who signs in as malik, since he looks for himself among
 * the employees of the order.
 */
const TECHNICIAN = 'Malik Osei';

/** A phone or handheld of one person: it reads the labels that `labels` names, one after the other. */
async function arrive(browser: Browser, first_name: string, ...labels: string[]): Promise<Page> {
  // A context has its own cookies and storage, so the five logins do not disturb one another.
  const page = await (await browser.newContext()).newPage();
  // An init script runs before the app's own scripts, so the camera and the scanner are in place
  // when the app starts. The labels are handed over as data, because the function cannot reach
  // variables of the test.
  await page.addInitScript((texts) => {
    // Draws a rectangle and wraps the callback of toBlob in a promise, so a photo arrives as a
    // JPEG blob without a real camera.
    const picture = () => {
      const canvas = document.createElement('canvas');
      canvas.getContext('2d')!.fillRect(20, 20, 200, 100);
      return new Promise<Blob>((resolve) => canvas.toBlob((blob) => resolve(blob!), 'image/jpeg'));
    };
    // A scan uses up one label. With EL-6122 alone in the list, the first scan returns it and a
    // second would return null.
    Object.assign(window, { deviceStandIn: { picture, scanner: () => texts.shift() ?? null } });
  }, labels);
  await signIn(page, `${first_name}@nord.example`);
  return page;
}

async function openTile(page: Page, tab: string, name: string) {
  // Tiles of another tab can remain in the document, so the search is limited to visible ones
  // after the tab is chosen.
  await page.locator('ion-tab-button', { hasText: tab }).click();
  await page.locator('.tile:visible', { hasText: name }).click();
}

/**
 * Screens lie on top of one another and those beneath keep their buttons, so the last Back is the
 * one of the top screen.
 */
const back = (page: Page) => page.getByRole('button', { name: 'Back', exact: true }).last().click();

/** Back to the tiles, whatever lies open. */
async function goHome(page: Page) {
  const tile = page.locator('.tile:visible').first();
  // Closes one screen per round and waits until the count has dropped before looking again. With
  // three screens open it goes from 3 to 2 to 1; without the wait, a second press could come
  // during the transition. If a tile is already visible, nothing is pressed.
  while (!(await tile.isVisible())) {
    const screens = page.locator('ion-nav > .ion-page');
    const open = await screens.count();
    await back(page);
    await expect(screens).toHaveCount(open - 1);
  }
}

/** Searches a picker, and takes what it finds. */
async function pick(page: Page, row: Locator, picker: string, text: string) {
  // The row opens the picker. The first hit is taken, so the text has to be specific enough, and
  // waiting for the picker to go keeps the next step from acting beneath it.
  await row.click();
  const list = page.locator(picker);
  await list.getByPlaceholder('Search').fill(text);
  await list.locator('ion-item', { hasText: text }).first().click();
  await expect(list).toHaveCount(0);
}

test('a failure is reported, repaired, paid for and counted within one day', async ({ browser }) => {
  // Everybody signs in before the failure is reported, with the labels they will scan later
  // already queued. The operator's label is a web address that carries the asset in eq_code, while
  // the others are bare codes.
  const requester = await arrive(browser, 'frieda', `https://plant.example/label?eq_code=${ASSET}`);
  const supervisor = await arrive(browser, 'konrad');
  const technician = await arrive(browser, 'malik', `${ASSET}-TEMP`);
  const storekeeper = await arrive(browser, 'agnes', 'EL-6122');
  const buyer = await arrive(browser, 'victor', 'EL-6200');

  await test.step('the operator reports it with a photo', async () => {
    await openTile(requester, 'Requests', 'New request');
    const form = requester.locator('page-mr-create');
    // No photo button is pressed: opening the form from its tile already brings the first
    // attachment.
    await expect(form.getByText('Attachment 1')).toBeVisible();
    await form.getByRole('button', { name: 'Scan' }).click();
    // The text is typed on the keyboard rather than into a named field, so the scan must first
    // have moved the focus here or the keys would go elsewhere.
    await expect(form.getByLabel('Request name')).toBeFocused();
    await requester.keyboard.type(FAILURE);
    await requester.keyboard.press('Enter');
    await answerAlert(requester, 'OK');
    await expect(form).toBeHidden();
  });

  await test.step('the supervisor hears of it, and gives it to a technician', async () => {
    // The name is matched by its beginning, whatever follows it, and the last match is the button
    // of the top screen.
    await supervisor
      .getByRole('button', { name: /^Notifications/ })
      .last()
      .click();
    await supervisor.locator('page-modal-notification').getByText(FAILURE).click();
    await supervisor.getByRole('button', { name: 'Accept' }).click();
    await answerAlert(supervisor, 'Accept');
    await supervisor.locator('ion-footer').getByRole('button', { name: 'Schedule work order' }).click();
    const employee = supervisor.getByText('Employee', { exact: true });
    await pick(supervisor, employee, 'page-modal-search-employee', TECHNICIAN);
    await supervisor.getByRole('button', { name: 'Allocate work order' }).click();
    // The request screen must be gone before goHome starts counting screens, or its count would be
    // taken in mid-transition.
    await expect(supervisor.locator('page-mr-view')).toHaveCount(0);
    await goHome(supervisor);
  });

  // Declared outside the steps because the repair goes on in this same open screen after the
  // storekeeper's part.
  const order = technician.locator('page-wo-execute');
  await test.step('the technician has the work order on the phone', async () => {
    await openTile(technician, 'Maint.', 'To Execute');
    await technician.locator('work-order-item', { hasText: FAILURE }).click();
    await expect(order.getByRole('button', { name: 'Start', exact: true })).toBeVisible();
    // The attachments are opened while there is still a network, and the .jpg is the photo that
    // the operator took.
    await order.getByRole('button', { name: 'Attachments' }).click();
    await expect(order.locator('wo-files')).toContainText('.jpg');
  });

  await test.step('the storekeeper issues a sensor and a tool for it', async () => {
    await openStockTile(storekeeper, 'Issues');
    await storekeeper.locator('page-stock-issues-list').getByRole('button', { name: 'Add' }).click();
    const issue = storekeeper.locator('page-stock-issues-create');
    const row = (name: string) => issue.locator('picker-row', { hasText: name });
    await pick(storekeeper, row('Requester'), 'page-modal-search-employee', TECHNICIAN);
    await pick(storekeeper, row('Work order'), 'page-modal-search-wo', FAILURE);
    // The issue is saved before a part is added to it.
    await issue.getByRole('button', { name: 'Save issue' }).click();
    await issue.getByRole('button', { name: 'Add a spare part' }).click();
    const line = storekeeper.locator('page-stock-issues-sp');
    await line.locator('ion-footer').getByRole('button', { name: 'Scan' }).click();
    // The scan fills in the part and moves the focus to the quantity, which then takes the typed
    // 1; Enter books the line.
    await expect(line.getByLabel('Issued Quantity')).toBeFocused();
    await storekeeper.keyboard.type('1');
    await storekeeper.keyboard.press('Enter');
    // The second list on this screen holds the lines already booked, so the part appearing there
    // shows that Enter worked.
    await expect(line.locator('ion-list').nth(1)).toContainText('EL-6122');
    await line.getByRole('button', { name: 'Close' }).click();

    const approvers = storekeeper.locator('page-stock-issues-submit');
    // One person is chosen for both stages here. The status must read Submitted before the
    // signature and the validation follow.
    await issue.getByText('Pre-submit', { exact: true }).click();
    await approvers.getByText('Agnes Thal').click();
    await issue.getByText('Pre-validate', { exact: true }).click();
    await approvers.getByText('Agnes Thal').click();
    await expect(issue.getByText('5. Submitted')).toBeVisible();
    const pad = issue.locator('signature-pad canvas');
    await pad.scrollIntoViewIfNeeded();
    // A click on the pad leaves the mark that serves as the signature, and it comes before
    // Validation is pressed.
    await pad.click();
    await issue.getByRole('button', { name: 'Validation' }).click();
    await answerAlert(storekeeper, 'OK', 'Are you sure to valid?');
    await expect(issue.getByText('6. Validated')).toBeVisible();
    await goHome(storekeeper);

    await openStockTile(storekeeper, 'Tools');
    // The tool is issued to the same technician and order, and its screen stays open so that the
    // return can begin there later.
    await storekeeper.locator('page-stock-tools-list').getByText('Insulation tester').click();
    await storekeeper.getByRole('button', { name: 'Issue tool' }).click();
    const tool = storekeeper.locator('page-stock-tools-issue');
    await pick(storekeeper, tool.getByText('Requester'), 'page-modal-search-employee', TECHNICIAN);
    await pick(storekeeper, tool.getByText('Work order'), 'page-modal-search-wo', FAILURE);
    await tool.locator('ion-footer').getByRole('button', { name: 'Issue tool' }).click();
    await expect(storekeeper.locator('page-stock-tools-view')).toContainText(TECHNICIAN);
  });

  await test.step('the technician repairs it without network, and synchronises', async () => {
    // The app itself lies on the phone: only the server is out of reach.
    const server = /\/(tarvo|api)\//;
    // Keeping the pattern in a constant lets unroute below name the same one and lift the block
    // again.
    await technician.route(server, (route) => route.abort('internetdisconnected'));
    await order.getByRole('button', { name: 'Start', exact: true }).click();
    await answerAlert(technician, 'OK');
    // The status changes although the server cannot be reached, so it comes from the phone itself.
    await expect(order.locator('record-head status-badge')).toHaveText('5. On going');
    const feedback = order.locator('wo-feedback');
    await feedback.getByRole('textbox').fill('Sensor replaced; the light barrier is next');
    await feedback.getByRole('button', { name: 'Save' }).click();
    await expect(feedback).toContainText('the light barrier is next');
    await order.locator('wo-employees ion-item', { hasText: TECHNICIAN }).click();
    const hours = technician.locator('page-wo-execute-employee');
    await hours.getByText('Worked Hours').click();
    // One press makes one worked hour.
    await technician.getByRole('button', { name: 'Hours +1' }).click();
    await technician.getByRole('button', { name: 'OK' }).click();
    await hours.getByRole('button', { name: 'Save' }).click();
    await expect(hours).toHaveCount(0);
    await order.getByRole('button', { name: 'Finish work order' }).click();
    // Listening starts before the confirmation, since the request can fail at once. Awaiting it
    // afterwards makes sure that this attempt is over before the network returns, so that the sync
    // button has something left to send.
    const lost = technician.waitForEvent('requestfailed');
    await answerAlert(technician, 'OK');
    await expect(order.locator('record-head status-badge')).toHaveText('6. Finished');
    await lost;

    await technician.unroute(server);
    await order.getByRole('button', { name: 'Click to sync off-line data' }).click();
    await answerAlert(technician, 'OK', 'successful');
    await goHome(technician);
  });

  await test.step('he reads the temperature of the bench', async () => {
    await openTile(technician, 'Assets', 'Parameters');
    // The scan returns LT-201-TEMP and leads straight to the parameter, without a search in the
    // list.
    await technician.getByRole('button', { name: 'Scan' }).click();
    const parameter = technician.locator('page-asset-parameter');
    await parameter.getByRole('textbox', { name: 'Reading' }).fill('51');
    await parameter.getByRole('button', { name: 'Save' }).click();
    // The reading is looked for in the table of the chart, with its unit, so it has been stored
    // and read back into the history.
    await expect(parameter.locator('data-chart table')).toContainText('51 °C');
  });

  await test.step('the tool comes back, and the missing light barrier is asked for', async () => {
    // The storekeeper still has the tool open from the issue, which is why nothing is navigated to
    // first.
    await storekeeper.getByRole('button', { name: 'Return tool' }).click();
    const tool = storekeeper.locator('page-stock-tools-return');
    await pick(storekeeper, tool.getByText('Requester'), 'page-modal-search-employee', TECHNICIAN);
    await tool.locator('ion-footer').getByRole('button', { name: 'Return tool' }).click();
    await expect(storekeeper.getByRole('img', { name: 'In stock' })).toBeVisible();
    await goHome(storekeeper);

    await openStockTile(storekeeper, 'Spare parts');
    await storekeeper.getByPlaceholder('Search').fill('EL-6200');
    await storekeeper.locator('page-stock-spare-parts-list ion-item', { hasText: 'EL-6200' }).click();
    await storekeeper.getByRole('button', { name: 'Create requisition' }).click();
    const requisition = storekeeper.locator('page-purchase-requisitions-create');
    await requisition.locator('freefield-row', { hasText: 'Reason' }).click();
    await storekeeper.locator('page-modal-search-freefield').getByText('Repair').click();
    // Saving leads on to the form for the line without another button, unlike the issue, where a
    // part has to be added explicitly.
    await requisition.getByRole('button', { name: 'Save requisition' }).click();
    const line = storekeeper.locator('page-purchase-requisitions-sp');
    await line.getByLabel('Quantity').fill('2');
    await line.getByText('Requested date').click();
    // Accepts the date that the picker offers.
    await storekeeper.getByRole('button', { name: 'OK' }).click();
    await line.getByRole('button', { name: 'Insert Spare Part' }).click();
    await requisition.getByRole('button', { name: 'Submit' }).click();
    // The chosen approver is the buyer, who has to find the requisition in his own list in the
    // next step.
    await storekeeper.locator('page-purchase-requisitions-submit').getByText('Victor Blanc').click();
    await expect(requisition.getByText('5. Submitted')).toBeVisible();
  });

  // Both helpers take the page as a parameter, because the supervisor and the buyer approve the
  // same order one after the other.
  const purchase = (page: Page) => page.locator('page-purchase-orders-create');
  const approve = async (page: Page) => {
    await purchase(page).getByRole('button', { name: 'Approve' }).click();
    await answerAlert(page, 'OK', 'Are you sure');
  };
  await test.step('the buyer accepts the requisition and orders the part', async () => {
    await openStockTile(buyer, 'Requisitions');
    // More than one entry may mention this part, so the first one in the list is opened.
    await buyer.locator('page-purchase-requisitions-list ion-item', { hasText: 'EL-6200' }).first().click();
    const requisition = buyer.locator('page-purchase-requisitions-create');
    await requisition.getByRole('button', { name: 'Validation' }).click();
    await answerAlert(buyer, 'OK', 'Are you sure to valid?');
    await expect(requisition.getByText('6. Validated')).toBeVisible();
    await goHome(buyer);

    await openStockTile(buyer, 'Purchase Orders');
    await buyer.locator('page-purchase-orders-list').getByRole('button', { name: 'Add' }).click();
    await purchase(buyer).locator('picker-row', { hasText: 'Supplier' }).click();
    await buyer.locator('page-modal-search-supplier').getByText('Osaka Seiki').click();
    await purchase(buyer).getByLabel('Description').fill('Light barriers for the bench');
    await purchase(buyer).getByRole('button', { name: 'Save purchase order' }).click();
    await purchase(buyer).getByRole('button', { name: 'Add a spare part' }).click();
    const line = buyer.locator('page-purchase-orders-sp');
    await line.locator('ion-footer').getByRole('button', { name: 'Scan' }).click();
    // Focus on the quantity shows that the scanned part has been accepted, so quantity and price
    // are filled in for the right line.
    await expect(line.getByLabel('Quantity')).toBeFocused();
    await line.getByLabel('Quantity').fill('2');
    await line.getByLabel('Unit Price').fill('118');
    await line.getByRole('button', { name: 'Insert Spare Part' }).click();
    await expect(line.locator('ion-list').nth(1)).toContainText('EL-6200');
    await line.getByRole('button', { name: 'Close' }).click();
    // The workflow is submitted after the line form is closed, since the button belongs to the
    // order beneath it.
    await purchase(buyer).getByText('Submit Workflow').click();
    await answerAlert(buyer, 'OK', 'Are you sure');
    await expect(purchase(buyer).getByText('5. Submitted')).toBeVisible();
  });

  await test.step('the supervisor releases the money, and the buyer the order', async () => {
    await openStockTile(supervisor, 'Purchase Orders');
    await supervisor.locator('page-purchase-orders-list ion-item', { hasText: 'Light barriers for the bench' }).click();
    await approve(supervisor);
    // The first approval does not validate the order but passes it to the next stage; the buyer's
    // approval then brings it to 6.
    await expect(purchase(supervisor).getByText('– Einkaufsleitung')).toBeVisible();
    await goHome(supervisor);
    // The buyer still shows the order as it was before the supervisor's approval, so he leaves it
    // and opens it again from the list.
    await back(buyer);
    await buyer.locator('page-purchase-orders-list ion-item', { hasText: 'Light barriers for the bench' }).click();
    await approve(buyer);
    await expect(purchase(buyer).getByText('6. Validated')).toBeVisible();
  });

  await test.step('the supervisor confirms the work', async () => {
    await openTile(supervisor, 'Maint.', 'To Confirm');
    await supervisor.locator('work-order-item', { hasText: FAILURE }).click();
    const finished = supervisor.locator('page-wo-execute');
    // Opening a finished order brings up a notice, which has to be closed before the buttons
    // beneath it can be used.
    await answerAlert(supervisor, 'Close', 'already finished');
    await finished.getByRole('button', { name: 'Feedback' }).click();
    // This feedback was written without a network, so seeing it here shows that the technician's
    // sync brought it over.
    await expect(finished).toContainText('Sensor replaced');
    await finished.getByRole('button', { name: 'Confirm work order' }).click();
    const verdict = supervisor.locator('page-modal-wo-confirm');
    await verdict.getByRole('radio').first().click();
    await verdict.getByRole('button', { name: 'Confirm', exact: true }).click();
    await expect(finished).toHaveCount(0);
    await goHome(supervisor);
  });

  await test.step('the report counts it, and leads to it', async () => {
    await openTile(supervisor, 'Assets', 'Reports');
    await supervisor.locator('page-reports-list').getByText('Maintenance overview').click();
    const table = supervisor.locator('page-reports-view data-table');
    // The first cell of the asset's row opens the details behind the figures, and the failure
    // listed there leads to the order itself.
    await table.getByRole('row', { name: ASSET }).getByRole('cell').first().click();
    await supervisor.locator('page-reports-view-details').getByRole('cell', { name: FAILURE }).click();
    await expect(supervisor.locator('page-wo-execute')).toContainText('7. Confirmed');
  });

  await test.step('the operator reads that it is done', async () => {
    await openTile(requester, 'Requests', 'My Requests');
    // The operator's form closed after the report, so she starts from the tiles, and her request
    // now names the work order that came of it.
    await requester.locator('request-item', { hasText: FAILURE }).click();
    await expect(requester.locator('page-mr-view')).toContainText('Work order [');
  });
});
