/*
 * Writes, reads and abandons entries in the catalogue of error messages. Each group sets its own
 * user, and the shared preparation signs in and opens the catalogue, so a test starts with the
 * list on screen. The helpers at the top find the same fields in each form.
 */
import type { Page } from '@playwright/test';
import { answerAlert, expect, hold, signIn, test } from './support';

const back = (page: Page) => page.getByRole('button', { name: 'Back' }).last().click();
/**
 * Keeps only the native input among the elements with this label, since filling fails when a
 * locator matches several.
 */
const text = (page: Page) => page.getByLabel('Error Message', { exact: true }).and(page.locator('input'));
const description = (page: Page) => page.getByRole('textbox', { name: 'Description' });

test.beforeEach(async ({ page, demo }) => {
  await signIn(page, demo.user);
  await page.getByRole('button', { name: 'Error Messages' }).click();
  await expect(page.getByText('E001 Emergency stop pressed')).toBeVisible();
});

test.describe('writing', () => {
  test.use({ user: 'E120' });

  test('adds a message to the catalogue once, and changes it', async ({ page, demo }) => {
    // The pattern ends at the slash, so an address with an id behind it isn't matched.
    const letGo = await hold(page, /engineering\/error_messages\/$/);
    await page.getByRole('button', { name: 'Create error message' }).click();
    await expect(page.getByRole('button', { name: 'Save error message' })).toBeDisabled();
    await expect(page.locator('ion-tab-bar')).toBeHidden();
    await text(page).fill('X77 Gripper frozen');
    await text(page).press('Enter');
    // Both Enters come before `letGo`. The second must not save again, which the single POST in
    // the list below proves.
    await text(page).press('Enter');
    letGo();
    await expect(page.getByText('Successfully saved')).toBeVisible();

    await description(page).fill('Thaw it');
    await page.getByRole('button', { name: 'Save modifications' }).click();
    await expect(page.getByText('Successfully updated')).toBeVisible();
    const writes = (await demo.requests()).filter(({ method }) => ['POST', 'PUT'].includes(method));
    expect(writes.filter(({ path }) => path.includes('error_messages')).map(({ method }) => method)).toEqual([
      'POST',
      'PUT',
    ]);

    await back(page);
    await page.getByText('X77 Gripper frozen').click();
    await expect(page.getByText('Thaw it')).toBeVisible();
    await page.getByRole('button', { name: 'Edit' }).click();
    await expect(text(page)).toHaveValue('X77 Gripper frozen');
    // Nothing was changed in this form, so going back reaches the view with no alert to answer.
    await back(page);
    await expect(page.getByRole('button', { name: 'Edit' })).toBeVisible();
  });
});

test.describe('reading', () => {
  test.use({ user: 'E121' });

  test('shows a description as formatted text and runs nothing that it holds', async ({ page }) => {
    await page.getByText('E014 Hydraulic oil temperature too high').click();
    // Finding the words inside a list item shows that the markup was rendered and not printed as
    // tags.
    await expect(page.getByRole('listitem').getByText('heat exchanger', { exact: true })).toBeVisible();
    await page.getByRole('button', { name: 'Edit' }).click();
    await expect(description(page).getByText('heat exchanger')).toBeVisible();
    // Something that must not happen can't be waited for, so a short pause gives embedded code
    // time to run before the title is compared.
    await page.waitForTimeout(300);
    await expect(page).toHaveTitle('Tarvo Mobile');
  });
});

test.describe('leaving', () => {
  test.use({ user: 'astrid@nord.example' });

  test('never drops an unsaved form without asking, but for the end of the session', async ({ page, demo }) => {
    await page.getByRole('button', { name: 'Create error message' }).click();
    await text(page).fill('Half a mess');
    // The app's own button and the browser's history both have to ask. Cancel keeps the form and
    // its text, so the second way starts from the same state.
    for (const leave of [() => back(page), () => page.goBack()]) {
      await leave();
      await answerAlert(page, 'Cancel', 'Not saved data will lost');
      await expect(text(page)).toHaveValue('Half a mess');
    }
    // The refused save ends the session, and then the session alert comes in place of the question
    // about unsaved data.
    await demo.rules({ match: 'POST M/engineering', refuse: { code: 401, message: 'SESSION_EXPIRED' } });
    await page.getByRole('button', { name: 'Save error message' }).click();
    await answerAlert(page, 'Close', 'Sorry, your session expired');

    await page.getByRole('button', { name: 'Configuration' }).click();
    await page.getByLabel('LDAP').fill('ldap.test');
    await page.getByRole('button', { name: 'Close' }).click();
    // The configuration form guards its changes too; here OK gives them up and closes it.
    await answerAlert(page, 'OK', 'Not saved data will lost');
    await expect(page.locator('ion-modal')).toBeHidden();
  });
});
