import { booleanAttribute, Component, input, model } from '@angular/core';
import { IonSelect } from '@ionic/angular/ion-select';
import { IonSelectOption } from '@ionic/angular/ion-select-option';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import type { BasicImpact } from '../../../providers/records/basic-data';

/** The row of a report in which its author says what the failure does to the equipment. */
@Component({
  selector: 'impact-row',
  imports: [SCREEN_PARTS, IonSelect, IonSelectOption],
  template: `
    <ion-item [class.f_error]="required() && !value()">
      <div>
        <span aria-hidden="true" (click)="select.open()">{{ 'FAILURE_IMPACT' | translate }}</span>
        <ion-select
          #select
          interface="action-sheet"
          labelPlacement="stacked"
          [attr.aria-label]="'FAILURE_IMPACT' | translate"
          [placeholder]="required() ? ('REQUIRED' | translate) : ''"
          [cancelText]="'CANCEL' | translate"
          [(ngModel)]="value"
        >
          @for (impact of impacts(); track impact.id) {
            <ion-select-option [value]="impact.id + ''">{{ impact.id }} {{ impact.name }}</ion-select-option>
          }
        </ion-select>
      </div>
    </ion-item>
  `,
  styles: `
    div {
      flex: 1;
      padding-top: 8px;
    }

    /* The framework's own label is cut where it is longer than the row. */
    span {
      display: block;
      color: var(--label, var(--ion-color-medium));
      font-size: 0.875rem;
    }

    ion-select {
      width: 100%;
      min-height: 36px;
    }

    ion-select::part(text) {
      flex: 1;
    }
  `,
})
export class ImpactRow<Value extends string | number | undefined> {
  readonly value = model.required<Value>();
  readonly impacts = input.required<BasicImpact[]>();
  readonly required = input(false, { transform: booleanAttribute });
}
