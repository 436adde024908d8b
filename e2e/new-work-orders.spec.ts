/*
 * Creates and edits work orders as a user does, then reads from the server what has arrived.
 * fillIn() fills the form but leaves sending it to the test, and created() fetches the orders of a
 * given name in full. In between, demo.rules() makes requests fail and demo.clear() ends that
 * before the app syncs, so that lost or doubled data would show.
 */
import type { Page } from '@playwright/test';
import { answerAlert, Demo, equip, expect, openTile, reader, scribble, signIn, test } from './support';

test.use({ allowedErrors: [/Failed to load resource/] });

/** The label of an asset. */
const LABEL = 'https://plant.example/label?eq_code=A/B#1';

const openTab = (page: Page, name: string) => page.locator('ion-tab-button', { hasText: name }).click();

async function fillIn(page: Page, name: string) {
  await openTile(page, 'Create work order');
  const form = page.locator('page-wo-create');
  // Later checks count on one jpg, so the photo must be in the form before it is sent.
  await expect(form.getByText('Attachment 1')).toBeVisible();
  await form.getByRole('button', { name: 'Scan' }).click();
  await form.getByLabel('Work Order Name').fill(name);
  await form.getByRole('button', { name: 'Safety defect' }).click();
  await form.getByRole('button', { name: 'Today' }).click();
  return form;
}

async function created(page: Page, { user }: Demo, name: string) {
  const read = await reader(page, user);
  const { data } = await read('/maintenance/work_orders', { p: 1, q: name, page_type: 'i_created', list_type: 'all' });
  // The list serves only to find the ids; details such as attachments come from reading each
  // order. Expected arrays have to match in length, so an order that was created twice fails the
  // test.
  return Promise.all(data.items.map(({ id }: { id: number }) => read(`/maintenance/work_orders/${id}`)));
}

test('a work order takes a photo, a scan, a name and two taps', async ({ page, context, demo }) => {
  await equip(context, LABEL);
  await signIn(page, demo.user);
  await openTab(page, 'Maint.');
  const form = await fillIn(page, 'Guard rail is loose');
  await expect(form.getByText('A/B#1 Conveyor between lines A and B')).toBeVisible();
  await form.getByRole('button', { name: 'Create' }).click();
  await expect(form).toBeHidden();
  // The form may close before the server has everything, so the question is repeated until the
  // answer fits.
  await expect
    .poll(() => created(page, demo, 'Guard rail is loose'))
    .toMatchObject([
      {
        wo: { asset_code: 'A/B#1', type_code: 'SAF', priority_code: '2', wo_status: 0 },
        attachments: [{ ext: 'jpg' }],
      },
    ]);
});

// In the first case the server replies with an error, in the second no reply comes at all. The app
// has to keep the photo in both.
for (const [name, rule, message] of [
  ['is refused', { refuse: { code: 507, message: 'The file store is full.' } }, 'The file store is full.'],
  ['finds no network', { drop: true }, 'not connected to the network'],
] as const) {
  test(`a photo that ${name} waits on the phone until the server has it`, async ({ page, context, demo }) => {
    await equip(context, LABEL);
    await signIn(page, demo.user);
    await openTab(page, 'Maint.');
    const form = await fillIn(page, `Photo ${name}`);
    await form.getByText('Attachment 1').click();
    // A natural width shows that the picture was really decoded; an img element alone would also
    // be there for a broken one.
    await expect(page.locator('page-modal-image-viewer img')).toHaveJSProperty('naturalWidth', 300);
    await page.locator('page-modal-image-viewer').getByRole('button', { name: 'Back' }).click();
    // The rule concerns the files only, so the work order itself gets through and is found below
    // without attachments.
    await demo.rules({ match: 'POST M/files', ...rule });
    await form.getByRole('button', { name: 'Create' }).click();
    await expect(page.getByText(message)).toBeVisible();
    await page.locator('ion-alert, ion-toast', { hasText: message }).getByRole('button', { name: 'Close' }).click();
    expect(await created(page, demo, `Photo ${name}`)).toMatchObject([{ attachments: [] }]);

    await demo.clear();
    await page.getByRole('button', { name: 'Click to sync' }).click();
    await answerAlert(page, 'OK', 'synchronisation has been successful');
    await openTile(page, 'Those I created');
    await page.getByText(`Photo ${name}`).click();
    const files = page.locator('wo-files');
    await files.getByRole('button', { name: 'Attachments' }).click();
    await files.getByRole('button', { name: 'Options' }).click();
    await files.getByRole('button', { name: 'Edit' }).click();
    // The slash would split a path or an address if the name were put into one unescaped.
    await page.locator('ion-alert input').fill('Pump 1/2');
    await answerAlert(page, 'OK');
    await files.getByText('Pump 1/2').click();
    await expect(page.locator('page-modal-image-viewer img')).toHaveJSProperty('naturalWidth', 300);
  });
}

