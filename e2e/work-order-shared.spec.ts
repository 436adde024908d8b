import type { Page } from '@playwright/test';
import { answerAlert, expect, openWorkOrder, scribble, signIn, test } from './support';

const M = '/tarvo/mobile/api/v1/maintenance';
const A = '/tarvo/api/v1/maintenance';
const CHANGED = 'This has changed in the meantime';

interface Order {
  wo: Record<string, unknown>;
  tasks: { asset_task: { wo_task_id: number; task_result_code: number; wo_task_remark: string }[] }[];
  employees: Record<string, unknown>[];
  spare_parts: Record<string, unknown>[];
  sop_wos: object[];
  acceptance: { uploader: string };
}

/** Works through the server's own interface. */
async function colleague(page: Page, user_email: string) {
  const login = await page.request.post('/tarvo/mobile/api/v1/login', { data: { user_email, user_password: 'demo' } });
  const headers = { Authorization: `Bearer ${(await login.json()).data.jwt}` };
  const send = async (method: string, path: string, data?: object) => {
    const reply = await page.request.fetch(path, { method, headers, data });
    const text = await reply.text();
    expect(reply.ok() && !text.startsWith('{"error'), `${path}: ${text}`).toBe(true);
    return JSON.parse(text);
  };
  return { send, read: (id: number): Promise<Order> => send('GET', `${M}/work_orders/${id}`) };
}
type Colleague = Awaited<ReturnType<typeof colleague>>;

const screen = (page: Page) => page.locator('page-wo-execute');
const button = (page: Page, name: string | RegExp) => screen(page).getByRole('button', { name, exact: true });
const DATA_URI = 'data:image/png;base64,iVBORw0KGgo=';

/** A colleague does something, then the user taps on what his screen still shows. */
interface Case {
  user: string;
  id: number;
  before?: (other: Colleague) => Promise<unknown>;
  theirs: (other: Colleague) => Promise<unknown>;
  mine: (page: Page) => Promise<unknown>;
  stays: (order: Order) => unknown;
  shows: string | RegExp;
}

const start = (other: Colleague, id: number) => other.send('PUT', `${M}/work_orders_status/${id}`, { status: 5 });
const finish = (other: Colleague, id: number) => other.send('PUT', `${M}/work_orders_status/${id}`, { status: 6 });

const cases: Record<string, Case> = {
  'a task’s result': {
    user: 'E101',
    id: 4081,
    before: (other) => start(other, 4081),
    theirs: async (other) => {
      const [task] = (await other.read(4081)).tasks[0].asset_task;
      const result = { task_result_code: 3, wo_task_remark: 'Guard is loose' };
      await other.send('PUT', `${M}/work_orders/4081/tasks/${task.wo_task_id}`, result);
    },
    mine: (page) => button(page, 'Action Done').first().click(),
    stays: ({ tasks }) => [tasks[0].asset_task[0].task_result_code, tasks[0].asset_task[0].wo_task_remark],
    shows: 'Tasks1 / 60',
  },
  'worked hours': {
    user: 'E121',
    id: 4001,
    before: async (other) => {
      const [line] = (await other.read(4001)).employees;
      const begun = { ...line, wo_worked_time: '2026-01-02 08:00:00' };
      await other.send('PUT', `${A}/work_orders/4001/employees/${line['wo_employee_id']}`, begun);
      await start(other, 4001);
    },
    theirs: async (other) => {
      const [line] = (await other.read(4001)).employees;
      const stopped = { ...line, wo_worked_hour: '00:20' };
      await other.send('PUT', `${A}/work_orders/4001/employees/${line['wo_employee_id']}`, stopped);
    },
    mine: (page) => button(page, 'Stop').first().click(),
    stays: ({ employees }) => employees.map((line) => [line['wo_worked_time'], line['wo_worked_hour']]),
    shows: /Worked Hours: 0?0:20/,
  },
  'the end of the work': {
    user: 'E101',
    id: 4001,
    theirs: async (other) => {
      await start(other, 4001);
      await finish(other, 4001);
    },
    mine: async (page) => {
      await button(page, 'Start').last().click();
      await answerAlert(page, 'OK');
    },
    stays: ({ wo }) => wo['wo_status'],
    shows: '6. Finished',
  },
  'a bad confirmation': {
    user: 'E121',
    id: 4027,
    theirs: (other) => other.send('PUT', `${M}/work_orders/4027/confirmation`, { wo_confirmation: '1' }),
    mine: async (page) => {
      await answerAlert(page, 'Close', 'already finished');
      await button(page, 'Archive Work Order').click();
      await answerAlert(page, 'OK');
    },
    stays: ({ wo }) => [wo['wo_status'], wo['wo_confirmation']],
    shows: '7. Confirmed',
  },
  'a signature': {
    user: 'E117',
    id: 4032,
    before: (other) => start(other, 4032),
    theirs: (other) => other.send('POST', `${M}/work_orders/4032/signature`, { type: 2, data_URI: DATA_URI }),
    mine: async (page) => {
      await button(page, 'Finish work order').click();
      await scribble(page.locator('page-modal-signature canvas'));
      await page.locator('page-modal-signature').getByRole('button', { name: 'OK' }).click();
      await answerAlert(page, 'OK');
    },
    stays: ({ acceptance }) => acceptance.uploader,
    shows: 'E104',
  },
};

