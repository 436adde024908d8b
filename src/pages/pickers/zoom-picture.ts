import { ChangeDetectionStrategy, Component, ElementRef, inject, input } from '@angular/core';

const LARGEST = 5;

/** A picture in a frame that two fingers enlarge; one finger moves it, and past its edge the slides around it. */
@Component({
  selector: 'zoom-picture',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: '<img alt="" draggable="false" [src]="src()" />',
  styleUrl: './zoom-picture.css',
  host: { '(touchstart)': 'touch($event)', '(touchmove)': 'pinch($event)' },
})
export class ZoomPicture {
  private readonly frame = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  readonly src = input.required<string>();

  private zoom = 1;
  private start = { zoom: 1, distance: 1 };

  protected touch({ touches }: TouchEvent): void {
    if (touches.length === 2) this.start = { zoom: this.zoom, distance: distance(touches) };
  }

  protected pinch(event: TouchEvent): void {
    const { touches } = event;
    if (touches.length !== 2) return;
    event.preventDefault();
    const zoom = Math.min(LARGEST, Math.max(1, (this.start.zoom * distance(touches)) / this.start.distance));
    // What lies between the fingers stays there.
    const { left, top } = this.frame.getBoundingClientRect();
    const x = (touches[0].clientX + touches[1].clientX) / 2 - left;
    const y = (touches[0].clientY + touches[1].clientY) / 2 - top;
    const grown = zoom / this.zoom;
    const { scrollLeft, scrollTop } = this.frame;
    this.zoom = zoom;
    this.frame.style.setProperty('--zoom', String(zoom));
    this.frame.scrollTo((scrollLeft + x) * grown - x, (scrollTop + y) * grown - y);
  }
}

function distance([a, b]: TouchList | Touch[]): number {
  return Math.hypot(a.clientX - b.clientX, a.clientY - b.clientY);
}
