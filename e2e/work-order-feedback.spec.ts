import { answerAlert, equip, expect, openWorkOrder, signIn, test } from './support';

test('a photo and a word about the work wait for the network, and reach the server once', async ({ page, demo }) => {
  await equip(page);
  await signIn(page, demo.user);
  await openWorkOrder(page, demo, 4012);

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

  await expect.poll(() => demo.requests('PUT', '/maintenance/sync')).toHaveLength(1);
  await demo.clear();
  await page.getByRole('button', { name: 'Click to sync off-line data' }).click();
  await answerAlert(page, 'OK');
  await expect(waiting).toHaveCount(0);
  await expect(files.getByText(file)).toHaveCount(1);
  await expect(feedback.getByText(text)).toHaveCount(1);
  expect(await demo.requests('POST', '/files/attachments')).toHaveLength(1);
  await expect
    .poll(async () => (await demo.requests('PUT', '/maintenance/sync')).map(({ body }) => body))
    .toMatchObject([{ g: [{ w: 4012, f: text }] }]);

  await feedback.getByRole('textbox').fill('Half a sentence');
  await page.getByRole('button', { name: 'Back', exact: true }).last().click();
  await answerAlert(page, 'Cancel', 'leave this page');
  await expect(feedback.getByRole('textbox')).toHaveValue('Half a sentence');

  // What is no number isn't saved either.
  await feedback.getByRole('textbox').fill('');
  await page.getByRole('button', { name: /^More/ }).click();
  await page.getByLabel('Machine hours').fill('12-');
  await page.getByRole('button', { name: 'Back', exact: true }).last().click();
  await answerAlert(page, 'Cancel', 'leave this page');
  await expect(page.getByLabel('Machine hours')).toHaveValue('12-');
});
