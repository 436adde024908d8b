import { Directive, effect, ElementRef, inject, input, NgZone, OnDestroy } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';

/**
 * On the content of a screen that begins with a picture: the header lies over the picture, clear at first, and takes
 * its colour as the user scrolls. Without a picture it is like any other.
 */
@Directive({ selector: 'ion-content[pictureHeader]' })
export class PictureHeader implements OnDestroy {
  private readonly content = inject(IonContent);
  private readonly page = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement.parentElement!;
  private readonly zone = inject(NgZone);
  private scroller?: HTMLElement;

  readonly pictureHeader = input.required<string | null | undefined>();

  constructor() {
    effect(() => {
      this.content.fullscreen = Boolean(this.pictureHeader());
      this.color();
    });
    void this.followScroll();
  }

  ngOnDestroy(): void {
    this.scroller?.removeEventListener('scroll', this.color);
  }

  private async followScroll(): Promise<void> {
    this.scroller = await this.content.getScrollElement();
    this.zone.runOutsideAngular(() => this.scroller?.addEventListener('scroll', this.color, { passive: true }));
    this.color();
  }

  private readonly color = (): void => {
    const scrolled = (this.scroller?.scrollTop ?? 0) / 100;
    const isClear = Boolean(this.pictureHeader()) && scrolled <= 1;
    this.page.classList.toggle('no_shadow', isClear);
    if (isClear)
      this.page.style.setProperty('--ion-toolbar-background', `rgba(var(--ion-color-primary-rgb), ${scrolled})`);
    else this.page.style.removeProperty('--ion-toolbar-background');
  };
}
