import type { Browser, Page } from '@playwright/test';
import { answerAlert, equip, expect, hold, openTile, reader, signIn, test } from './support';

/** The label of an asset. */
const LABEL = 'https://plant.example/label?eq_code=A/B#1';

async function report(page: Page, name: string) {
  await openTile(page, 'New request');
  await fillIn(page, name);
}

async function fillIn(page: Page, name: string) {
  const form = page.locator('page-mr-create');
  await expect(form.getByText('Attachment 1')).toBeVisible();
  await form.getByRole('button', { name: 'Scan' }).click();
  await expect(form.getByLabel('Request name')).toBeFocused();
  await page.keyboard.type(name);
  await page.keyboard.press('Enter');
  await answerAlert(page, 'OK');
  await expect(form).toBeHidden();
}

/** A supervisor finds the request among those that wait. */
async function validate(browser: Browser, who: string, name: string) {
  const page = await (await browser.newContext()).newPage();
  await signIn(page, who);
  await page.locator('ion-tab-button', { hasText: 'Requests' }).click();
  await openTile(page, 'Requests to valid');
  await page.locator('request-item', { hasText: name }).click();
  return page;
}

test.describe('after a long break', () => {
  test.use({ user: 'E127' });

  test('an expired login takes nothing of what was typed', async ({ page, context, demo }) => {
    await equip(context, LABEL);
    await signIn(page, demo.user);
    await openTile(page, 'New request');
    await expect(page.locator('page-mr-create').getByText('Attachment 1')).toBeVisible();
    await demo.expire();
    await fillIn(page, 'Belt squeaks');
    expect(await demo.requests('POST', 'files')).toHaveLength(1);
    await openTile(page, 'My Requests');
    await expect(page.locator('request-item', { hasText: 'Belt squeaks' })).toBeVisible();
  });
});

test.describe('sent in bad reception', () => {
  test.use({ user: 'E127' });

  test('a report whose answer was lost is there once, as it was last typed', async ({ page, context, demo }) => {
    await equip(context, LABEL);
    await signIn(page, demo.user);
    await openTile(page, 'New request');
    const form = page.locator('page-mr-create');
    await expect(form.getByText('Attachment 1')).toBeVisible();
    await form.getByRole('button', { name: 'Scan' }).click();
    await form.getByLabel('Request name').fill('Belt torn');
    await form.getByText('Error Message').click();
    const picker = page.locator('page-modal-search-error-message');
    await picker.locator('input').fill('Drive fault 123');
    await picker.locator('ion-item', { hasText: 'New' }).click();

    // Nor can the app look what has become of it.
    await demo.rules({ match: 'POST M/requests', times: 1, drop: 'after' });
    const create = form.getByRole('button', { name: 'Create' });
    const letGo = await hold(page, /requests\/requests$/);
    await create.click();
    await expect.poll(() => demo.requests('GET', '/requests/requests')).toHaveLength(1);
    await demo.rules({ match: 'GET M/requests', times: 1, drop: true });
    letGo();
    await expect(page.getByText('not connected')).toBeVisible();
    await form.getByLabel('Request name').fill('Belt torn at the splice');
    await demo.rules({ match: 'POST M/files', times: 1, drop: 'after' });
    await create.click();
    await answerAlert(page, 'OK');
    await expect(form).toBeHidden();

    const read = await reader(page, demo.user);
    const requests = await read('/requests/requests', { p: 1, page_type: 'my_mr', q: 'Belt torn' });
    expect(requests.data.items).toMatchObject([{ name: 'Belt torn at the splice' }]);
    const { mr, attachments } = (await read(`/requests/requests/${requests.data.items[0].id}`)).data;
    expect(mr.error_message).toBe('Drive fault 123');
    expect(attachments).toHaveLength(1);
    const messages = await read('/engineering/error_messages', { p: 1, q: 'Drive fault 123' });
    expect(messages.data.items).toHaveLength(1);
  });
});

