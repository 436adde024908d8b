/*
 * Works through maintenance orders on a simulated phone while the network is gone or silent, then
 * compares what the server holds with what was entered. The first test downloads three orders,
 * edits them offline and crashes the page twice in the middle of a send. After each crash, start
 * signs in with reception, and the test cuts the network again before it opens an order. The
 * second test syncs while the server refuses a field, fails a photo and ends the login. Both call
 * demo.clear() just before syncing, so the request counts at the end concern the sync.
 */
import { Phone } from './phone';
import { expect, reader, test } from './support';

// Aborted requests make the browser log this message, which is expected here because the phone is
// out of reach for long stretches.
test.use({ allowedErrors: [/Failed to load resource/] });

test.describe('a round', () => {
  test.use({ user: 'E118' });

  test('a round without network survives two deaths of the app, and reaches the server whole and once', async ({
    context,
    demo,
  }) => {
    // The route that obeys reception is laid by equip, so it has to come before start opens a page
    // and signs in.
    const phone = new Phone(context, demo.user);
    await phone.equip('TU-301');
    await phone.start();
    await phone.page.getByRole('button', { name: 'Download WO' }).click();
    // While download mode is on, a tap on a row fetches the order. Waiting for its icon before the
    // next tap ensures that it has arrived before reception goes.
    for (const id of [4046, 4016, 4079]) {
      const row = phone.list.filter({ hasText: String(id) });
      await row.click();
      await expect(row.locator('ion-icon[name=cloud-download]')).toBeVisible();
    }
    await phone.page.getByRole('button', { name: 'Stop download WO' }).click();

    phone.reception = 'none';
    await phone.open(4046);
    await phone.tap('Start');
    await phone.answer('OK');
    await phone.mark('Guards closed');
    await phone.row('Read the parameter').getByRole('button', { name: 'Read the parameter' }).click();
    // This locator belongs to the page that is open now. After the crash below start opens another
    // page, so later steps ask phone.task again.
    const { task } = phone;
    await task.getByRole('textbox', { name: 'Reading' }).fill('47');
    await task.getByRole('textbox', { name: 'Reading' }).press('Enter');
    // Finishing a task moves the same screen on to the next one, so no row is opened between the
    // reading, the choice and the remark.
    await phone.taskDone();
    await task.getByText('Sweating').click();
    await phone.taskDone();
    // Waits until the remark task is shown, so that the text cannot land on the task before it.
    await expect(task).toContainText('Note what the operator');
    await task.getByRole('textbox', { name: 'Remarks' }).fill('Runs <well> & quietly');
    // The remark is sent but gets no answer before the page crashes, so it has to survive on the
    // phone itself.
    await phone.dieDuring(() => phone.taskDone());

    await phone.start();
    await expect(phone.list.locator('ion-icon[name=cloud-download]')).toHaveCount(3);
    // Signing in has set reception to good, so it must be cut again before the order is opened.
    phone.reception = 'none';
    await phone.open(4046);
    await expect(phone.screen.locator('status-badge')).toHaveText('5. On going');
    // Guards, reading, choice and remark make 4 of 6, and the remark is the one that was in flight
    // at the crash.
    await expect(phone.screen.locator('wo-tasks header')).toContainText('4 / 6');
    await expect(phone.row('Read the parameter')).toContainText('47');
    await phone.row('Photograph').getByRole('button', { name: 'Photograph' }).click();
    await phone.taskDone();
    await expect(phone.task).toContainText('Scan the machine');
    await phone.taskDone();
    await expect(phone.task).toHaveCount(0);
    await expect(phone.screen.locator('wo-tasks header')).toContainText('6 / 6');
    await phone.back();

    await phone.open(4016);
    await phone.tap('Start');
    await phone.answer('OK');
    // Taken after the second start, this locator holds until the next crash; the checks after that
    // go through phone.screen.
    const { screen } = phone;
    await screen.getByRole('button', { name: /^More/ }).click();
    await screen.getByLabel('Energy isolated by').fill('Chen & me');
    await screen.getByLabel('Energy isolated by').press('Tab');
    await phone.book(1);
    await screen.locator('wo-feedback').getByRole('button', { name: 'Take a photo' }).click();
    // This order has one photo, yet the count is 2: the photograph taken for 4046 is still waiting
    // too.
    await expect(screen.locator('wo-files')).toContainText('2 Not synced');
    await screen.locator('wo-feedback').getByRole('textbox').fill('Hook block greased');
    await phone.dieDuring(() => screen.locator('wo-feedback').getByRole('button', { name: 'Save' }).click());

    await phone.start();
    phone.reception = 'none';
    await phone.open(4016);
    await expect(phone.screen.locator('status-badge')).toHaveText('5. On going');
    await expect(phone.screen.locator('wo-files')).toContainText('2 Not synced');
    await expect(phone.screen.locator('wo-feedback')).toContainText('Hook block greased');
    await expect(phone.screen.locator('wo-employees')).toContainText('Worked Hours: 01:00');
    await phone.screen.getByRole('button', { name: /^More/ }).click();
    await expect(phone.screen.getByLabel('Energy isolated by')).toHaveValue('Chen & me');
    await phone.back();

    await phone.open(4079);
    await phone.tap('Start');
    await phone.answer('OK');
    await phone.mark('Grease the guides');
    await phone.tap('On hold');
    await phone.answer('OK');
    await phone.back();

    // The order that was started first is finished last, so work on the three orders is
    // interleaved when the sync comes.
    await phone.open(4046);
    await phone.tap('Finish work order');
    await phone.page.locator('page-modal-signature canvas').tap();
    await phone.page.locator('page-modal-signature').getByRole('button', { name: 'OK' }).click();
    await phone.answer('OK');
    await expect(phone.screen).toHaveCount(0);

    // Reception returns before the app leaves the list, and demo.clear() runs before the sync is
    // pressed, so what is counted below starts from here.
    phone.reception = 'good';
    await demo.clear();
    await phone.page.locator('page-wo-list').getByRole('button', { name: 'Back', exact: true }).click();
    await phone.page.getByRole('button', { name: 'Click to sync' }).click();
    await expect(phone.page.getByText('synchronisation has been successful')).toBeVisible();

    // Each once, and of each work order in the order in which it was done.
    const sent = (await demo.requests('PUT', '/maintenance/sync')).map(({ body }) => body as Record<string, object[]>);
    // Gathers one kind of entry across the sync requests, however many there were; a body without
    // that kind adds nothing.
    const all = (kind: string) => sent.flatMap((body) => body[kind] ?? []);
    const started = [4046, 4016, 4079].map((w) => ({ w, s: 5 }));
    // An array under toMatchObject must match in length and order, so a repeated or swapped entry
    // fails here.
    expect(all('d')).toMatchObject([...started, { w: 4079, s: 4 }]);
    expect([all('e').length, all('g').length, all('p').length]).toEqual([7, 1, 1]);
    // One photo belongs to 4046 and one to 4016; a third upload would mean that one was sent
    // twice.
    expect(await demo.requests('POST', '/files/attachments')).toHaveLength(2);
    const read = await reader(phone.page, demo.user);
    // Promise.all keeps the order of the ids, which the three names on the left rely on.
    const [inspection, repair, check] = await Promise.all(
      [4046, 4016, 4079].map((id) => read(`/maintenance/work_orders/${id}`)),
    );
    const done = { task_result_code: 1 };
    // Extra fields are tolerated, but the six tasks must stand in this order. The angle brackets
    // and the ampersand of the remark must come back unchanged.
    expect(inspection).toMatchObject({
      wo: { wo_status: 6 },
      tasks: [
        {
          asset_task: [
            done,
            { ...done, reading: 47 },
            { ...done, wo_task_result: 'mp_task_ff_4' },
            { ...done, wo_task_remark: 'Runs <well> & quietly' },
            done,
            done,
          ],
        },
      ],
      attachments: [{ ext: 'jpg' }],
      acceptance: { uploader: expect.stringContaining('E118'), base64: expect.stringMatching(/^data:image\/png/) },
    });
    expect(repair).toMatchObject({
      wo: { wo_status: 5, wo_ff_2: 'Chen & me' },
      employees: [{ employee_code: 'E118', wo_worked_hour: '01:00' }],
      attachments: [{ ext: 'jpg' }],
    });
    // A second delivery of the feedback after the crash would give two matches; none at all gives
    // null, which fails as well.
    expect(repair.wo.wo_feedback.match(/Hook block greased/g)).toHaveLength(1);
    // The middle one of three tasks was marked before the order went on hold, so its neighbours
    // keep 0.
    expect(check).toMatchObject({
      wo: { wo_status: 4 },
      tasks: [{ asset_task: [{ task_result_code: 0 }, done, { task_result_code: 0 }] }],
    });
  });
});

