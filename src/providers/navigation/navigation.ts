import { inject, Injectable, Injector, runInInjectionContext } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { AppControl } from '../../platform/app-control';
import { sameValue } from '../same-value';
import { dropSelection } from './drop-selection';
import { Direction, HandBack, OpenPage } from './open-page';
import type { Destination, Given, PageName, ResultOf } from './pages';
import { PAGE_REGISTRY } from './page-registry';
import type { PageStack } from './page-stack';

const OVERLAYS = ':is(ion-alert, ion-action-sheet, ion-popover, ion-modal, ion-loading):not(.overlay-hidden)';

/**
 * Opens and closes screens by name, on the stack that the user sees: the topmost modal's, else the current home
 * tab's, else the root's.
 */
@Injectable({ providedIn: 'root' })
export class Navigation {
  private readonly registry = inject(PAGE_REGISTRY);
  private readonly modals = inject(ModalController);
  private readonly app = inject(AppControl);
  private readonly injector = inject(Injector);
  private opening?: PageName;
  private closing = false;
  /** What screens that the user has left are still sending, each with its screen's name. */
  private readonly followed = new Map<Promise<void>, PageName>();
  /** The screens that have yet to learn what came of it: something lay over them. */
  private readonly untold = new WeakSet<OpenPage>();

  /** The stacks on the screen, oldest first; each enters itself here. */
  readonly stacks: PageStack[] = [];
  /** The stack of the selected home tab. */
  tab?: PageStack;
  /** Settles when the modal that was opened last is on the screen. */
  presented?: Promise<void>;

  get top(): OpenPage | undefined {
    return this.active?.top;
  }

  /** Whether the user is still there: who has left by the time of an answer doesn't want the next screen. */
  isOnTop(instance: object): boolean {
    return this.top?.instance === instance;
  }

  /** Whether the next screen may follow by itself: not when the user has left, nor when he is being asked whether to. */
  mayGoOnFrom(page: OpenPage): boolean {
    return !this.closing && (this.top ?? page) === page;
  }

  /** Whether the screen of the selected home tab leaves the tab bar in place. */
  get showsTabBar(): boolean {
    const page = this.tab?.top;
    return !page?.hidesTabBar && !page?.instance?.hidesTabBar;
  }

  /** Covers the current screen by another. */
  async push<Name extends PageName>(name: Name, ...[params]: Given<Name>): Promise<void> {
    // A second tap while the screen is still coming would open it twice.
    if (this.opening === name) return;
    this.opening = name;
    try {
      const { load, before } = this.registry[name];
      const component = await load();
      if (before) await runInInjectionContext(this.injector, before);
      // What lies on top is settled only now: another screen may have come in the meantime, or be about to.
      await this.active?.open();
      const { active } = this;
      if (!active || !(await mayLeave(active.top, 'forward'))) return;
      // The session may have ended, and its screens with it.
      if (!this.stacks.includes(active)) return;
      dropSelection();
      const page = this.make(name, params);
      active.pages.push(page);
      await active.nav.push(component, page as never);
    } finally {
      this.opening = undefined;
    }
  }

  /** Covers the current screen by one that a table names. */
  open({ page, params }: Destination): Promise<void> {
    return this.push(page, params as never);
  }

  /** Loads the scripts of screens that the user may open next, one after the other while nothing else happens. */
  async prepare(names: PageName[]): Promise<void> {
    for (const name of names) {
      await new Promise<unknown>((resolve) => (globalThis.requestIdleCallback ?? setTimeout)(resolve));
      // Without network it comes when it is opened.
      await this.registry[name].load().catch(() => undefined);
    }
  }

  /** The user's way back: asks the current screen, then closes it. */
  async pop(): Promise<void> {
    const page = this.top;
    // A second tap on the arrow must not close the screen below, too.
    if (!page || this.closing) return;
    this.closing = true;
    try {
      if (!(await mayLeave(page, 'back'))) return;
      // What it sends may end while it still slides away.
      void this.follow(page, this.shown);
      await this.close(page);
    } finally {
      this.closing = false;
    }
  }

