import {
  booleanAttribute,
  Component,
  effect,
  ElementRef,
  inject,
  input,
  NgZone,
  OnDestroy,
  OnInit,
  viewChild,
} from '@angular/core';
import Pad from 'signature_pad';
import { Navigation } from '../../providers/navigation/navigation';
import { SCREEN_PARTS } from '../screen-parts';

/**
 * Where a finger signs. It holds what is drawn or shown when its size changes, and may lie in a part of the screen
 * that is hidden for now.
 */
@Component({
  selector: 'signature-pad',
  imports: [SCREEN_PARTS],
  template: `
    <canvas #canvas></canvas>
    @if (expandable() && !locked()) {
      <ion-button fill="clear" [attr.aria-label]="'ENLARGE' | translate" (click)="expand()">
        <ion-icon slot="icon-only" name="expand" />
      </ion-button>
    }
  `,
  styleUrl: './signature-pad.css',
})
export class SignaturePad implements OnInit, OnDestroy {
  private readonly navigation = inject(Navigation);
  private readonly zone = inject(NgZone);
  private readonly element = viewChild.required<ElementRef<HTMLCanvasElement>>('canvas');
  private readonly resized = new ResizeObserver(() => this.fit());
  private pad!: Pad;
  private width = 0;
  private height = 0;

  /** The thinnest and the thickest line, in px. */
  readonly minWidth = input(2);
  readonly maxWidth = input(3.5);
  /** Shows its signature only. */
  readonly locked = input(false, { transform: booleanAttribute });
  /** Offers to sign on the whole screen. */
  readonly expandable = input(false, { transform: booleanAttribute });

  constructor() {
    effect(() => (this.locked() ? this.pad.off() : this.pad.on()));
  }

  ngOnInit(): void {
    // Only the end of a stroke can matter to the screen around.
    this.zone.runOutsideAngular(() => {
      this.pad = new Pad(this.canvas, { minWidth: this.minWidth(), maxWidth: this.maxWidth() });
      this.pad.addEventListener('endStroke', () => this.zone.run(() => undefined));
    });
    this.resized.observe(this.canvas);
  }

  ngOnDestroy(): void {
    this.resized.disconnect();
    this.pad.off();
  }

  get isEmpty(): boolean {
    return this.pad.isEmpty();
  }

  clear(): void {
    this.pad.clear();
  }

  /** Replaces what is on the pad by a picture, a data URL. */
  async show(picture: string): Promise<void> {
    // A pad that has just appeared would draw it once more in its new size.
    this.fit();
    this.pad.clear();
    await this.pad.fromDataURL(picture);
  }

  /** The signature as the data URL of a PNG, stretched to the size, which is the pad's own when none is given. */
  toPicture(width = this.width, height = this.height): string {
    const picture = document.createElement('canvas');
    picture.width = width;
    picture.height = height;
    const context = picture.getContext('2d')!;
    context.imageSmoothingQuality = 'high';
    context.drawImage(this.canvas, 0, 0, width, height);
    return picture.toDataURL();
  }

  async expand(): Promise<void> {
    const signed = await this.navigation.openModal('ModalSignaturePage', { width: this.width });
    if (signed) await this.show(signed.base64);
  }

  private get canvas(): HTMLCanvasElement {
    return this.element().nativeElement;
  }

  /** Gives the canvas the screen's own pixels, and draws its content again in the new size. */
  private fit(): void {
    const { clientWidth, clientHeight } = this.canvas;
    if (!clientWidth || (clientWidth === this.width && clientHeight === this.height)) return;
    for (const point of this.pad.toData().flatMap(({ points }) => points)) {
      point.x *= clientWidth / this.width;
      point.y *= clientHeight / this.height;
    }
    [this.width, this.height] = [clientWidth, clientHeight];
    const ratio = Math.max(devicePixelRatio, 1);
    this.canvas.width = clientWidth * ratio;
    this.canvas.height = clientHeight * ratio;
    this.canvas.getContext('2d')!.scale(ratio, ratio);
    this.pad.redraw();
  }
}