test('work orders created without network survive the end of the app, and reach the server whole and once', async ({
  page,
  context,
  demo,
}) => {
  await equip(context, LABEL);
  await signIn(page, demo.user);
  await openTab(page, 'Maint.');
  // The first one reaches the server, but the reply doesn't come back.
  await demo.rules(
    { match: 'POST M/maintenance', drop: true },
    { match: 'POST M/files', drop: true },
    { match: 'POST M/maintenance/work_orders', drop: 'after', times: 1 },
  );
  let form = await fillIn(page, 'Belt slips');
  await form.getByRole('button', { name: 'Create' }).click();
  await expect(page.getByText('not connected to the network')).toBeVisible();

  await openTile(page, 'Those I created');
  await page.getByText('Belt slips').click();
  // An order that isn't synced opens in the form it was created with, so the same locator finds it
  // again.
  await expect(form.getByText('Work order not synced')).toBeVisible();
  await form.getByRole('button', { name: 'Start', exact: true }).click();
  await page.getByRole('button', { name: 'OK' }).click();
  await expect(form.getByRole('button', { name: 'Start', exact: true })).toBeDisabled();
  // The sign < has to arrive as text within HTML; the check at the end accepts either way of
  // escaping it.
  await form.getByLabel('Feedback').fill('Tension < 40 N');
  await form.getByRole('button', { name: 'Save' }).first().click();
  await form.getByText('Worked Hours').click();
  await page.getByLabel('Hours', { exact: true }).fill('2');
  await page.getByRole('button', { name: 'OK' }).click();
  await expect(form.getByText('02:00')).toBeVisible();
  await scribble(form.locator('canvas'));
  await form.getByRole('button', { name: 'Save' }).last().click();
  await page.getByRole('button', { name: 'OK' }).click();
  await expect(form).toBeHidden();

  // A new page in the same context shares the stored data but none of the memory, much like an app
  // that is started again.
  await page.close();
  const restarted = await context.newPage();
  await signIn(restarted, demo.user);
  await openTab(restarted, 'Maint.');
  // The rules still hold, so a second order joins the first in waiting.
  form = await fillIn(restarted, 'Belt is worn');
  await form.getByRole('button', { name: 'Create' }).click();
  await expect(form).toBeHidden();

  await demo.clear();
  await restarted.getByRole('button', { name: 'Click to sync' }).click();
  await expect(restarted.getByText('synchronisation has been successful')).toBeVisible();
  const [employee] = (await created(restarted, demo, 'Belt slips'))[0].employees;
  expect(employee).toMatchObject({ employee_code: demo.user, wo_worked_hour: '02:00' });
  // The server had already created this order when its reply was lost. A single entry shows that
  // the sync did not create it again, and its fields show that the later steps were added to it.
  expect(await created(restarted, demo, 'Belt slips')).toMatchObject([
    {
      wo: { wo_status: 6, wo_feedback: expect.stringMatching(/<p>Tension &(lt|#60); 40 N<\/p>/) },
      acceptance: { base64: expect.stringMatching(/^data:image\/png/) },
      attachments: [{ ext: 'jpg' }],
    },
  ]);
  expect(await created(restarted, demo, 'Belt is worn')).toMatchObject([{ attachments: [{ ext: 'jpg' }] }]);
});

test.describe('far from the plant', () => {
  // With a clock behind UTC, a date that is read and written back carelessly moves: midnight UTC
  // in winter is 19:00 of the day before in New York.
  test.use({ user: 'E104', timezoneId: 'America/New_York' });

  test('an edited name changes nothing but the name', async ({ page, demo }) => {
    const read = await reader(page, demo.user);
    // The state before the edit is the measure for the comparison at the end.
    const { wo } = await read('/maintenance/work_orders/4017');
    await signIn(page, demo.user);
    await openTab(page, 'Maint.');
    await openTile(page, 'All work orders');
    await page.getByPlaceholder('Search').fill('4017');
    // Rows from before the search may still be there, so the number picks the right one.
    await page.locator('page-wo-list work-order-item').filter({ hasText: '4017' }).click();
    await page.locator('page-wo-execute').getByRole('button', { name: 'Edit' }).first().click();
    await page.getByLabel('Work Order Name').fill('Back from the supplier');
    await page.getByRole('button', { name: 'Update work order' }).click();
    await expect(page.getByText('Successfully updated')).toBeVisible();
    // toEqual compares every field, so a shifted date or a lost value fails as well as a wrong
    // name.
    expect((await read('/maintenance/work_orders/4017')).wo).toEqual({ ...wo, wo_name: 'Back from the supplier' });
  });
});