for (const [name, { user, id, before, theirs, mine, stays, shows }] of Object.entries(cases)) {
  test.describe(name, () => {
    test.use({ user });
    test(`${name} of a colleague isn't written over by an old screen`, async ({ page, demo }) => {
      await signIn(page, demo.user);
      const other = await colleague(page, 'E104');
      await before?.(other);
      await openWorkOrder(page, demo, id);
      await page.waitForTimeout(500);
      await theirs(other);
      const then = stays(await other.read(id));
      await mine(page);
      await answerAlert(page, 'Close', CHANGED);
      await expect(screen(page)).toContainText(shows);
      expect(stays(await other.read(id))).toEqual(then);
    });
  });
}

test.describe('a verdict', () => {
  test.use({ user: 'E121' });
  test('takes the place of a colleague’s only once the user has seen that one', async ({ page, demo }) => {
    await signIn(page, demo.user);
    const other = await colleague(page, 'E104');
    await openWorkOrder(page, demo, 4027);
    await answerAlert(page, 'Close', 'already finished');
    await button(page, 'Confirm work order').click();
    const form = page.locator('page-modal-wo-confirm');
    await form.getByRole('radio').first().click();
    await form.locator('textarea').fill('Holds');
    await other.send('PUT', `${M}/work_orders/4027/confirmation`, { wo_confirmation: '1' });
    const confirm = form.getByRole('button', { name: 'Confirm', exact: true });
    await confirm.click();
    await answerAlert(page, 'Close', CHANGED);
    await expect(form.locator('given-verdict')).toContainText(/has not been fixed\s*Katrin Vogel/);
    expect((await other.read(4027)).wo).toMatchObject({ wo_confirmation: 1, wo_feedback: '' });
    await confirm.click();
    await expect(form).toHaveCount(0);
    expect((await other.read(4027)).wo).toMatchObject({ wo_confirmation: 3 });
  });
});

test.describe('without network', () => {
  test.use({ user: 'E101', allowedErrors: [/ERR_INTERNET_DISCONNECTED/] });
  test('a tick doesn’t go over a problem that a colleague has found, unless the user says so', async ({
    page,
    demo,
  }) => {
    await signIn(page, demo.user);
    const other = await colleague(page, 'E104');
    await start(other, 4081);
    await openWorkOrder(page, demo, 4081);
    const result = async () => (await other.read(4081)).tasks[0].asset_task[0].task_result_code;
    await page.context().setOffline(true);
    await button(page, 'Action Done').first().click();
    await expect(screen(page)).toContainText('Tasks1 / 60');
    await cases['a task’s result'].theirs(other);
    await page.context().setOffline(false);

    const sync = button(page, 'Click to sync off-line data');
    await sync.click();
    await answerAlert(page, 'Cancel', 'changed to “Problem Found, Guard is loose”. Send yours, “Action Done”');
    await answerAlert(page, 'Cancel', 'never reach the server');
    expect(await result()).toBe(3);
    await sync.click();
    await answerAlert(page, 'Send', 'in its place?');
    await answerAlert(page, 'OK', 'successful');
    expect(await result()).toBe(1);
  });
});

