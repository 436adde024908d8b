import { expect, signIn, test } from './support';

test("the customer's picture stands behind the next login", async ({ page, demo }) => {
  const background = () =>
    page.locator('page-login ion-content').evaluate((content) => getComputedStyle(content).getPropertyValue('--cover'));
  await page.goto('/');
  expect(await background()).toBe('');

  // Leaving the page right after the login may cut the download off; the next login makes up for it.
  await expect(async () => {
    await signIn(page, demo.user);
    await page.waitForLoadState('networkidle');
    await page.goto('/');
    await expect.poll(background, { timeout: 4_000 }).toContain('blob:');
  }).toPass();
});
