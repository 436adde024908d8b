import {
  expect,
  test as base,
  type APIRequestContext,
  type BrowserContext,
  type Locator,
  type Page,
} from '@playwright/test';
import { createDemoServer } from '../demo-server/server';

export { expect };

/** What the demo server does to a request: `match` is the method and the start of the path, "GET M/engineering". */
interface Rule {
  match: string;
  times?: number;
  delay?: number;
  refuse?: { code: number; message: string; keys?: Record<string, string> };
  status?: number;
  body?: unknown;
  /** The connection is lost before the request takes effect, or after it. */
  drop?: true | 'after';
}

interface SeenRequest {
  method: string;
  path: string;
  query: Record<string, string>;
  body: unknown;
}

/** Orders to the demo server that concern one person of the journey. */
export class Demo {
  constructor(
    private readonly api: APIRequestContext,
    readonly user: string,
  ) {}

  async rules(...rules: Rule[]) {
    await this.post(
      'rules',
      rules.map((rule) => ({ ...rule, user: this.user })),
    );
  }

  push(event: {
    type: string;
    alert: string;
    id: number | string;
    identifier?: number;
    quiet?: boolean;
    object?: unknown;
  }) {
    return this.post('push', { user: this.user, event });
  }

  /** Ends the person's sessions: the next request is answered with 401. */
  expire() {
    return this.post('expire', { user: this.user });
  }

  /** Ends the person's event channels; the devices connect again by themselves. */
  dropSockets() {
    return this.post('drop-sockets', { user: this.user });
  }

  /** What reached the server since the last `clear`. */
  async requests(method?: string, path = ''): Promise<SeenRequest[]> {
    const reply = await this.api.get('/demo/requests', { params: { user: this.user } });
    const seen: SeenRequest[] = await reply.json();
    const since = seen.slice(seen.findLastIndex((request) => request.path === MARK) + 1);
    return since.filter((request) => (!method || request.method === method) && request.path.includes(path));
  }

  /** Takes the rules back and leaves a mark in the list of requests. */
  async clear() {
    expect((await this.api.delete('/demo/rules', { params: { user: this.user } })).ok()).toBe(true);
    await this.api.post(MARK, { data: { user_email: this.user } });
  }

  private async post(order: string, data: unknown) {
    expect((await this.api.post(`/demo/${order}`, { data })).ok(), `demo server: ${order}`).toBe(true);
  }
}

/** How many times slower the processor is: a cheap phone. */
const CPU_SLOWDOWN = Number(process.env['CPU_SLOWDOWN'] ?? 1);

async function slowDown(page: Page) {
  const session = await page.context().newCDPSession(page);
  await session.send('Emulation.setCPUThrottlingRate', { rate: CPU_SLOWDOWN });
}

const MARK = '/tarvo/journey-mark';

/** The browser names each request that was lost on a journey's orders. */
const LOST = /ERR_INVALID_HTTP_RESPONSE/;

interface Options {
  /** Who the journey is about. */
  user: string;
  /** What it may find in the browser's console: `test.use({ allowedErrors: [/503/] })`. */
  allowedErrors: RegExp[];
}

export const test = base.extend<Options & { demo: Demo; noPageErrors: void; slowPhones: void }>({
  user: ['E110', { option: true }],
  allowedErrors: [[], { option: true }],

  // Each journey has a plant of its own: none finds what another one has changed.
  baseURL: async ({}, use) => {
    const server = await createDemoServer({ controls: true });
    await use(`http://127.0.0.1:${server.port}`);
    await server.close();
  },

  demo: ({ request, user }, use) => use(new Demo(request, user)),

  slowPhones: [
    async ({ browser, context }, use) => {
      const slowDownPages = (phone: BrowserContext) =>
        phone.on('page', (page) => void slowDown(page).catch(() => undefined));
      if (CPU_SLOWDOWN > 1) {
        slowDownPages(context);
        browser.on('context', slowDownPages);
      }
      await use();
      browser.off('context', slowDownPages);
    },
    { auto: true },
  ],

  noPageErrors: [
    async ({ page, allowedErrors }, use) => {
      const errors: string[] = [];
      page.on('pageerror', (error) => errors.push(error.stack ?? error.message));
      page.on('console', (message) => {
        if (message.type() === 'error') errors.push(`${message.text()} (${message.location().url})`);
      });
      await use();
      const allowed = [...allowedErrors, LOST];
      expect(errors.filter((error) => !allowed.some((pattern) => pattern.test(error)))).toEqual([]);
    },
    { auto: true },
  ],
});

