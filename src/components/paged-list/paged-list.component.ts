import { NgTemplateOutlet } from '@angular/common';
import {
  afterNextRender,
  AfterViewChecked,
  booleanAttribute,
  Component,
  contentChild,
  ElementRef,
  inject,
  input,
  NgZone,
  OnDestroy,
  output,
  viewChild,
  viewChildren,
} from '@angular/core';
import type { RefresherCustomEvent } from '@ionic/angular';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonList } from '@ionic/angular/ion-list';
import { IonRefresher } from '@ionic/angular/ion-refresher';
import { IonRefresherContent } from '@ionic/angular/ion-refresher-content';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatePipe } from '@ngx-translate/core';
import { ListRow } from './list-row';
import type { PagedList } from './paged-list';
import { SearchBar } from './search-bar';

/**
 * The body of a list screen: search bar, pull-to-refresh, rows, and what stands in their place. What a screen puts
 * into it with the attribute `beside` stands at the end of the search bar, with `tools` under it, with `above` over the
 * rows, with `offline` on the offline card, and with `empty` in place of the notice that nothing was found.
 */
@Component({
  selector: 'paged-list',
  imports: [
    IonButton,
    IonContent,
    IonIcon,
    IonList,
    IonRefresher,
    IonRefresherContent,
    IonSpinner,
    NgTemplateOutlet,
    SearchBar,
    TranslatePipe,
  ],
  templateUrl: './paged-list.component.html',
  styleUrl: './paged-list.component.css',
})
export class PagedListComponent<Row extends object> implements AfterViewChecked, OnDestroy {
  private readonly zone = inject(NgZone);

  readonly noSearch = input(false, { transform: booleanAttribute });
  readonly noRefresh = input(false, { transform: booleanAttribute });
  /** Something beside the search text keeps rows away. */
  readonly narrowed = input(false);
  /** The user wants to see all: the screen takes back what narrows the list, which then loads. */
  readonly widened = output();
  /** The search text with each keystroke; the list follows once the typing pauses. */
  readonly typed = output<string>();

  readonly row = contentChild.required<ListRow<Row>>(ListRow);
  protected readonly blockSize = 10;
  private readonly end = viewChild<ElementRef<HTMLElement>>('end');
  private readonly blockElements = viewChildren<ElementRef<HTMLElement>>('block');
  private readonly content = viewChild.required(IonContent, { read: ElementRef<HTMLIonContentElement> });

  /**
   * The heights of the blocks far from view, by their first row: they hold their place and nothing else, so that a
   * list of thousands costs what a short one does.
   */
  protected readonly farBlocks = new WeakMap<Row, number>();
  private blockObserver?: IntersectionObserver;

  private readonly observer = new IntersectionObserver(([end]) => {
    if (end.isIntersecting && !this.list.nextFailed) void this.list.infiniteList();
  });
  private observed?: { element?: HTMLElement; rows: Row[] };

  get list(): PagedList<Row> {
    return this.row().listRowOf();
  }

  /** Where each block of rows begins. */
  protected get blocks(): number[] {
    return Array.from({ length: Math.ceil(this.list.rows.length / this.blockSize) }, (_, i) => i * this.blockSize);
  }

  constructor() {
    afterNextRender(() => void this.watchBlocks());
  }

  private async watchBlocks(): Promise<void> {
    const root = await this.content().nativeElement.getScrollElement();
    this.blockObserver = new IntersectionObserver((seen) => this.zone.run(() => this.moveBlocks(seen)), {
      root,
      rootMargin: '2000px 0px',
    });
    this.observeBlocks();
  }

  private moveBlocks(seen: IntersectionObserverEntry[]): void {
    for (const { target, isIntersecting, boundingClientRect, rootBounds } of seen) {
      const block = this.blockElements().findIndex(({ nativeElement }) => nativeElement === target);
      const first = this.list.rows[block * this.blockSize];
      if (isIntersecting) this.farBlocks.delete(first);
      // A list that another screen covers has no height, and is to be back at once.
      else if (first && rootBounds?.width) this.farBlocks.set(first, boundingClientRect.height);
    }
  }

  /** Looks anew after each page: on a tall screen the end may still be in view. */
  ngAfterViewChecked(): void {
    const element = this.end()?.nativeElement;
    const { rows } = this.list;
    if (this.observed?.element === element && this.observed?.rows === rows) return;
    this.observed = { element, rows };
    this.observer.disconnect();
    if (element) this.observer.observe(element);
    this.observeBlocks();
  }

  private observeBlocks(): void {
    this.blockObserver?.disconnect();
    for (const { nativeElement } of this.blockElements()) this.blockObserver?.observe(nativeElement);
  }

  ngOnDestroy(): void {
    this.observer.disconnect();
    this.blockObserver?.disconnect();
  }

  protected widen(): void {
    this.widened.emit();
    void this.list.initializeList();
  }

  async refresh(event: RefresherCustomEvent): Promise<void> {
    await this.list.refreshList();
    await event.target.complete();
  }
}