test.describe('accepted', () => {
  test.use({ user: 'E127' });

  test('a photo, a scan and a sentence become a work order on a technician’s list', async ({
    page,
    context,
    browser,
    demo,
  }) => {
    await equip(context, LABEL);
    await signIn(page, demo.user);
    await report(page, 'Belt smells burnt');

    const validator = await validate(browser, 'E121', 'Belt smells burnt');
    await validator.getByRole('button', { name: 'Accept' }).click();
    await answerAlert(validator, 'Accept');
    await validator.locator('ion-footer').getByRole('button', { name: 'Schedule work order' }).click();
    await validator.getByText('Employee', { exact: true }).click();
    await validator.getByText('Somchai Prasert').click();
    await validator.getByRole('button', { name: 'Allocate work order' }).click();
    await expect(validator.locator('request-item', { hasText: 'Belt smells burnt' })).toContainText('6. Validated');

    const technician = await (await browser.newContext()).newPage();
    await signIn(technician, 'E115');
    await technician.locator('ion-tab-button', { hasText: 'Maint.' }).click();
    await openTile(technician, 'To execute');
    await technician.locator('work-order-item', { hasText: 'Belt smells burnt' }).click();
    await technician.locator('wo-files').getByRole('button', { name: 'Attachments' }).click();
    await expect(technician.locator('wo-files attachment-list').first()).toContainText('Request.jpg');

    await openTile(page, 'My Requests');
    await page.locator('request-item', { hasText: 'Belt smells burnt' }).click();
    await expect(page.locator('page-mr-view')).toContainText('Work order [');
    await page.getByRole('button', { name: 'Timeline' }).click();
    await expect(page.locator('page-modal-wo-timeline')).toContainText('Work order created');
  });
});

test.describe('corrected', () => {
  test.use({ user: 'E127' });

  test('a validator accepts only what the screen shows', async ({ page, context, browser, demo }) => {
    await equip(context, LABEL);
    await signIn(page, demo.user);
    await report(page, 'Small leak');
    const validator = await validate(browser, 'E121', 'Small leak');
    const accept = validator.locator('ion-footer').getByRole('button', { name: 'Accept' });
    await expect(accept).toBeVisible();

    await openTile(page, 'My Requests');
    await page.locator('request-item', { hasText: 'Small leak' }).click();
    await page.locator('page-mr-view').getByRole('button', { name: 'Edit' }).click();
    await page.getByLabel('Request name').fill('Replace the whole press');
    await page.getByRole('button', { name: 'Save' }).click();
    await expect(page.getByText('Successfully updated')).toBeVisible();

    await accept.click();
    await answerAlert(validator, 'Accept');
    await answerAlert(validator, 'Close', 'changed in the meantime');
    await expect(validator.locator('page-mr-view h1')).toContainText('Replace the whole press');
    await accept.click();
    await answerAlert(validator, 'Accept');
    await expect(validator.locator('page-mr-view status-badge').first()).toHaveText('6. Validated');
  });
});

test.describe('declined', () => {
  test.use({ user: 'E130' });

  test('an author corrects a request, and reads why it was declined', async ({ page, context, browser, demo }) => {
    await equip(context, LABEL);
    await signIn(page, demo.user);
    await report(page, 'Lamp is of');
    await openTile(page, 'My Requests');
    await page.locator('request-item', { hasText: 'Lamp is of' }).click();
    await page.locator('page-mr-view').getByRole('button', { name: 'Edit' }).click();
    const name = page.getByLabel('Request name');
    await name.fill('Something else');
    await page.getByRole('button', { name: 'Back' }).last().click();
    await answerAlert(page, 'OK');
    await expect(page.locator('page-mr-view h1')).toContainText('Lamp is of');
    await page.locator('page-mr-view').getByRole('button', { name: 'Edit' }).click();
    await name.fill('Lamp is off');
    await page.getByRole('button', { name: 'Save' }).click();
    await expect(page.getByText('Successfully updated')).toBeVisible();
    await page.getByRole('button', { name: 'Back' }).last().click();
    await expect(page.locator('page-mr-view h1')).toContainText('Lamp is off');
    await page.getByRole('button', { name: 'Back' }).last().click();
    await expect(page.locator('request-item', { hasText: 'Lamp is off' })).toBeVisible();
    await page.getByRole('button', { name: 'Back' }).last().click();

    const validator = await validate(browser, 'E121', 'Lamp is off');
    await validator.getByRole('button', { name: 'Decline' }).click();
    await validator.locator('ion-alert input').fill('Switch it on');
    await answerAlert(validator, 'Decline');
    await expect(validator.locator('request-item', { hasText: 'Lamp is off' })).toContainText('9. Declined');

    await openTile(page, 'Declined requests');
    await page.getByText('Lamp is off').click();
    await expect(page.locator('page-mr-cancelled-view')).toContainText('Switch it on');
  });
});
