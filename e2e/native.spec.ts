import { NativeSide } from './native-side';
import { expect, openTile, openWorkOrder, signIn, test as base } from './support';

const test = base.extend({
  launchOptions: [
    ({ launchOptions }, use) =>
      use({ ...launchOptions, args: [...(launchOptions.args ?? []), '--use-fake-device-for-media-stream'] }),
    { scope: 'worker' },
  ],
});
test.use({ permissions: ['camera'] });

for (const platform of ['android', 'ios'] as const) {
  test(`as an app (${platform}) it starts, scans, sends a photo and goes back`, async ({ page, baseURL, demo }) => {
    const phone = new NativeSide(page, platform, baseURL!);
    await phone.install();
    await signIn(page, demo.user);
    expect(phone.calls).toContain('SplashScreen.hide');

    const back = (name: string) =>
      platform === 'android'
        ? phone.emit('App', 'backButton')
        : page.getByRole('button', { name, exact: true }).last().click();
    await openTile(page, 'Register', 'Assets');
    const list = page.locator('page-asset-register-list');
    await list.getByText('Scan', { exact: true }).click();
    const scanner = page.getByRole('dialog');
    await expect(scanner.locator('video')).toBeVisible();
    await back('Cancel');
    await expect(scanner).toBeHidden();
    await back('Back');
    await expect(list).toHaveCount(0);

    await openWorkOrder(page, demo, 4012);
    const feedback = page.locator('wo-feedback');
    await feedback.getByRole('button', { name: 'Feedback' }).click();
    await feedback.getByRole('button', { name: 'Take a photo' }).click();
    if (platform === 'android') {
      await page.getByRole('dialog').getByRole('button', { name: 'Take a photo' }).click();
      await page.getByRole('dialog').getByRole('button', { name: 'OK' }).click();
    }
    await expect.poll(() => demo.requests('POST', '/files/attachments')).toHaveLength(1);
    if (platform === 'android') {
      await back('');
      await expect(feedback).toHaveCount(0);
      await back('');
      await expect(page.locator('page-modal-notification')).toHaveCount(0);
      await back('');
      await expect.poll(() => phone.calls).toContain('App.minimizeApp');
    }
    expect(phone.wrongCalls).toEqual([]);
  });
}
