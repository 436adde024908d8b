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
import { PageName } from './pages';

/** A stack of screens: the root's, a home tab's or a modal's. */
@Component({
  selector: 'page-stack',
  imports: [IonNav],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: '<ion-nav />',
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
  /** A home tab's stack has been in front before. */
  wasSelected = false;
  private opened?: Promise<void>;

  ngOnInit(): void {
    // The stack itself makes its pages; the framework's own delegate would copy their parameters.
    this.nav.delegate = this.delegate;
    this.nav.addEventListener('ionNavDidChange', () => this.followSwipes());
    this.navigation.stacks.push(this);
    void this.open();
  }

  /** Settles when the first screen is there. Without network its scripts may not come: each call tries again. */
  open(): Promise<void> {
    return (this.opened ??= this.navigation.openFirst(this).catch((failure: unknown) => {
      this.opened = undefined;
      throw failure;
    }));
  }

  ngOnDestroy(): void {
    const { stacks } = this.navigation;
    stacks.splice(stacks.indexOf(this), 1);
    this.navigation.tellTop();
  }

  /** The back swipe closes a screen without asking: only a screen that has nothing to ask may be swiped away. */
  private followSwipes(): void {
    const { shown } = this.navigation;
    const swiped = this.pages.findIndex(({ element }) => element && !element.isConnected);
    if (swiped >= 0) for (const page of this.pages.splice(swiped, 1)) void this.navigation.follow(page, shown);
    this.nav.swipeGesture = document.documentElement.getAttribute('mode') === 'ios' && !this.top?.asks;
  }

  get nav(): HTMLIonNavElement {
    return this.element().nativeElement;
  }

  get top(): OpenPage | undefined {
    return this.pages.at(-1);
  }
}
