/*
 * Carries out the tasks of a work order as a technician would: first one after another with the
 * network lost midway, then on a round where scanned labels pick out an asset's tasks. Small
 * helpers find the list, the open task and a row; `start` sets the work going in both tests. The
 * first test ends by comparing what the server holds with what was done on the device.
 */
import type { Page } from '@playwright/test';
import { answerAlert, equip, expect, openWorkOrder, reader, signIn, test } from './support';

const list = (page: Page) => page.locator('wo-tasks');
const task = (page: Page) => page.locator('page-wo-execute-task');
const row = (page: Page, name: string) => list(page).locator('ion-item', { hasText: name });
/**
 * Kept to the task's own screen, because rows of the list have a button of the same name.
 */
const done = (page: Page) => task(page).getByRole('button', { name: 'Action Done' }).click();

/**
 * Opens the section of tasks and presses the named one; the alert that follows is answered with
 * OK. Waiting for the status keeps the next steps from running ahead of the change.
 */
async function start(page: Page, name: string) {
  await list(page)
    .getByRole('button', { name: /^Tasks/ })
    .click();
  await row(page, name).getByRole('button', { name }).click();
  await answerAlert(page, 'OK');
  await expect(page.locator('status-badge').last()).toHaveText('5. On going');
}

test('one task leads to the next, from the reading to the label, also when the network is lost', async ({
  page,
  demo,
}) => {
  await equip(page, 'MC-304');
  await signIn(page, demo.user);
  await openWorkOrder(page, demo, 4045);
  await start(page, 'Guards closed');
  await row(page, 'Guards closed').getByRole('button', { name: 'Action Done' }).click();
  await expect(row(page, 'Guards closed').getByRole('button', { name: 'Action Done' })).toHaveAttribute(
    'aria-pressed',
    'true',
  );

  await row(page, 'Read the parameter').getByRole('button', { name: 'Read the parameter' }).click();
  await done(page);
  await answerAlert(page, 'Close', 'Please input the parameter value');
  await task(page).getByRole('textbox', { name: 'Reading' }).fill('999');
  await done(page);
  await answerAlert(page, 'Close', 'not saved');
  // Enter must work like the button. This time the value 999 raises the alarm, and a second alert
  // follows, which is cancelled before the task is finished.
  await task(page).getByRole('textbox', { name: 'Reading' }).press('Enter');
  await answerAlert(page, 'Close', 'Alarm high reached');
  await answerAlert(page, 'Cancel');
  await done(page);

  await expect(task(page)).toContainText('Condition of the hoses');
  // Without `times` the rules last until `clear`. The connection drops before a request takes
  // effect, so the server stores none of these writes, while GET requests still pass. `as const`
  // keeps the literal `true` that `Rule` demands instead of a boolean.
  await demo.rules(...['PUT M/', 'POST M/', 'POST A/'].map((match) => ({ match, drop: true as const })));
  await task(page).getByText('Sweating').click();
  await done(page);
  // Waiting for the next task's text matters: otherwise the following press could still hit the
  // task before.
  await expect(task(page)).toContainText('Note what the operator');
  await done(page);
  // The first press did not leave this task: the remark is entered here and must turn up at the
  // fourth of the six results.
  await task(page).getByRole('textbox', { name: 'Remarks' }).fill('Runs well');
  await done(page);
  await expect(task(page)).toContainText('Photograph the type plate');
  await done(page);
  await expect(task(page)).toContainText('Scan the machine');
  await done(page);
  await expect(task(page)).toHaveCount(0);
  await expect(list(page).getByText('Done', { exact: true })).toBeVisible();

  // Has to come before the sync: it restores the connection, and its mark leaves earlier attempts
  // out of the counts at the end.
  await demo.clear();
  await page.getByRole('button', { name: 'Click to sync off-line data' }).click();
  await expect(page.locator('ion-alert')).toContainText('successful');
  const read = await reader(page, demo.user);
  const tasks = (await read('/maintenance/work_orders/4045')).tasks[0].asset_task;
  expect(tasks.map((done: Record<string, unknown>) => [done['task_result_code'], done['wo_task_remark']])).toEqual([
    [1, ''],
    [1, ''],
    [1, ''],
    [1, 'Runs well'],
    [1, ''],
    [1, ''],
  ]);
  // Each kind of upload must arrive once, so the sync may not send the picture twice.
  expect(await demo.requests('POST', '/files/attachments')).toHaveLength(1);
  expect(await demo.requests('POST', '/tasks_freefields/')).toHaveLength(1);
});

test('on a round the label of an asset finds its tasks and counts for them', async ({ page, demo }) => {
  // One label per scan, in this order: TP-999 has no task here, TP-220 filters the list, and
  // DC-210 is the wrong machine for the last task.
  await equip(page, 'TP-999', 'TP-220', 'DC-210');
  await signIn(page, demo.user);
  await openWorkOrder(page, demo, 4081);
  await start(page, 'Guards closed');
  const scan = list(page).getByRole('button', { name: 'Tasks of a scanned asset' });
  await scan.click();
  await answerAlert(page, 'Close', 'no task in this work order');
  await scan.click();
  await expect(list(page).locator('task-group-heading')).toHaveText(/TP-220/);

  const emergency = 'Scan the machine';
  // Matches a single row only while the list is filtered to TP-220. The mark needs no further
  // scan, which would have read DC-210.
  const mark = row(page, emergency).getByRole('button', { name: 'Action Done' });
  await mark.click();
  await expect(mark).toHaveAttribute('aria-pressed', 'true');

  await list(page).getByRole('button', { name: 'All' }).click();
  await list(page)
    .getByRole('button', { name: /TP-230/ })
    .first()
    .click();
  await row(page, emergency).getByRole('button', { name: emergency }).click();
  await answerAlert(page, 'Close', 'Found: DC-210');
  await expect(task(page)).toHaveCount(0);
});
