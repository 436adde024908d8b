import { Component, input } from '@angular/core';
import { IonAvatar } from '@ionic/angular/ion-avatar';

/** What a list row shows of an employee, an asset, or whatever else has a code and a name. */
export interface LabelledRecord {
  code: string;
  name: string;
  /** 1 when there is a picture. */
  pic?: number | string;
  /** The picture as an image source. */
  base64?: string | null;
}

/** The text of a list row, "code name", before its picture if it has one; what it holds follows. */
@Component({
  selector: 'record-label',
  imports: [IonAvatar],
  template: `
    <span
      ><b>{{ row().code }}</b> {{ row().name }}<ng-content
    /></span>
    @if (+(row().pic ?? 0) === 1 && row().base64; as picture) {
      <ion-avatar><img [src]="picture" alt="" /></ion-avatar>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex: 1;
      align-items: center;
      gap: 12px;
      min-width: 0;
      padding-block: 8px;
    }

    ion-avatar {
      flex: none;
      width: 40px;
      height: 40px;
    }

    span {
      flex: 1;
      overflow-wrap: anywhere;
    }
  `,
})
export class RecordLabel {
  readonly row = input.required<LabelledRecord>();
}
