import { NgTemplateOutlet } from '@angular/common';
import {
  AfterViewChecked,
  ChangeDetectorRef,
  Component,
  contentChild,
  ElementRef,
  inject,
  input,
  NgZone,
  OnChanges,
  OnDestroy,
  OnInit,
  output,
  SimpleChanges,
  TemplateRef,
} from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';

/** So many rows are in the page while the user stays at the end, and at most when they scroll. */
const SHOWN = 50;
const MOST = 130;
const STEP = 40;

/**
 * Shows a long list from its end. Only the rows around the view are in the page, and whatever comes in above or below,
 * what the user reads stays where it is; a user at the end stays at the end.
 */
@Component({
  selector: 'message-scroller',
  imports: [IonIcon, NgTemplateOutlet, TranslatePipe],
  template: `
    @for (row of shown; track row) {
      <div class="row">
        <ng-container [ngTemplateOutlet]="template()" [ngTemplateOutletContext]="{ $implicit: row }" />
      </div>
    }
    @if (!isAtEnd) {
      <div class="down">
        <button type="button" [attr.aria-label]="'CHAT_P.TO_THE_END' | translate" (click)="toEnd()">
          <ion-icon name="chevron-down" aria-hidden="true" />
          @if (news) {
            <span>{{ news }}</span>
          }
        </button>
      </div>
    }
  `,
  styleUrl: './message-scroller.css',
})
export class MessageScroller<Row extends object> implements OnInit, OnChanges, AfterViewChecked, OnDestroy {
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly view = inject(ChangeDetectorRef);
  private readonly zone = inject(NgZone);

  readonly rows = input.required<Row[]>();
  /** The first row is near. */
  readonly reachedTop = output();
  protected readonly template = contentChild.required<TemplateRef<{ $implicit: Row }>>(TemplateRef);

  protected isAtEnd = true;
  /** Rows that have come below since the user left the end. */
  protected news = 0;
  protected shown: Row[] = [];
  private start = 0;
  private end = 0;

  private scroller?: HTMLElement;
  /** A row in view and its place on the screen. */
  private held?: { row: Element; top: number };
  private isChanged = false;
  private lastTop = 0;
  private readonly sizes = new ResizeObserver(() => this.resized());
  private readonly scrolled = () => this.look();

  async ngOnInit(): Promise<void> {
    const scroller = await this.element.closest('ion-content')?.getScrollElement();
    if (!scroller || !this.element.isConnected) return;
    this.scroller = scroller;
    this.zone.runOutsideAngular(() => {
      scroller.addEventListener('scroll', this.scrolled, { passive: true });
      this.sizes.observe(scroller);
      this.sizes.observe(this.element);
    });
  }

  ngOnChanges({ rows }: SimpleChanges): void {
    if (!rows) return;
    this.hold();
    const all = this.rows();
    const last = this.shown.at(-1);
    const wasLast = this.end === ((rows.previousValue as Row[] | undefined)?.length ?? 0);
    const lastAt = last ? all.lastIndexOf(last) : -1;
    if (this.isAtEnd) {
      this.end = all.length;
      this.start = Math.max(0, this.end - SHOWN);
    } else {
      const firstAt = all.indexOf(this.shown[0]);
      if (wasLast && lastAt >= 0) this.news += all.length - 1 - lastAt;
      this.end = wasLast || lastAt < 0 ? all.length : lastAt + 1;
      this.start = firstAt < 0 ? Math.max(0, this.end - SHOWN) : firstAt;
      if (this.isNearTop()) this.start = Math.max(0, this.start - STEP);
    }
    this.shown = all.slice(this.start, this.end);
    this.isChanged = true;
  }

  ngAfterViewChecked(): void {
    if (this.isChanged) this.settle();
    this.isChanged = false;
  }

  ngOnDestroy(): void {
    this.sizes.disconnect();
    this.scroller?.removeEventListener('scroll', this.scrolled);
  }

  toEnd(): void {
    this.isAtEnd = true;
    this.news = 0;
    this.show(Math.max(0, this.rows().length - SHOWN), this.rows().length);
  }

  private resized(): void {
    // The keyboard or a panel has taken room, or a text was drawn anew.
    if (this.isAtEnd) this.settle();
    else this.look();
  }

  /** Outside of Angular: most of the time nothing has to be drawn. */
  private look(): void {
    const { scrollTop, scrollHeight, clientHeight } = this.scroller!;
    // A screen that is covered has no size.
    if (!clientHeight) return;
    const below = scrollHeight - clientHeight - scrollTop;
    const count = this.rows().length;
    // Only the user leaves the end: a row that has grown leaves them there.
    const hasLeft = !this.isAtEnd || scrollTop < this.lastTop;
    this.lastTop = scrollTop;
    if (!hasLeft) return;
    const isAtEnd = below < 40 && this.end === count;
    if (isAtEnd !== this.isAtEnd) {
      this.zone.run(() => {
        this.isAtEnd = isAtEnd;
        this.news = 0;
      });
    }
    if (this.isNearTop() && this.start > 0) {
      const start = Math.max(0, this.start - STEP);
      this.zone.run(() => this.show(start, Math.min(this.end, start + MOST)));
    } else if (below < clientHeight && this.end < count) {
      const end = Math.min(count, this.end + STEP);
      this.zone.run(() => this.show(Math.max(this.start, end - MOST), end));
    } else if (this.isNearTop()) {
      this.zone.run(() => this.reachedTop.emit());
    }
  }

  private isNearTop(): boolean {
    return Boolean(this.scroller) && this.scroller!.scrollTop < this.scroller!.clientHeight;
  }

  private show(start: number, end: number): void {
    this.hold();
    this.start = start;
    this.end = end;
    this.shown = this.rows().slice(start, end);
    this.view.detectChanges();
    this.settle();
  }

  private hold(): void {
    const top = this.scroller?.getBoundingClientRect().top ?? 0;
    const row = [...this.element.children].find((child) => child.getBoundingClientRect().bottom > top);
    this.held = row && { row, top: row.getBoundingClientRect().top };
  }

  private settle(): void {
    const { scroller, held } = this;
    if (!scroller) return;
    if (this.isAtEnd) scroller.scrollTop = scroller.scrollHeight;
    else if (held?.row.isConnected) scroller.scrollTop += held.row.getBoundingClientRect().top - held.top;
    this.lastTop = scroller.scrollTop;
    this.held = undefined;
  }
}
