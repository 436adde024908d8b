/*
 * Holds back single answers of the server while the user goes on, and checks that a late answer
 * neither overwrites, repeats nor loses anything. hold() returns the function that lets the answer
 * through, so the tests share a shape: set the hold, trigger the request, act, release, check. The
 * hold must be set before the action that sends the request, and late enough not to catch earlier
 * ones. Where the screen alone would prove too little, the stored record is read through reader()
 * or the recorded request is examined.
 */
import { openStockTile, readLabels } from './documents';
import { answerAlert, expect, hold, openTile, openWorkOrder, reader, scribble, signIn, test } from './support';

/**
 * The button has to turn busy within two seconds, while the answer is still held.
 */
const READING = { timeout: 2_000 };

test.describe('a storekeeper who goes on before the answer', () => {
  test.use({ user: 'rosa@nord.example' });

  test('is not asked about one document over another', async ({ page, demo }) => {
    await readLabels(page, 'BL-5001');
    await signIn(page, demo.user);
    await openStockTile(page, 'Adjustments');
    const list = page.locator('page-stock-adjustments-list');
    await list.getByRole('button', { name: 'Add' }).click();
    const adjustment = page.locator('page-stock-adjustments-create');
    await adjustment.getByLabel('Description').fill('One set was torn');
    await adjustment.getByRole('button', { name: 'Save adjustment' }).click();
    await adjustment.getByRole('button', { name: 'Add a spare part' }).click();
    const line = page.locator('page-stock-adjustments-sp');
    await line.locator('ion-footer').getByRole('button', { name: 'Scan' }).click();
    await expect(line.getByLabel('Counted Quantity')).toBeFocused();
    await page.keyboard.type('3');
    await page.keyboard.press('Enter');
    // nth counts from zero, so this is the second list. Its text shows that the count has been
    // entered before the hold is set.
    await expect(line.locator('ion-list').nth(1)).toContainText('BL-5001');

    // The $ after the number limits the hold to the document itself; longer addresses below it
    // pass.
    const answer = await hold(page, /stock\/adjustments\/\d+$/);
    await line.getByRole('button', { name: 'Close' }).click();
    const validate = adjustment.getByRole('button', { name: 'Validation' });
    await validate.click();
    // The press is now waiting for the held answer. The user leaves and opens another document
    // before it arrives.
    await expect(validate).toHaveAttribute('aria-busy', 'true');
    await adjustment.getByRole('button', { name: 'Back' }).click();
    await list.locator('ion-item', { hasText: 'Yearly inventory' }).click();
    // This answer belongs to the adjustment that was left, and must not raise its question over
    // the one now open.
    answer();
    // Comes before the check for alerts, because a count of 0 is met at once while nothing has
    // happened yet. It says something only when the second document is on screen.
    await expect(adjustment.getByText('Browse spare parts (2000)')).toBeVisible();
    await expect(page.locator('ion-alert')).toHaveCount(0);
  });
});

test.describe('who orders a part that runs out', () => {
  test.use({ user: 'bruno@nord.example' });

  test('gets its line once, and with the quantity that he has corrected on the way', async ({ page, demo }) => {
    await signIn(page, demo.user);
    await openStockTile(page, 'Spare parts');
    await page.getByPlaceholder('Search').fill('IG-8010');
    await page.locator('page-stock-spare-parts-list ion-item', { hasText: 'IG-8010' }).click();
    await page.getByRole('button', { name: 'Create requisition' }).click();
    const requisition = page.locator('page-purchase-requisitions-create');
    await requisition.locator('freefield-row', { hasText: 'Reason' }).click();
    await page.locator('page-modal-search-freefield').getByText('Repair').click();
    // The first of two holds: the form for the line must open and take the focus although the new
    // requisition has not been read yet.
    const read = await hold(page, /purchase\/requisitions\/\d+$/);
    await requisition.getByRole('button', { name: 'Save requisition' }).click();
    const line = page.locator('page-purchase-requisitions-sp');
    const quantity = line.getByLabel('Quantity');
    await expect(quantity).toBeFocused();
    read();

    // Catches the insertion, whose address ends in /details/. An address with the number of a line
    // after it is not held.
    const add = await hold(page, /requisitions\/\d+\/details\/$/);
    await quantity.fill('2');
    await page.keyboard.press('Enter');
    // The 2 is already on its way when the 3 replaces it. Once the answer arrives, the form has to
    // treat the line as an existing one and keep the 3, so that saving sends a PUT and not a
    // second insertion.
    await quantity.fill('3');
    add();
    await line.getByRole('button', { name: 'Save modifications' }).click();
    await expect(line).toHaveCount(0);
    // One line proves that the save has not inserted again, and the body below proves that the
    // corrected 3 was sent.
    await expect(requisition.locator('document-lines ion-item-sliding')).toHaveCount(1);
    const [{ body }] = await demo.requests('PUT', '/details/');
    expect(body).toMatchObject({ requisition_qty: 3 });
  });
});

