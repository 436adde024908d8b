import { Component, model, output } from '@angular/core';
import { SegmentBar } from '../../components/segment-bar/segment-bar';
import { TYPE_FAMILIES } from './type-families';

/** Narrows a list of work orders to a family of types. It floats over the list's end. */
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
}
