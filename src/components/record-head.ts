import { Component, input } from '@angular/core';

/** The top of a record's screen: its status, its name in large type, and what the screen puts below. */
@Component({
  selector: 'record-head',
  template: `
    <ng-content select="[badge]" />
    <h1>{{ name() }}</h1>
    <ng-content />
  `,
  styles: `
    :host {
      display: block;
      padding: 16px var(--side) 4px;
    }

    h1 {
      margin: 8px 0 4px;
      font-size: 1.25rem;
      font-weight: 700;
      overflow-wrap: anywhere;
    }
  `,
})
export class RecordHead {
  readonly name = input.required<string>();
}
