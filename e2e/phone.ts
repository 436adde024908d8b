/*
 * Wraps one browser context as a phone whose reception can be changed between steps and whose page
 * can be crashed. Call equip once, then start; start can be repeated after dieDuring, because the
 * context and its storage outlive the page. The locators are getters on the current page, so they
 * follow each restart.
 */
import type { BrowserContext, Page } from '@playwright/test';
import { answerAlert, equip, expect, signIn } from './support';

/** A phone that is carried out of reach, and dies there. */
export class Phone {
  /**
   * Unset until start, and replaced by each further start; locators taken from an earlier page do
   * not carry over.
   */
  page!: Page;
  /** Without a network, requests fail at once; in bad reception nothing ever answers. */
  reception: 'good' | 'bad' | 'none' = 'good';

  constructor(
    private readonly context: BrowserContext,
    private readonly user: string,
  ) {}

  async equip(label: string) {
    // The route lies on the context, so it also covers pages opened after a crash, and it reads
    // reception anew for each request.
    await this.context.route(/\/(tarvo|api)\//, (route) => {
      if (this.reception === 'good') return route.continue();
      // Returning without handling the route leaves the request pending.
      return this.reception === 'none' ? route.abort('internetdisconnected') : undefined;
    });
    await equip(this.context, label);
  }

  /** Signing in needs the server. */
  async start() {
    this.reception = 'good';
    this.page = await this.context.newPage();
    await signIn(this.page, this.user);
    await this.page.locator('ion-tab-button', { hasText: 'Maint.' }).click();
    await this.page.getByRole('button', { name: 'Work Orders To Execute' }).click();
    await expect(this.list.first()).toBeVisible();
  }

  /** Ends the app while it sends something. */
  async dieDuring(action: () => Promise<void>) {
    this.reception = 'bad';
    // Both waits are set up before what triggers them, or a quick event would be missed.
    const sending = this.page.waitForRequest(/\/tarvo\//);
    await action();
    await sending;
    const crashed = this.page.waitForEvent('crash');
    const session = await this.context.newCDPSession(this.page);
    // A crashing page may not answer this command, so its result is dropped and the crash event is
    // awaited instead.
    void session.send('Page.crash').catch(() => undefined);
    await crashed;
    await this.page.close();
  }

  get list() {
    return this.page.locator('page-wo-list work-order-item');
  }

  get screen() {
    return this.page.locator('page-wo-execute');
  }

  get task() {
    return this.page.locator('page-wo-execute-task');
  }

  async open(id: number) {
    await this.list.filter({ hasText: String(id) }).click();
    await expect(this.screen.locator('wo-next-step')).toBeAttached();
  }

  async back() {
    await this.screen.getByRole('button', { name: 'Back', exact: true }).click();
    // Leaving the screen raises a question that has to be confirmed.
    await this.answer('OK');
    await expect(this.screen).toHaveCount(0);
  }

  answer(name: string) {
    return answerAlert(this.page, name);
  }

  async tap(name: string) {
    await this.screen.getByRole('button', { name, exact: true }).click();
  }

  /** On the screen of a task. */
  async taskDone() {
    await this.task.getByRole('button', { name: 'Action Done' }).click();
  }

  async mark(name: string) {
    const mark = this.row(name).getByRole('button', { name: 'Action Done' });
    await mark.click();
    await expect(mark).toHaveAttribute('aria-pressed', 'true');
  }

  /** Hours that the user has worked. */
  async book(hours: number) {
    await this.screen.locator('wo-employees ion-item').filter({ hasText: this.user }).click();
    const editor = this.page.locator('page-wo-execute-employee');
    await editor.getByText('Worked Hours').click();
    // Counts up from the hours shown, so book(2) gives 02:00 when they start at zero.
    for (let i = 0; i < hours; i++) await this.page.getByRole('button', { name: 'Hours +1' }).click();
    await this.page.getByRole('button', { name: 'OK' }).click();
    await editor.getByRole('button', { name: 'Save' }).click();
    await expect(editor).toHaveCount(0);
  }

  row(name: string) {
    return this.screen.locator('wo-tasks ion-item', { hasText: name });
  }
}
