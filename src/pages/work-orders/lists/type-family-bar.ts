import { afterNextRender, Component, DestroyRef, ElementRef, inject, model, output } from '@angular/core';
import { SegmentBar } from '../../../components/segment-bar/segment-bar';
import { TYPE_FAMILIES } from '../codes/type-families';

/** Narrows a list of work orders to a family of types. It floats over the list's end, and is away while that is read. */
@Component({
  selector: 'type-family-bar',
  imports: [SegmentBar],
  template: '<segment-bar light mode="ios" [segments]="families" [(value)]="value" (chosen)="chosen.emit()" />',
  styles: `
    :host {
      display: block;
      position: relative;
      z-index: 10;
    }

    segment-bar {
      position: absolute;
      bottom: 12px;
      inset-inline-end: 8px;
      max-width: calc(100% - 16px);
      overflow: hidden;
      border-radius: var(--radius);
      box-shadow: 0 4px 16px rgb(0 0 0 / 25%);
      transition:
        transform 0.2s,
        visibility 0.2s;
    }

    :host(.away) segment-bar {
      visibility: hidden;
      transform: translateY(100px);
    }
  `,
})
export class TypeFamilyBar {
  /** "" for all. */
  readonly value = model.required<string>();
  readonly chosen = output();

  protected readonly families = [
    ...TYPE_FAMILIES.map(({ family, label }) => ({ value: family.toUpperCase(), label })),
    { value: '', label: 'ALL' },
  ];

  constructor() {
    const bar = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const left = new AbortController();
    inject(DestroyRef).onDestroy(() => left.abort());
    afterNextRender(async () => {
      const list = await bar.parentElement?.querySelector('ion-content')?.getScrollElement();
      let last = 0;
      const follow = () => {
        const top = list!.scrollTop;
        if (Math.abs(top - last) < 8 && top > 0) return;
        bar.classList.toggle('away', top > last && top > 0);
        last = top;
      };
      list?.addEventListener('scroll', follow, { passive: true, signal: left.signal });
    });
  }
}