  /** A screen closes itself, a modal with the result that its name promises; does nothing unless it is on top. */
  async closePage<Name extends PageName = never>(
    instance: object,
    result?: [Name] extends [never] ? undefined : ResultOf<Name>,
  ): Promise<void> {
    const page = this.top;
    if (!page || !this.isOnTop(instance)) return;
    // It may be asking whether the user wants to leave.
    if (this.closing) await [...document.querySelectorAll('ion-alert')].at(-1)?.dismiss(undefined, 'cancel');
    await this.close(page, result);
  }

  /**
   * The user has left a screen. What it was still sending is followed to its end, and the screen below then learns what
   * came of it. `shown` are the screens that lay over each other before.
   */
  async follow(page: OpenPage, shown: OpenPage[]): Promise<void> {
    if (!page.running.size) return;
    const following = this.followToEnd(page, shown);
    this.followed.set(following, page.name);
    await following.finally(() => this.followed.delete(following));
  }

  /** Settled when the screen below knows what came of it. */
  async followedToEnd(): Promise<void> {
    await Promise.allSettled(this.followed.keys());
  }

  /**
   * For a row that opens a form, and for the way to such rows: waits while that form, left before, still saves. False
   * when the user has gone on to something else meanwhile.
   */
  async mayOpen(form: PageName): Promise<boolean> {
    const page = this.top;
    const saves = [...this.followed].flatMap(([following, name]) => (name === form ? [following] : []));
    if (!page || !saves.length) return true;
    const { tapped } = page;
    const waiting = Promise.allSettled(saves);
    page.showWork(waiting);
    await waiting;
    return page.tapped === tapped && this.mayGoOnFrom(page);
  }

  private async followToEnd(page: OpenPage, shown: OpenPage[]): Promise<void> {
    while (page.running.size) await Promise.allSettled(page.running);
    const before = shown.filter((other) => other !== page);
    const below = this.shown.findLast((other) => before.includes(other));
    if (!below) return;
    below.handedBack = page.handBack() ?? below.handedBack;
    // Its opener may have been left, too, and opened anew.
    const anew = this.shown.slice(this.shown.indexOf(below)).findLast(({ name }) => name === before.at(-1)?.name);
    this.untold.add(anew ?? below);
    this.tellTop();
  }

  /** Also when a modal has gone: of that the framework tells the screen below nothing. */
  tellTop(): void {
    const { top } = this;
    if (top && this.untold.delete(top)) tell(top, 'ionViewWillEnter');
  }

  /** The screens that lie over each other, the topmost last. */
  get shown(): OpenPage[] {
    const modals = this.stacks.filter((stack) => stack.kind() === 'modal');
    return [this.tab ?? this.stacks[0], ...modals].flatMap((stack) => stack?.pages ?? []);
  }

  /** The first screen of its stack has none to go back to. */
  isFirst(page: OpenPage): boolean {
    return this.stacks.some(({ pages }) => pages[0] === page);
  }

  isInModal(page: OpenPage): boolean {
    return this.stacks.some((stack) => stack.kind() === 'modal' && stack.pages.includes(page));
  }

  /** Replaces everything on the screen. Nobody is asked. */
  async setRoot<Name extends PageName>(name: Name, ...[params]: Given<Name>): Promise<void> {
    const component = await this.registry[name].load();
    this.opening = undefined;
    await this.closeOverlays();
    this.tab = undefined;
    const [root] = this.stacks;
    const page = this.make(name, params);
    root.pages.splice(0, root.pages.length, page);
    await root.nav.setRoot(component, page as never, { animated: true, direction: 'forward' });
  }

  /** Opens a screen over the others; gives its result, or undefined when the user closed it without one. */
  async openModal<Name extends PageName>(name: Name, ...[params]: Given<Name>): Promise<ResultOf<Name> | undefined> {
    if (this.opening === name) return undefined;
    this.opening = name;
    let closed: Promise<{ data?: ResultOf<Name> }>;
    try {
      const { PageModal } = await import('./page-modal');
      if (!(await mayLeave(this.top, 'forward'))) return undefined;
      dropSelection();
      const { dialog = false } = this.registry[name];
      const modal = await this.modals.create({
        component: PageModal,
        componentProps: { name, params: params ?? {} },
        cssClass: dialog ? 'dialog' : 'page-modal',
        canDismiss: async (_result?: unknown, role?: string) =>
          role === 'closed' || role === 'replaced' || this.mayCloseModal(),
      });
      closed = modal.onDidDismiss<ResultOf<Name>>();
      this.presented = modal.present();
      await this.presented;
    } finally {
      this.opening = undefined;
    }
    return (await closed).data;
  }

