import { readFileSync } from 'node:fs';
import { expect, test } from './support';

const signInText = (code: string): string => JSON.parse(readFileSync(`src/assets/i18n/${code}.json`, 'utf8')).SIGN_IN;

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
      await page.addInitScript(() => localStorage.setItem('saw_privacy', 'true'));
      await page.goto('/');
      await expect(page.getByRole('button', { name: signInText(code) })).toBeVisible();
    });
  });
}

test.describe('on a device in zh-CN', () => {
  test.use({ locale: 'zh-CN' });

  test('asks once to accept the privacy notice', async ({ page }) => {
    await page.goto('/');
    await page.getByRole('button', { name: '不同意' }).click();
    await page.getByRole('alertdialog').getByRole('button', { name: '取消' }).click();
    await page.getByRole('button', { name: '同意', exact: true }).click();
    await page.getByRole('button', { name: '3' }).click();
    await page.getByRole('button', { name: '开始使用Tarvo App' }).click();
    await expect(page.getByRole('button', { name: signInText('cn') })).toBeVisible();
    await page.reload();
    await expect(page.getByRole('button', { name: signInText('cn') })).toBeVisible();
  });
});
