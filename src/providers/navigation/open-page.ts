import { inject } from '@angular/core';
import type { PageName, ParamsOf } from './pages';

export type Direction = 'forward' | 'back';

/** What a screen may offer to the navigation, beside the framework's own `ionViewWillEnter` and its siblings. */
export interface Page {
  /** Asked before another screen covers this one and before it closes; never when the whole stack is replaced. */
  canLeave?(direction: Direction): boolean | Promise<boolean>;
  /** When it closes: what became of its record, for the screen below. */
  handBack?(): HandBack | undefined;
  /** For a screen whose state decides about the tab bar; the others say so in the registry. */
  readonly hidesTabBar?: boolean;
}

/** What a screen tells the one below about the record that it showed. */
export interface HandBack {
  kind: string;
  id?: number | string;
  /** A row of the record may show more that has changed than is told here. */
  isEdited?: boolean;
}

/** One opened screen: its name, the very parameter object of its opener, and what the navigation knows of it. */
export class OpenPage {
  instance?: Page;
  element?: HTMLElement;
  /** What the screen above has left for this one. */
  handedBack?: HandBack;
  /** What answers the navigation beside the screen itself, such as its form. Each enters itself when it is made. */
  readonly parts: Pick<Page, 'canLeave' | 'handBack'>[] = [];
  /** What it is still sending: the user may leave before that has ended. */
  readonly running = new Set<Promise<unknown>>();
  /** The number fields whose text is no number, with that text. As long as there is one, nothing can be saved. */
  readonly unreadable = new Map<{ setFocus(): Promise<void> }, string>();
  /** The button or row that was tapped last, and what each has started. */
  tapped?: Element;
  private readonly started = new Map<Promise<unknown>, Element>();

  constructor(
    readonly name: PageName,
    readonly params: object,
    readonly hidesTabBar: boolean,
  ) {}

  /** Whether it may have something to ask before it is left. */
  get asks(): boolean {
    return this.answering.some(({ canLeave }) => canLeave);
  }

  async mayLeave(direction: Direction): Promise<boolean> {
    for (const part of this.answering) if ((await part.canLeave?.(direction)) === false) return false;
    return true;
  }

  handBack(): HandBack | undefined {
    return this.answering.find((part) => part.handBack)?.handBack!();
  }

  private get answering(): Pick<Page, 'canLeave' | 'handBack'>[] {
    return this.instance ? [this.instance, ...this.parts] : [];
  }

  /** For what is being sent: whoever leaves meanwhile learns what came of it. */
  track(work: Promise<unknown>): void {
    const end = () => this.running.delete(work);
    this.running.add(work);
    void work.then(end, end);
    this.showWork(work);
  }

  /** The button that has started it shows that it goes on. */
  showWork(work: Promise<unknown>): void {
    const { tapped, started } = this;
    if (!tapped) return;
    started.set(work, tapped);
    tapped.ariaBusy = 'true';
    const end = () => {
      started.delete(work);
      if (![...started.values()].includes(tapped)) tapped.ariaBusy = null;
    };
    void work.then(end, end);
  }
}

/** The parameters with which the screen was opened; for a screen's field or constructor. */
export function pageParams<T extends PageName | object>(): T extends PageName ? ParamsOf<T> : Partial<T> {
  return inject(OpenPage).params as T extends PageName ? ParamsOf<T> : Partial<T>;
}
