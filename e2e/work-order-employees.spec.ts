import { answerAlert, expect, openWorkOrder, signIn, test } from './support';

test('hours measured out of reach survive a restart and reach the server once', async ({ page, demo }) => {
  const section = page.locator('wo-employees');
  const line = section.locator('ion-item').filter({ hasText: demo.user });
  const tap = (name: string) => section.getByRole('button', { name, exact: true }).click();
  const open = async () => {
    await signIn(page, demo.user);
    await openWorkOrder(page, demo, 4012);
    await section.getByRole('button', { name: 'Employees' }).click();
  };

  await demo.rules(
    { match: 'POST A/maintenance', drop: true },
    { match: 'PUT A/maintenance', drop: true },
    { match: 'POST M/maintenance', drop: true },
  );
  await open();
  await tap('Add Myself');
  await expect(line).toContainText('Not synced');
  await line.getByRole('button', { name: 'Start', exact: true }).click();
  await line.getByRole('button', { name: 'Stop', exact: true }).click();
  await expect(line).toContainText(/Worked Hours: 00:00:\d\d/);

  await open();
  await expect(line).toHaveCount(1);
  await line.click();
  const editor = page.locator('page-wo-execute-employee');
  await editor.getByText('Worked Hours').click();
  await page.getByRole('button', { name: 'Hours +1' }).click();
  await page.getByRole('button', { name: 'OK' }).click();
  await editor.getByRole('button', { name: 'Save' }).click();
  await expect(line).toContainText('Worked Hours: 01:00');
  await expect(line).toContainText('Not synced');

  await demo.clear();
  await page.getByRole('button', { name: 'Click to sync off-line data' }).click();
  await answerAlert(page, 'OK');
  await expect(line).not.toContainText('Not synced');
  await expect(line).toContainText('Worked Hours: 01:00');
  await expect(line).toHaveCount(1);
  expect(await demo.requests('POST', '/employees')).toHaveLength(1);
});

test('a double tap doesn’t reach what comes under the finger', async ({ page, demo }) => {
  await signIn(page, demo.user);
  await openWorkOrder(page, demo, 4012);
  const section = page.locator('wo-employees');
  const line = section.locator('ion-item').filter({ hasText: demo.user });
  await section.getByRole('button', { name: 'Employees' }).click();
  await section.getByRole('button', { name: 'Add Myself' }).dblclick({ delay: 50 });
  await line.getByRole('button', { name: 'Start', exact: true }).dblclick({ delay: 50 });
  await expect(line).toContainText('Worked Time');
  await expect(page.locator('page-wo-execute-employee')).toHaveCount(0);

  await line.getByRole('button', { name: 'Stop', exact: true }).click();
  await expect(line).toContainText(/Worked Hours: 00:00:0[1-9]/);
});
