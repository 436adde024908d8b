import {
  afterNextRender,
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  inject,
  input,
  NgZone,
  OnDestroy,
} from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/** The header is there in full once the user has scrolled so far, in pixels. */
const FADED_IN = 100;

/**
 * The picture of a record, first in an `<ion-content fullscreen>`. It lies under the header, which comes in over it
 * as the user scrolls.
 */
@Component({
  selector: 'record-picture',
  imports: [TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: ` <button type="button" [attr.aria-label]="'PICTURE' | translate"><img alt="" [src]="src()" /></button> `,
  styles: `
    button {
      position: relative;
      display: block;
      width: 100%;
      height: calc(var(--offset-top) + min(50vw, 280px, 40vh));
      margin-top: calc(-1 * var(--offset-top));
      padding: 0;
    }

    img {
      width: 100%;
      height: 100%;
      object-fit: cover;
    }

    /* Keeps the header's white text readable on a bright picture. */
    button::after {
      content: '';
      position: absolute;
      inset: 0 0 auto;
      height: calc(var(--offset-top) * 1.5);
      background: linear-gradient(rgb(0 0 0 / 65%), rgb(0 0 0 / 45%) 50%, transparent);
    }
  `,
})
export class RecordPicture implements OnDestroy {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly zone = inject(NgZone);
  private header?: HTMLElement | null;
  private scroller?: HTMLElement;

  readonly src = input.required<string>();

  constructor() {
    afterNextRender(() => void this.watch());
  }

  ngOnDestroy(): void {
    this.scroller?.removeEventListener('scroll', this.fade);
    this.header?.style.removeProperty('--ion-toolbar-background');
    this.header?.style.removeProperty('box-shadow');
    this.header = undefined;
  }

  private async watch(): Promise<void> {
    this.header = this.host.closest('.ion-page')?.querySelector('ion-header');
    this.fade();
    const scroller = await this.host.closest('ion-content')?.getScrollElement();
    if (!this.header || !scroller) return;
    this.scroller = scroller;
    // Nothing on the screen changes but the header's colour.
    this.zone.runOutsideAngular(() => scroller.addEventListener('scroll', this.fade, { passive: true }));
  }

  private readonly fade = (): void => {
    const shown = Math.min((this.scroller?.scrollTop ?? 0) / FADED_IN, 1);
    this.header?.style.setProperty('--ion-toolbar-background', `rgba(var(--ion-color-primary-rgb), ${shown})`);
    this.header?.style.setProperty('box-shadow', shown < 1 ? 'none' : '');
  };
}