  /** What the screen above left, once; a record of another kind is dropped, and with an `id` all others are. */
  takeHandBack<Record extends HandBack>(
    instance: object,
    kind: Record['kind'],
    id?: HandBack['id'],
  ): Record | undefined {
    const page = this.stacks.flatMap(({ pages }) => pages).find((open) => open.instance === instance);
    const record = page?.handedBack;
    if (page) page.handedBack = undefined;
    const isIt = record?.kind === kind && (id === undefined || sameValue(record.id, id));
    return isIt ? (record as Record) : undefined;
  }

  /** Another home tab comes to the front. Its screens, and those of the tab before, are told. */
  selectTab(stack: PageStack): void {
    void stack.open();
    if (stack === this.tab) return;
    tell(this.tab?.top, 'ionViewWillLeave', 'ionViewDidLeave');
    this.tab = stack;
    // The first screen of a new stack has it from the stack.
    if (stack.wasSelected) tell(stack.top, 'ionViewWillEnter', 'ionViewDidEnter');
    stack.wasSelected = true;
  }

  /** The hardware back button: closes what lies on top, and sends the app away from the first screen of a home tab. */
  async back(): Promise<void> {
    const dialog = openDialogs().at(-1);
    if (dialog) return dialog.close();
    const overlay = [...document.querySelectorAll<HTMLIonAlertElement>(OVERLAYS)].at(-1);
    if (overlay && overlay.localName !== 'ion-modal') {
      if (overlay.localName !== 'ion-loading') await overlay.dismiss(undefined, 'cancel');
      return;
    }
    const { active } = this;
    if (active?.kind() === 'tab' && active.pages.length === 1) await this.app.minimize();
    else await this.pop();
  }

  /** A new stack shows its first screen. */
  async openFirst(stack: PageStack): Promise<void> {
    const component = await this.registry[stack.first()].load();
    const page = this.make(stack.first(), stack.params());
    stack.pages.push(page);
    await stack.nav.setRoot(component, page as never, { animated: false });
  }

  private get active(): PageStack | undefined {
    return this.stacks.findLast((stack) => stack.kind() === 'modal') ?? this.tab ?? this.stacks[0];
  }

  private make(name: PageName, params: object = {}): OpenPage {
    return new OpenPage(name, params, this.registry[name].hidesTabBar ?? false);
  }

  /** A tap beside a modal closes all of its screens at once. */
  private async mayCloseModal(): Promise<boolean> {
    const { shown } = this;
    const pages = [...(this.active?.pages ?? [])].reverse();
    for (const page of pages) if (!(await mayLeave(page, 'back'))) return false;
    const below = shown.filter((page) => !pages.includes(page));
    for (const page of pages) void this.follow(page, below);
    return true;
  }

  private async close(page: OpenPage, result?: unknown): Promise<void> {
    const stack = this.stacks.find(({ pages }) => pages.includes(page));
    if (!stack) return;
    dropSelection();
    if (stack.pages.length > 1) {
      stack.pages.splice(stack.pages.indexOf(page), 1);
      // The screen below is told before it shows again.
      stack.top!.handedBack = page.handBack();
      await stack.nav.pop();
    } else if (stack.kind() === 'modal') {
      await stack.nav.closest('ion-modal')?.dismiss(result, 'closed');
    }
  }

  private async closeOverlays(): Promise<void> {
    for (const dialog of openDialogs()) dialog.close();
    const overlays = [...document.querySelectorAll<HTMLIonAlertElement>(OVERLAYS)].reverse();
    await Promise.all(overlays.map((overlay) => overlay.dismiss(undefined, 'replaced').catch(() => false)));
  }
}

/** What covers the whole screen by the browser's own means: the camera and the help. */
function openDialogs(): HTMLDialogElement[] {
  return [...document.querySelectorAll<HTMLDialogElement>('dialog[open]')];
}

async function mayLeave(page: OpenPage | undefined, direction: Direction): Promise<boolean> {
  return (await page?.mayLeave(direction)) ?? true;
}

function tell(page: OpenPage | undefined, ...hooks: string[]): void {
  for (const hook of hooks) page?.element?.dispatchEvent(new CustomEvent(hook));
}