test.describe('who corrects his own report twice', () => {
  test.use({ user: 'E127' });

  test('keeps both corrections', async ({ page, demo }) => {
    await signIn(page, demo.user);
    await openTile(page, 'My Requests');
    await page.locator('request-item', { hasText: '3045 ' }).click();
    const view = page.locator('page-mr-view');
    const form = page.locator('page-mr-create');
    const edit = view.getByRole('button', { name: 'Edit' });
    await edit.click();
    const description = form.getByLabel('Request description');
    const save = form.getByRole('button', { name: 'Save' });
    await description.fill('DANGER: water on the floor');
    await save.click();
    await expect(page.getByText('Successfully updated')).toBeVisible();

    // Set after the message about the first save, so that this save is not caught. What is held is
    // the request for the record that comes with going back or with Edit.
    const answer = await hold(page, /requests\/requests\/\d+$/);
    await form.getByRole('button', { name: 'Back' }).click();
    await edit.click();
    // Edit has to wait for the fresh record. A form opened from the old copy would show the former
    // description, and the next save would write it back.
    await expect(edit).toHaveAttribute('aria-busy', 'true', READING);
    answer();
    await expect(description).toHaveValue('DANGER: water on the floor');
    await form.getByLabel('Request name').fill('Water');
    await save.click();
    // The toast of the first save may still show.
    const read = await reader(page, 'E121');
    // The record on the server is polled instead, until it has both the new name and the earlier
    // description. stringContaining allows for other text around it.
    await expect
      .poll(async () => (await read('/requests/requests/3045')).data.mr)
      .toMatchObject({ mr_name: 'Water', mr_description: expect.stringContaining('DANGER: water on the floor') });
    // The server can have the change before the form has its answer, so the test waits for Save to
    // settle before it leaves.
    await expect(save).not.toHaveAttribute('aria-busy');
    await form.getByRole('button', { name: 'Back' }).click();
    await expect(view.getByText('DANGER: water on the floor')).toBeVisible();
  });
});

test.describe('who confirms the repair that he has asked for', () => {
  test.use({ user: 'E130' });

  test('finds the downtime that still waits for the network, and confirms with it', async ({ page, demo }) => {
    await signIn(page, demo.user);
    await openTile(page, 'My Requests');
    await page.locator('request-item', { hasText: '3027 ' }).click();
    const open = page.locator('page-mr-view').getByRole('button', { name: 'Confirm' });
    const form = page.locator('page-modal-wo-confirm');
    const downtime = form.locator('ion-item', { hasText: 'Downtime' });
    await open.click();
    await downtime.getByText('03:20').click();
    // Only the hours change: 03:20 becomes 07:20, the value that has to be found again below.
    await page.getByLabel('Hours', { exact: true }).fill('7');
    // Dropping the PATCH keeps the new downtime from the server, so it exists only on the device.
    await demo.rules({ match: 'PATCH M/maintenance', drop: true });
    await page.getByRole('button', { name: 'OK' }).click();
    await expect(page.getByText('not connected')).toBeVisible();
    await form.getByRole('button', { name: 'Close' }).click();
    // The form is gone from the DOM, so the 07:20 seen after reopening comes from what the app has
    // kept and not from the old fields.
    await expect(form).toHaveCount(0);

    await open.click();
    await expect(downtime).toContainText('07:20');
    // Lifted before confirming, so that the waiting downtime and the confirmation can both get
    // through.
    await demo.clear();
    await form.getByRole('radio', { name: 'completely fixed as expected' }).click();
    await form.getByRole('button', { name: 'Confirm' }).click();
    await expect(form).toHaveCount(0);
    const read = await reader(page, 'E121');
    // Read from the server, because the form would show 07:20 even if it had never been sent.
    expect((await read('/maintenance/work_orders/4027')).wo).toMatchObject({ wo_status: 7, wo_downtime: '07:20' });
  });
});

