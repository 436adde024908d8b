/*
 * Takes one journey through the app twice, as Android and as iOS, with NativeSide in the place of
 * the phone. The native side and the clock are installed before signIn(), because the app needs
 * them from its start. back() hides the main difference: Android sends its back button event, iOS
 * taps a button on the page. At the end wrongCalls must be empty, which covers the calls made up
 * to then.
 */
import type { Page } from '@playwright/test';
import { NativeSide } from './native-side';
import { answerAlert, expect, openTile, openWorkOrder, signIn, test as base } from './support';

/**
 * The browser is launched once per worker, so its options have to be overridden in that scope.
 * Arguments given elsewhere are kept.
 */
const test = base.extend({
  launchOptions: [
    ({ launchOptions }, use) =>
      use({ ...launchOptions, args: [...(launchOptions.args ?? []), '--use-fake-device-for-media-stream'] }),
    { scope: 'worker' },
  ],
});
test.use({ permissions: ['camera'], user: 'E134' });

/** As a phone call does it; the view over the screen then closes. */
async function loseCamera(page: Page) {
  const view = page.getByRole('dialog').locator('video');
  // Once the video plays, its stream and track are there to be taken.
  await expect(view).toHaveJSProperty('paused', false);
  await view.evaluate((video: HTMLVideoElement) => {
    const [track] = (video.srcObject as MediaStream).getVideoTracks();
    track!.stop();
    // A track stopped by script fires no 'ended' event of its own, so it is sent by hand.
    track!.dispatchEvent(new Event('ended'));
  });
  await expect(view).toBeHidden();
}

for (const platform of ['android', 'ios'] as const) {
  test(`as an app (${platform}) it starts, scans, sends a photo and goes back`, async ({ page, baseURL, demo }) => {
    const phone = new NativeSide(page, platform, baseURL!);
    await phone.install();
    await page.clock.install();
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
    // The Android button has no label to look for, hence the empty name.
    if (platform === 'android') await back('');
    else await loseCamera(page);
    await expect(scanner).toBeHidden();
    if (platform === 'ios') {
      await list.getByText('SF-120', { exact: true }).click();
      const edit = page.locator('page-asset-register').getByRole('button', { name: 'Edit' });
      await edit.click();
      const locate = page.getByRole('button', { name: 'Geolocation' });
      await locate.click();
      // The clock may jump only after the position has been asked for; NativeSide leaves this
      // first request unanswered.
      await expect.poll(() => phone.calls).toContain('Geolocation.getCurrentPosition');
      await page.clock.fastForward(15_000);
      await answerAlert(page, 'Close', 'Your position cannot be found');
      // NativeSide gives a position only after Geolocation.clearWatch, so this second try succeeds
      // only if the app cleared a watch after the first.
      await locate.click();
      await expect.poll(() => demo.requests('PUT', '/geolocation')).toHaveLength(1);
      await back('Back');
      // Waiting for the page below keeps the second tap from hitting the one that is just closing.
      await expect(edit).toBeEnabled();
      await back('Back');
    }
    await back('Back');
    await expect(list).toHaveCount(0);

    await demo.push({ type: 'wo', alert: 'Pump stands still', id: 4012 });
    await expect.poll(() => phone.calls).toContain('LocalNotifications.schedule');
    const asking = /LocalNotifications.requestPermissions|Badge.set/;
    // An iPhone that is first asked for the badge shows no other notification.
    if (platform === 'ios') expect(phone.calls.find((call) => asking.test(call))).toMatch(/^Local/);

    await openWorkOrder(page, demo, 4012);
    const feedback = page.locator('wo-feedback');
    await feedback.getByRole('button', { name: 'Feedback' }).click();
    await feedback.getByRole('button', { name: 'Take a photo' }).click();
    if (platform === 'android') {
      // The camera is lost once before the photo is taken, so the second try must open it afresh.
      await loseCamera(page);
      await feedback.getByRole('button', { name: 'Take a photo' }).click();
      await page.getByRole('dialog').getByRole('button', { name: 'Take a photo' }).click();
      await page.getByRole('dialog').getByRole('button', { name: 'OK' }).click();
    }
    await expect.poll(() => demo.requests('POST', '/files/attachments')).toHaveLength(1);
    if (platform === 'android') {
      // Each step back closes one layer and is waited for; with none left, the app is minimised.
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