/** Presses a button of the alert that holds the text, and waits until it is gone. */
export async function answerAlert(page: Page, button: string, text: string | RegExp = '') {
  const alert = page.locator('ion-alert', { hasText: text });
  // Another one may follow at once.
  const answered = await alert.elementHandle();
  await alert.getByRole('button', { name: button }).click();
  await answered!.waitForElementState('hidden');
}

/** Keeps requests on their way, however slow the machine is, until the returned function lets them go. */
export async function hold(page: Page, url: RegExp): Promise<() => void> {
  let letGo!: () => void;
  const free = new Promise<void>((resolve) => (letGo = resolve));
  await page.route(url, async (route) => {
    await free;
    await route.fallback();
  });
  return letGo;
}

/** A stroke of the finger on the field for signatures. */
export async function scribble(pad: Locator) {
  const { mouse } = pad.page();
  await pad.hover({ position: { x: 40, y: 40 } });
  await mouse.down();
  await pad.hover({ position: { x: 140, y: 90 } });
  await mouse.up();
}

/** `who` is an e-mail address, a phone number or a code. */
export async function signIn(page: Page, who: string, password = 'demo') {
  await page.goto('/');
  const login = page.locator('input[name=user_email]');
  // The remembered login may come in between.
  await expect(async () => {
    await login.fill(who);
    await expect(login).toHaveValue(who, { timeout: 500 });
  }).toPass();
  await page.locator('input[name=user_password]').fill(password);
  await page.getByRole('button', { name: 'Sign In' }).click();
  await expect(page.locator('ion-tab-button').first()).toBeVisible();
}

/** The device's camera takes a yellow picture; its scanner reads these labels in turn, and the last one again and again. */
export const equip = (device: Page | BrowserContext, ...labels: string[]) =>
  device.addInitScript((left) => {
    const picture = () => {
      const canvas = document.createElement('canvas');
      const drawing = canvas.getContext('2d')!;
      drawing.fillStyle = 'gold';
      drawing.fillRect(20, 20, 200, 100);
      return new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/jpeg'));
    };
    const scanner = () => (left.length > 1 ? left.shift() : left[0]);
    Object.assign(window, { deviceStandIn: { picture, ...(left.length && { scanner }) } });
  }, labels);

/** Without a tab it looks for the tile on the one that is open. */
export async function openTile(page: Page, name: string, tab?: string) {
  if (tab) await page.locator('ion-tab-button', { hasText: tab }).click();
  await page.locator('.tile:visible', { hasText: name }).click();
}

/** Asks the server for what it holds for a person, beside the app. */
export async function reader(page: Page, user_email: string) {
  const M = '/tarvo/mobile/api/v1';
  const login = await page.request.post(`${M}/login`, { data: { user_email, user_password: 'demo' } });
  const headers = { Authorization: `Bearer ${(await login.json()).data.jwt}` };
  return async (path: string, params = {}) => (await page.request.get(`${M}${path}`, { headers, params })).json();
}

/** The bell leads to the list of notifications, and that to the work order. */
export async function openWorkOrder(page: Page, demo: Demo, id: number) {
  const alert = `Work order ${id} is yours`;
  const bell = page.getByRole('button', { name: /^Notifications/ }).last();
  await expect(async () => {
    await demo.push({ type: 'wo', alert, id });
    await expect(bell).toHaveAccessibleName(/\(\d+\)/, { timeout: 500 });
  }).toPass();
  await bell.click();
  await page.locator('page-modal-notification').getByText(alert).first().click();
  await expect(page.locator('page-wo-execute').getByRole('heading', { level: 1 })).toBeVisible();
}
