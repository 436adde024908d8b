import { booleanAttribute, Directive, effect, ElementRef, inject, input } from '@angular/core';

/**
 * The arrow at the end of a row that opens something. The framework draws it in one of its two looks only. A row that
 * has another sign, or is one of a list of records, says `[detail]="false"`.
 */
@Directive({ selector: 'ion-item[button]:not([detail])' })
export class OpensSign {
  readonly button = input(false, { transform: booleanAttribute });

  constructor() {
    const item = inject<ElementRef<HTMLIonItemElement>>(ElementRef).nativeElement;
    effect(() => (item.detail = this.button()));
  }
}
