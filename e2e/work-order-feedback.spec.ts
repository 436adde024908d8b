import { answerAlert, expect, signIn, test } from './support';

// The browser names each request that the lost connection leaves behind.
test.use({ allowedErrors: [/socket\.io|ERR_EMPTY_RESPONSE|ERR_CONNECTION_RESET/] });

test('a photo and a word about the work wait for the network, and reach the server once', async ({ page, demo }) => {
  await page.addInitScript(() => {
    const picture = async () => {
      const canvas = Object.assign(document.createElement('canvas'), { width: 40, height: 30 });
      canvas.getContext('2d')!.fillRect(5, 5, 20, 10);
      return new Promise((resolve) => canvas.toBlob(resolve, 'image/jpeg'));
    };
    Object.assign(window, { deviceStandIn: { picture } });
  });
  await signIn(page, demo.user);
  const bell = page.getByRole('button', { name: /^Notifications/ }).last();
  await expect(async () => {
    await demo.push({ type: 'wo', alert: 'A chain for you', id: 4012 });
    await expect(bell).toHaveAccessibleName(/\(\d+\)/, { timeout: 500 });
  }).toPass();
  await bell.click();
  await page.locator('page-modal-notification').getByText('A chain for you').first().click();

  const feedback = page.locator('wo-feedback');
  const files = page.locator('wo-files');
  await feedback.getByRole('button', { name: 'Feedback' }).click();
  await demo.rules({ match: 'POST M/files', drop: true }, { match: 'PUT M/maintenance', drop: true });

  await feedback.getByRole('button', { name: 'Take a photo' }).click();
  await files.getByRole('button', { name: /Attachments .*1 Not synced/ }).click();
  const waiting = files.locator('ion-item', { hasText: 'Not synced' });
  await expect(waiting).toHaveText(/\.jpg\s+Not synced/);
  const file = (await waiting.innerText()).split('\n')[0]!;
  const text = `Chain <new> & greased: ${file}`;
  await feedback.getByRole('textbox').fill(text);
  await feedback.getByRole('button', { name: 'Save' }).click();
  await expect(feedback).toContainText(text);
  await expect(feedback.getByRole('textbox')).toHaveValue('');

  await demo.clear();
  await page.getByRole('button', { name: 'Click to sync off-line data' }).click();
  await answerAlert(page, 'OK');
  await expect(waiting).toHaveCount(0);
  await expect(files.getByText(file)).toHaveCount(1);
  await expect(feedback.getByText(text)).toHaveCount(1);
  expect(await demo.requests('POST', '/files/attachments')).toHaveLength(1);
  const sent = await demo.requests('PUT', '/maintenance/sync');
  expect(sent.map(({ body }) => body)).toMatchObject([{ g: [{ w: 4012, f: text }] }]);
});