test.describe('who signs a permit', () => {
  test.use({ user: 'E101' });

  test('answers, and says what there is to say, while the first answer is on its way', async ({ page, demo }) => {
    await signIn(page, demo.user);
    await openTile(page, 'Work permits', 'Maint.');
    await page.locator('page-wo-permits-list ion-item', { hasText: '801 ' }).click();
    const permit = page.locator('page-wo-permits');
    const checks = permit.locator('permit-lines ion-item');
    const answers = page.locator('page-wo-permits-checkbox');
    // There is no $ at the end, so everything below the lines of permit 801 is held as well.
    const arrive = await hold(page, /permits\/801\/lines/);
    await checks.filter({ hasText: 'Valves closed' }).click();
    await answers.getByText('G1 main valve').click();
    await answers.getByRole('button', { name: 'Save' }).click();
    await checks.filter({ hasText: 'Gas in the air' }).click();
    await answers.getByText('Below 10 % LEL').click();
    // Both answers must show before the server has replied to the first, and no check may still be
    // marked as required.
    await expect(permit.getByText('Below 10 % LEL')).toBeVisible();
    await expect(permit.getByText('Required')).toHaveCount(0);
    await permit.locator('.decision textarea').first().click();
    // Typed while the first answer is held. Its arrival must not redraw the field and lose the
    // words, which are looked for again after the signature.
    await page.keyboard.type('I have looked at everything myself');
    arrive();

    await permit.getByRole('button', { name: 'Sign', exact: true }).click();
    const pad = page.locator('page-modal-signature');
    await scribble(pad.locator('canvas'));
    await pad.getByRole('button', { name: 'OK' }).click();
    await answerAlert(page, 'OK');
    await expect(permit.locator('permit-level').first()).toContainText('Accepted');
    await expect(permit.getByText('I have looked at everything myself')).toBeVisible();
  });
});

test.describe('who keeps the moulds', () => {
  test.use({ user: 'E134' });

  test('corrects a use while it is saved, and ends it at once, loses nothing', async ({ page, demo }) => {
    await signIn(page, demo.user);
    await openTile(page, 'Moulds', 'Assets');
    await page.getByText('F-1001/2#A', { exact: true }).click();
    const mould = page.locator('page-asset-mould');
    const form = page.locator('page-asset-used-in');
    const quantity = form.getByLabel('Quantity');
    const save = form.getByRole('button', { name: 'Save' });
    await mould.getByRole('button', { name: 'Edit current use' }).click();
    await quantity.fill('18');
    const answer = await hold(page, /used_in\/\d+$/);
    // Not awaited here: the wait has to start before the click. Awaiting it after the click makes
    // sure that the 18 has left before the field is changed.
    const sent = page.waitForRequest(/used_in\/\d+$/);
    await save.click();
    await sent;
    await quantity.focus();
    // Puts the caret behind the 18, so that typing 40 makes 1840; fill would replace the number.
    await page.keyboard.press('End');
    await page.keyboard.type('40');
    answer();
    await expect(save).not.toHaveAttribute('aria-busy');
    // The answer to the save of 18 has arrived by now, and must not have put the 18 back.
    await expect(quantity).toHaveValue('1840');

    // Makes the mould slow to load after the second save. Finishing the use within that second
    // must still open the form with 1840, not with an older quantity.
    await demo.rules({ match: 'GET A/assets/moulds/', delay: 1_000 });
    await save.click();
    await expect(form).toBeHidden();
    await mould.getByRole('button', { name: 'Finish current use' }).click();
    await expect(quantity).toHaveValue('1840');
    await save.click();
    await expect(mould.getByRole('button', { name: 'New use' })).toBeVisible();
    await expect(page.locator('ion-alert')).toHaveCount(0);
  });
});

test('a technician who goes on before the answer finds his result and his words there', async ({ page, demo }) => {
  await signIn(page, demo.user);
  await openWorkOrder(page, demo, 4045);
  const order = page.locator('page-wo-execute');
  await order.getByRole('button', { name: 'Start', exact: true }).click();
  await answerAlert(page, 'OK');
  await order.locator('wo-tasks').getByRole('button', { name: 'Read the parameter' }).click();
  const task = page.locator('page-wo-execute-task');
  const reading = task.getByRole('textbox', { name: 'Reading' });
  await reading.fill('50');
  // Holds the answer to the reading of 50 that Enter sends, so that Action Done is pressed before
  // it is there.
  const taken = await hold(page, /\/readings\//);
  await reading.press('Enter');
  const done = task.getByRole('button', { name: 'Action Done' });
  await done.click();
  // The press has to wait for the reading and then go on by itself: the next text appears without
  // a second click.
  await expect(done).toHaveAttribute('aria-busy', 'true');
  taken();
  await expect(task).toContainText('Condition of the hoses');
  await task.getByRole('button', { name: 'Close' }).click();

  const feedback = order.locator('wo-feedback');
  const words = feedback.getByRole('textbox');
  await words.fill('The filter is clean');
  const saved = await hold(page, /maintenance\/sync$/);
  await feedback.getByRole('button', { name: 'Save' }).click();
  // pressSequentially does not clear the field first. The value at the end can be this sentence
  // alone only if saving has emptied the field at once.
  await words.pressSequentially('The belt is worn');
  saved();
  // The first sentence must appear as saved, while the late answer leaves the second one, not
  // saved yet, in the field.
  await expect(feedback).toContainText('The filter is clean');
  await expect(words).toHaveValue('The belt is worn');
});
