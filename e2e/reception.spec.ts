import { Phone } from './phone';
import { expect, reader, signIn, test } from './support';

test.use({ allowedErrors: [/Failed to load resource/] });

const FINISHED = { wo: { wo_status: 6 } };

/** The network comes back without a word; nobody has to think of a sync. */
test.describe('work that was begun out of reach', () => {
  test.use({ user: 'E129' });

  test('goes on with the network, in its order', async ({ context, demo }) => {
    const phone = new Phone(context, demo.user);
    await phone.equip('');
    await phone.start();
    const read = await reader(phone.page, demo.user);
    const badge = phone.screen.locator('record-head status-badge');
    await phone.open(4038);
    for (const [reception, button, status] of [
      ['none', 'Start', '5. On going'],
      ['good', 'On hold', '4. On hold'],
      ['none', 'Start', '5. On going'],
    ] as const) {
      phone.reception = reception;
      await phone.tap(button);
      await phone.answer('OK');
      await expect(badge).toHaveText(status);
      if (reception === 'good')
        await expect.poll(async () => (await read('/maintenance/work_orders/4038')).wo.wo_status).toBe(4);
    }

    phone.reception = 'good';
    await phone.tap('Finish work order');
    await phone.answer('OK');
    await expect(phone.screen).toHaveCount(0);
    expect(await read('/maintenance/work_orders/4038')).toMatchObject(FINISHED);
  });
});

test.describe('signed work that was begun out of reach', () => {
  test.use({ user: 'E119' });

  test('is finished with the network', async ({ context, demo }) => {
    const phone = new Phone(context, demo.user);
    await phone.equip('');
    await phone.start();
    const read = await reader(phone.page, demo.user);
    await phone.open(4033);
    phone.reception = 'none';
    await phone.tap('Start');
    await phone.answer('OK');
    phone.reception = 'good';
    await phone.tap('Finish work order');
    await phone.page.locator('page-modal-signature canvas').tap();
    await phone.page.locator('page-modal-signature').getByRole('button', { name: 'OK' }).click();
    await phone.answer('OK');
    await expect(phone.screen).toHaveCount(0);
    expect(await read('/maintenance/work_orders/4033')).toMatchObject({
      ...FINISHED,
      acceptance: { uploader: /E119/ },
    });
    await expect(phone.page.getByRole('button', { name: 'Click to sync' })).toHaveCount(0);
  });
});

test.describe('where nothing ever answers', () => {
  test.use({ user: 'E131' });

  test('each tap shows at once, lets go soon, and is counted', async ({ context, demo }) => {
    const phone = new Phone(context, demo.user);
    await phone.equip('');
    await phone.start();
    const { screen } = phone;
    await phone.list.first().click();
    await expect(screen.getByRole('heading', { level: 1 })).toBeVisible();

    await screen.locator('wo-feedback').getByRole('button', { name: 'Feedback' }).click();
    phone.reception = 'bad';
    // The app gives the server five seconds, and a request that nobody ends a minute.
    const soon = { timeout: 4_000 };
    const letsGo = { timeout: 20_000 };
    const sync = screen.getByRole('button', { name: 'Click to sync off-line data' });
    await screen.locator('wo-feedback').getByRole('button', { name: 'Take a photo' }).click();
    await phone.tap('Start');
    await phone.answer('OK');
    await expect(screen.locator('record-head status-badge')).toHaveText('5. On going', soon);
    const employees = screen.locator('wo-employees');
    await employees.getByRole('button', { name: 'Add Myself' }).click();
    await expect(employees.locator('ion-item', { hasText: demo.user }).last()).toBeVisible(soon);
    await expect(screen.getByRole('button', { name: 'Finish work order' })).toBeEnabled(letsGo);
    await expect(employees.getByRole('button', { name: 'Add Myself' })).toBeEnabled(letsGo);
    await expect(employees).toContainText('Not synced');
    await expect(screen.locator('wo-files')).toContainText('1 Not synced');
    await expect(sync).toBeVisible();

    // The photo still finds no answer; nothing else waits for it.
    phone.reception = 'good';
    await demo.clear();
    await demo.rules({ match: 'POST M/files', delay: 60_000 });
    await sync.click();
    await expect.poll(() => demo.requests('POST', '/employees'), { timeout: 40_000 }).toHaveLength(1);
    expect(await demo.requests('PUT', '/maintenance/sync')).toHaveLength(1);
  });
});

test.describe('two tabs of a browser', () => {
  test.use({ user: 'E115' });

  test('lose nothing to each other, and send it once', async ({ context, demo }) => {
    const phones = [new Phone(context, demo.user), new Phone(context, demo.user)];
    await phones[0].equip('');
    const [first, second] = phones;
    await first.start();
    const id = Number(/\d+/.exec(await first.list.first().innerText())![0]);
    await first.open(id);
    second.page = await context.newPage();
    await signIn(second.page, demo.user);
    await second.page.locator('ion-tab-button', { hasText: 'Maint.' }).click();
    await second.page.getByRole('button', { name: 'Work Orders To Execute' }).click();
    await second.open(id);

    await demo.rules({ match: 'PUT M/maintenance', drop: true });
    const write = async (phone: Phone, text: string) => {
      const feedback = phone.screen.locator('wo-feedback');
      if (!(await feedback.getByRole('textbox').isVisible())) {
        await feedback.getByRole('button', { name: 'Feedback' }).click();
      }
      await feedback.getByRole('textbox').fill(text);
      await feedback.getByRole('button', { name: 'Save' }).click();
      await expect(feedback).toContainText(text);
      await expect(feedback.getByRole('button', { name: 'Save' })).toBeEnabled();
    };
    const texts = ['from the first', 'from the second', 'the first again', 'and the second'];
    for (const [at, text] of texts.entries()) await write(phones[at % 2], text);

    await demo.clear();
    for (const phone of phones) {
      const sync = phone.screen.getByRole('button', { name: 'Click to sync off-line data' });
      await sync.click();
      await phone.answer('OK');
    }
    const read = await reader(first.page, demo.user);
    const { wo } = await read(`/maintenance/work_orders/${id}`);
    for (const text of texts) expect(wo.wo_feedback.split(`<p>${text}</p>`)).toHaveLength(2);
  });
});