test.describe('a sync', () => {
  test.use({ user: 'E116' });

  test('keeps what is refused, says why, and brings the rest', async ({ context, demo }) => {
    const phone = new Phone(context, demo.user);
    await phone.equip('RB-231');
    await phone.start();
    // No crash happens in this test, so page and screen can be kept for its whole length.
    const { page, screen } = phone;
    // Nothing was downloaded beforehand: the order is opened with reception, and the network is
    // cut afterwards.
    await phone.open(4075);
    phone.reception = 'none';
    await phone.tap('Start');
    await phone.answer('OK');
    await phone.mark('Press every emergency stop');
    await phone.mark('Clean the filter mats');
    const feedback = screen.locator('wo-feedback');
    for (const count of [1, 2]) {
      await feedback.getByRole('button', { name: 'Take a photo' }).click();
      await expect(screen.locator('wo-files')).toContainText(`${count} Not synced`);
    }
    await screen.getByRole('button', { name: /^More/ }).click();
    await screen.getByLabel('Machine hours').fill('812');
    await screen.getByLabel('Machine hours').press('Tab');
    await phone.book(2);

    // The login runs out while the first photo is on its way; that photo fails, the field is refused.
    phone.reception = 'good';
    await demo.clear();
    // The field is refused as long as its rule stands. The upload rule applies once, so the first
    // photo fails after three seconds and the second passes.
    await demo.rules(
      { match: 'PATCH M/maintenance', refuse: { code: 409, message: 'The counter says less' } },
      { match: 'POST M/files', times: 1, delay: 3_000, status: 500 },
    );
    // Listening starts before the press, or the upload could slip by unseen. The double click must
    // not start two syncs, which the count of PUT requests confirms below.
    const upload = page.waitForRequest(/files.attachments/);
    await screen.getByRole('button', { name: 'Click to sync off-line data' }).dblclick();
    await upload;
    // The three seconds of delay leave time to end the login while the photo is still under way.
    await demo.expire();
    const alert = page.locator('ion-alert');
    await expect(alert).toContainText('The counter says less');
    await expect(alert).toContainText('HTTP 500');
    await phone.answer('Close');
    // The second photo has arrived, while the failed one stays on the phone.
    await expect(screen.locator('wo-files')).toContainText('1 · 1 Not synced');

    // The same match without a refusal lets the field through on the next sync.
    await demo.rules({ match: 'PATCH M/maintenance' });
    await page.getByRole('button', { name: 'Details' }).click();
    const details = page.locator('page-modal-offline');
    await expect(details).toContainText('The counter says less');
    // Two counters stand at 1 for the two things left behind, the photo and the field.
    await expect(details.locator('ion-badge')).toHaveText(['0', '0', '0', '0', '1', '1']);
    await details.getByRole('button', { name: 'Close' }).click();
    await page.getByRole('button', { name: 'Click to sync off-line data' }).click();
    await expect(alert).toContainText('successful');

    // One PUT across both syncs: what the server took the first time is not sent again.
    expect(await demo.requests('PUT', '/maintenance/sync')).toHaveLength(1);
    const read = await reader(page, demo.user);
    expect(await read('/maintenance/work_orders/4075')).toMatchObject({
      wo: { wo_status: 5, wo_ff_3: '812' },
      tasks: [{ asset_task: [{ task_result_code: 1 }, { task_result_code: 1 }, { task_result_code: 0 }] }],
      employees: [{ employee_code: 'E112' }, { employee_code: 'E116', wo_worked_hour: '02:00' }],
      attachments: [{ ext: 'jpg' }, { ext: 'jpg' }],
    });
  });
});