test.describe('in bad reception', () => {
  test.use({ user: 'E101' });
  test('a tap that comes too late is taken back', async ({ page, demo }) => {
    const { before, theirs, mine, stays } = cases['a task’s result'];
    await signIn(page, demo.user);
    const other = await colleague(page, 'E104');
    await before?.(other);
    await openWorkOrder(page, demo, 4081);
    await page.waitForTimeout(500);
    await theirs(other);
    await demo.rules({ match: 'GET M/maintenance', delay: 7000 });
    await mine(page);
    await expect(button(page, 'Action Done').first()).toHaveAttribute('aria-pressed', 'true');
    await answerAlert(page, 'Close', CHANGED);
    await expect(button(page, 'Problem Found').first()).toHaveAttribute('aria-pressed', 'true');
    await expect(page.locator('wo-next-step .waiting')).toHaveCount(0);
    expect(stays(await other.read(4081))).toEqual([3, 'Guard is loose']);
  });
});

/** The server does it, and its answer is lost. */
const lost: Record<
  string,
  { id: number; match: string; step: (page: Page) => Promise<unknown>; done: (order: Order) => unknown }
> = {
  archive: {
    id: 4027,
    match: 'DELETE M/maintenance',
    step: async (page) => {
      await button(page, 'Archive Work Order').click();
      await answerAlert(page, 'OK');
    },
    done: ({ wo }) => wo['wo_status'] === 8,
  },
  cancel: {
    id: 4001,
    match: 'PATCH A/maintenance',
    step: async (page) => {
      await button(page, 'Cancel Work Order').click();
      await page.locator('ion-alert input').fill('Not needed');
      await answerAlert(page, 'OK');
    },
    done: ({ wo }) => wo['wo_status'] === 9 && String(wo['wo_feedback']).split('Not needed').length === 2,
  },
  confirm: {
    id: 4027,
    match: 'PUT M/maintenance/work_orders/4027/confirmation',
    step: async (page) => {
      await button(page, 'Confirm work order').click();
      const form = page.locator('page-modal-wo-confirm');
      await form.getByRole('radio').first().click();
      await form.locator('textarea').fill('Holds');
      await form.getByRole('button', { name: 'Confirm', exact: true }).click();
    },
    done: ({ wo }) => wo['wo_status'] === 7 && String(wo['wo_feedback']).split('Holds').length === 2,
  },
  'add an error message': {
    id: 4001,
    match: 'POST M/engineering/error_messages',
    step: async (page) => {
      const section = screen(page).locator('wo-failure-analysis');
      await section.getByRole('button', { name: /^Failure Analysis/ }).click();
      await section.getByRole('button', { name: 'Edit', exact: true }).click();
      const picker = page.locator('page-modal-search-error-message');
      await picker.getByRole('searchbox').fill('Glass cracked');
      await picker.locator('ion-item', { hasText: 'New' }).click();
      await expect(page.locator('ion-toast')).toContainText('Successfully updated');
      await button(page, 'Back').click();
    },
    done: ({ wo }) => wo['error_message'] === 'Glass cracked',
  },
  'release a procedure': {
    id: 4010,
    match: 'POST M/engineering/mp/SOP-11/release',
    step: async (page) => {
      await screen(page).locator('wo-procedures').getByText('Create SOP').click();
      await page.locator('page-wo-asset-sop ion-item').first().click();
      await answerAlert(page, 'Close', 'Successful');
      await button(page, 'Back').click();
    },
    done: ({ sop_wos }) => sop_wos.length === 2,
  },
  'give back': {
    id: 4027,
    match: 'POST A/maintenance/work_orders/4027/return',
    step: async (page) => {
      await screen(page).locator('wo-acceptance ion-item[button]').first().click();
      const form = page.locator('page-wo-execute-valid');
      await form.locator('textarea').fill('Leaks again');
      await form.getByRole('button', { name: /Return/ }).click();
      await answerAlert(page, 'OK');
      await expect(form).toHaveCount(0);
      await expect(screen(page)).toContainText('4. On hold');
      await button(page, 'Back').click();
    },
    done: ({ wo }) => wo['wo_status'] === 4 && String(wo['wo_feedback']).split('Leaks again').length === 2,
  },
};

test.describe('a lost answer', () => {
  test.use({ user: 'E121' });
  for (const [name, { id, match, step, done }] of Object.entries(lost)) {
    test(`to "${name}" is settled by reading again`, async ({ page, demo }) => {
      await signIn(page, demo.user);
      const other = await colleague(page, 'E104');
      await openWorkOrder(page, demo, id);
      if (id === 4027) await answerAlert(page, 'Close', 'already finished');
      await demo.rules({ match, times: 1, drop: 'after' });
      await step(page);
      await expect(screen(page)).toHaveCount(0);
      expect(done(await other.read(id))).toBe(true);
    });
  }
});

