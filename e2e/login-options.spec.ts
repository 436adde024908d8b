/*
 * Walks through what surrounds a plain sign-in: an expired password, switching between accounts, a
 * lost password and the choice of language. header() finds the title of the page in view, and
 * drag() makes a swipe out of raw mouse moves. Three of the four tests reload the page in between
 * to see what is kept and what has to be asked again.
 */
import type { Page } from '@playwright/test';
import { answerAlert, expect, signIn, test } from './support';

/**
 * Ionic keeps covered pages in the document, so without :visible their titles could match as well.
 */
const header = (page: Page, title: string) => page.locator('ion-title:visible', { hasText: title });

/** A finger's way across the screen, at a finger's pace. */
async function drag(page: Page, from: number, to: number, y: number) {
  await page.mouse.move(from, y);
  await page.mouse.down();
  // Ten small moves give a gesture a path and a speed to follow, which one jump would not. From 4
  // to 350 the first stop is 4 + 346 / 10 = 38.6, and the whole way takes at least 160 ms.
  for (let step = 1; step <= 10; step++) {
    await page.mouse.move(from + ((to - from) * step) / 10, y);
    await page.waitForTimeout(16);
  }
  await page.mouse.up();
}

test.describe('an expired password', () => {
  test.use({ user: 'E109' });

  test('has to be changed, whatever way back the user tries', async ({ page }) => {
    const expired = 'your password is expired';
    const title = header(page, 'Change password');
    await signIn(page, 'olivier@nord.example');
    await answerAlert(page, 'OK', expired);
    await expect(title).toBeVisible();
    await expect(page.locator('ion-tab-bar')).toBeHidden();

    await page.getByRole('button', { name: 'Back' }).click();
    await answerAlert(page, 'OK', expired);
    // The browser's own history is a second way back, beside the button on the page.
    await page.evaluate(() => history.back());
    await answerAlert(page, 'OK', expired);
    await expect(title).toBeVisible();

    await page.reload();
    await expect(page.getByRole('button', { name: 'Sign In' })).toBeVisible();
    // These parameters put Ionic into its iOS mode and keep it there for later loads; that mode
    // brings the swipe back from the edge.
    await page.goto('/?ionic:mode=ios&ionic:persistConfig=true');
    await signIn(page, 'olivier@nord.example');
    await answerAlert(page, 'OK', expired);
    await expect(title).toBeVisible();
    // The iPhone's way back: from the edge of the screen.
    await expect(page.locator('html')).toHaveAttribute('mode', 'ios');
    // hover() waits until the title stands still and can be reached. The raw mouse moves that
    // follow wait for nothing.
    await title.hover();
    await drag(page, 4, 350, 300);
    // A page that is being left stays visible during its transition, so the title is checked only
    // after that would be over.
    await page.waitForTimeout(700);
    await expect(title).toBeVisible();

    const save = page.getByRole('button', { name: 'Save' });
    await page.getByLabel('Old password').fill('wrong');
    await page.getByLabel('New password').fill('summer2027');
    // The mismatch shows while the confirmation is still empty, before anything is saved.
    await expect(page.getByText('New passwords do not match')).toBeVisible();
    await page.getByLabel('Confirm password').fill('summer2027');
    await save.click();
    await answerAlert(page, 'Close', 'the old password is incorrect');
    await page.getByLabel('Old password').fill('demo');
    await save.click();
    await expect(page.locator('ion-tab-bar')).toBeVisible();

    await page.getByRole('button', { name: 'Log out' }).click();
    await signIn(page, 'olivier@nord.example', 'summer2027');
    await expect(page.getByRole('button', { name: 'Register' })).toBeVisible();
    // The Register button has appeared by now, so the count is not taken before the app had a
    // chance to show the alert.
    await expect(page.locator('ion-alert')).toHaveCount(0);
  });
});

test('an account that signed in before is one tap away, until it is deleted', async ({ page }) => {
  await signIn(page, 'E124');
  await page.getByRole('button', { name: 'Log out' }).click();
  await expect(page.getByRole('button', { name: 'Sign In' })).toBeVisible();
  // One known account leaves nothing to switch to; the button comes with the second.
  await expect(page.getByRole('button', { name: 'Switch account' })).toBeHidden();
  await signIn(page, 'E118');
  await page.getByRole('button', { name: 'Log out' }).click();

  await page.getByRole('button', { name: 'Switch account' }).click();
  const rows = page.locator('page-login-switch-account ion-item');
  await expect(rows).toContainText([/E118 Baptiste Girard/, /E124 Sabine Köhler/]);
  await rows.last().click();
  // The account was entered as E124, but choosing it fills in its phone number, and the password
  // has to be typed again.
  await expect(page.locator('input[name=user_email]')).toHaveValue('+49 40 5550124');
  await expect(page.locator('input[name=user_password]')).toHaveValue('');

  await page.getByRole('button', { name: 'Switch account' }).click();
  await expect(rows).toHaveCount(2);
  await rows.first().hover();
  await drag(page, 300, 100, 100);
  await page.getByRole('button', { name: 'Delete' }).first().click();
  await expect(rows).toHaveCount(1);
  await page.reload();
  await expect(page.getByRole('button', { name: 'Sign In' })).toBeVisible();
  // One account is left after the deletion, so the button stays away, and the reload shows that
  // the deletion was stored.
  await expect(page.getByRole('button', { name: 'Switch account' })).toBeHidden();
});

test('a lost password is sent to those whom the server knows', async ({ page }) => {
  await page.goto('/');
  await page.getByRole('button', { name: 'Password lost?' }).click();
  const login = page.locator('input[name=login]');
  await login.fill('nobody@nord.example');
  await page.getByRole('button', { name: 'Reset password' }).click();
  await answerAlert(page, 'Close', 'no any user has been found');
  await login.fill('E132');
  // The Enter key has to submit the form just as the button did above.
  await login.press('Enter');
  await answerAlert(page, 'OK', 'has been sent to you by email');
  await expect(page.locator('input[name=user_email]')).toHaveValue('E132');
});

test('another language is there at once, and at the next start', async ({ page }) => {
  await page.goto('/');
  await page.getByRole('button', { name: 'Configuration' }).click();
  await page.getByRole('button', { name: 'Change' }).click();
  await page.getByText('Deutsch').click();
  await expect(header(page, 'Konfiguration')).toBeVisible();
  // With a single modal open, one tap on the close button is enough to get back to the login page.
  await expect(page.locator('ion-modal')).toHaveCount(1);
  await page.getByRole('button', { name: 'Schließen' }).click();
  await expect(page.getByRole('button', { name: 'Anmelden' })).toBeVisible();
  await page.reload();
  await expect(page.getByRole('button', { name: 'Anmelden' })).toBeVisible();
});
