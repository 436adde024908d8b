/*
 * Checks the language the app starts in on devices of different locales, and the privacy notice on
 * Chinese ones. Expected words come from the app's translation files. The locale is set per group,
 * so each loop makes a group for each entry.
 */
import { readFileSync } from 'node:fs';
import { expect, test } from './support';

const textIn = (code: string, key: string): string =>
  JSON.parse(readFileSync(`src/assets/i18n/${code}.json`, 'utf8'))[key];
const signInText = (code: string) => textIn(code, 'SIGN_IN');

// The region may differ, as de-AT gives `de`. Spanish ends up with `en`.
for (const [locale, code] of Object.entries({
  'en-GB': 'en',
  'fr-FR': 'fr',
  'de-AT': 'de',
  'th-TH': 'th',
  'vi-VN': 'vi',
  'zh-TW': 'hk',
  'es-ES': 'en',
})) {
  test.describe(`on a device in ${locale}`, () => {
    test.use({ locale });

    test('speaks its language', async ({ page }) => {
      // Counts the privacy notice as seen, so it can't stand before the sign-in.
      await page.addInitScript(() => localStorage.setItem('saw_privacy', 'true'));
      await page.goto('/');
      await expect(page.getByRole('button', { name: signInText(code) })).toBeVisible();
    });
  });
}

for (const [locale, code] of Object.entries({ 'zh-CN': 'cn', 'zh-TW': 'hk' })) {
  test.describe(`on a device in ${locale}`, () => {
    test.use({ locale });

    test('asks once, in simplified Chinese, to accept the privacy notice', async ({ page }) => {
      await page.goto('/');
      await page.getByRole('button', { name: '不同意' }).click();
      await expect(page.getByRole('alertdialog')).toContainText(textIn('cn', 'ARE_YOU_SURE'));
      await page.getByRole('alertdialog').getByRole('button', { name: '取消' }).click();
      // Exact, because 同意 is also part of 不同意, the button that declines.
      await page.getByRole('button', { name: '同意', exact: true }).click();
      await page.getByRole('button', { name: '3' }).click();
      await page.getByRole('button', { name: '开始使用Tarvo App' }).click();
      await expect(page.getByRole('button', { name: signInText(code) })).toBeVisible();
      // After a reload the sign-in comes at once, so the consent was kept.
      await page.reload();
      await expect(page.getByRole('button', { name: signInText(code) })).toBeVisible();
    });
  });
}