test.describe('a planner’s form', () => {
  test.use({ user: 'E121' });
  test('leaves alone what the technician has done meanwhile', async ({ page, demo }) => {
    await signIn(page, demo.user);
    const other = await colleague(page, 'E104');
    const [line] = (await other.read(4001)).employees;
    await start(other, 4001);
    await openWorkOrder(page, demo, 4001);

    await screen(page).locator('wo-employees ion-item').first().click();
    const editor = page.locator('page-wo-execute-employee');
    await editor.getByText('Allocated Hours').click();
    await page.getByRole('button', { name: 'Hours +1' }).click();
    await page.getByRole('button', { name: 'OK', exact: true }).click();
    const hours = { ...line, wo_worked_time: '2026-01-02 08:00:00', wo_worked_hour: '03:30' };
    await other.send('PUT', `${A}/work_orders/4001/employees/${line['wo_employee_id']}`, hours);
    await editor.getByRole('button', { name: 'Save' }).click();
    await expect(editor).toHaveCount(0);
    const [after] = (await other.read(4001)).employees;
    expect(after).toMatchObject({ wo_worked_time: '2026-01-02 08:00:00', wo_worked_hour: '03:30' });
    expect(after['wo_allocated_hour']).not.toBe(line['wo_allocated_hour']);

    const [part] = (await other.read(4001)).spare_parts;
    await button(page, /^Spare parts/).click();
    await screen(page).locator('wo-spare-parts ion-item').first().click();
    const planned = page.locator('page-wo-execute-spare-part');
    await planned.locator('ion-input input').first().fill('7');
    await other.send('POST', `${M}/work_orders/4001/spare_parts`, { ...part, wo_sp_remarks: 'RIGHT cylinder' });
    await planned.getByRole('button', { name: 'Save' }).click();
    await expect(planned).toHaveCount(0);
    const [now] = (await other.read(4001)).spare_parts;
    expect(now).toMatchObject({ wo_sp_planned_quantity: 7, wo_sp_remarks: 'RIGHT cylinder' });

    await button(page, 'Edit').first().click();
    const form = page.locator('page-wo-edit');
    await form.locator('input').first().fill('Another name');
    await finish(other, 4001);
    await form.getByRole('button', { name: 'Update work order' }).click();
    await expect(page.locator('ion-toast')).toContainText('Successfully updated');
    expect((await other.read(4001)).wo).toMatchObject({ wo_name: 'Another name', wo_status: 6 });
  });
});

test.describe('a technician alone', () => {
  test.use({ user: 'E118' });
  test('notices nothing of it, however fast he is', async ({ page, demo }) => {
    await signIn(page, demo.user);
    const other = await colleague(page, 'E104');
    await openWorkOrder(page, demo, 4079);
    await demo.rules(
      { match: 'PUT ', delay: 400 },
      { match: 'POST ', delay: 400 },
      { match: 'GET M/maintenance', delay: 400 },
    );
    await button(page, 'Start').last().click();
    await answerAlert(page, 'OK');
    await expect(button(page, 'Finish work order')).toBeEnabled();
    for (const place of [0, 1, 2]) await button(page, 'Action Done').nth(place).click();
    // He changes his mind, and does so again.
    await button(page, 'Problem Found').nth(0).click();
    await button(page, 'Action Done').nth(0).click();
    await button(page, 'Problem Found').nth(0).click();
    const line = screen(page).locator('wo-employees ion-item', { hasText: demo.user });
    await line.getByRole('button', { name: 'Stop', exact: true }).click();
    await button(page, 'On hold').click();
    await answerAlert(page, 'OK');
    await expect(screen(page).locator('record-head')).toContainText('4. On hold');
    await expect(page.locator('wo-next-step .waiting')).toHaveCount(0);
    await expect(page.locator('ion-alert')).toHaveCount(0);
    await expect
      .poll(async () => {
        const { wo, tasks } = await other.read(4079);
        return [wo['wo_status'], ...tasks[0].asset_task.slice(0, 3).map((task) => task.task_result_code)];
      })
      .toEqual([4, 3, 1, 1]);
    await page.waitForTimeout(1000);
    await expect(page.locator('ion-alert')).toHaveCount(0);
    expect((await other.read(4079)).employees.find((known) => known['employee_code'] === demo.user)).toMatchObject({
      wo_worked_hour: expect.stringMatching(/^00:00/),
    });
  });
});
