import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  inject,
  input,
  OnDestroy,
  OnInit,
  viewChild,
} from '@angular/core';
import { IonNav } from '@ionic/angular/ion-nav';
import { Navigation } from './navigation';
import { OpenPage } from './open-page';
import { PageDelegate } from './page-delegate';
import { PageName } from './page-name';

/** A stack of screens: the root's, a home tab's or a modal's. */
@Component({
  selector: 'page-stack',
  imports: [IonNav],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: '<ion-nav (ionNavDidChange)="settle()" />',
  styles: ':host { position: absolute; inset: 0; }',
})
export class PageStack implements OnInit, OnDestroy {
  private readonly navigation = inject(Navigation);
  private readonly delegate = inject(PageDelegate);
  private readonly element = viewChild.required(IonNav, { read: ElementRef<HTMLIonNavElement> });

  readonly kind = input.required<'root' | 'tab' | 'modal'>();
  readonly first = input.required<PageName>();
  readonly params = input<object>({});

  readonly pages: OpenPage[] = [];
  /** Settles when the first screen is there. */
  opened?: Promise<void>;
  /** Whether the phone's look has the swipe that goes back. */
  private swipes?: boolean;

  ngOnInit(): void {
    // The stack itself makes its pages; the framework's own delegate would copy their parameters.
    this.nav.delegate = this.delegate;
    this.navigation.stacks.push(this);
    this.opened = this.navigation.openFirst(this);
  }

  /** A swipe goes back without asking: it is off on screens that want to be asked, and its page is gone afterwards. */
  protected settle(): void {
    const closed = this.pages.findIndex(({ element }) => element && !element.isConnected);
    if (closed > 0) this.pages.splice(closed, 1);
    this.swipes ??= this.nav.swipeGesture;
    this.nav.swipeGesture = this.swipes && !this.top?.instance?.canLeave;
  }

  ngOnDestroy(): void {
    const { stacks } = this.navigation;
    stacks.splice(stacks.indexOf(this), 1);
  }

  get nav(): HTMLIonNavElement {
    return this.element().nativeElement;
  }

  get top(): OpenPage | undefined {
    return this.pages.at(-1);
  }
}
