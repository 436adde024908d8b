import { Component, input, viewChild } from '@angular/core';
import { IonRadio } from '@ionic/angular/ion-radio';
import { IonRadioGroup } from '@ionic/angular/ion-radio-group';
import { IonTextarea } from '@ionic/angular/ion-textarea';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { CONFIRMATION_LEVELS, Verdict } from './confirmation';

/** Asks how well the work was done; what is chosen goes into the form's own record. */
@Component({
  selector: 'verdict-fields',
  imports: [SCREEN_PARTS, IonRadio, IonRadioGroup],
  template: `
    @let given = verdict();
    <ion-list class="block">
      <ion-radio-group [(ngModel)]="given.wo_confirmation" (ionChange)="focusFeedback()">
        @for (level of levels; track level) {
          <ion-item>
            <ion-icon slot="start" [name]="level.icon" [color]="level.color" aria-hidden="true" />
            <ion-radio labelPlacement="start" justify="space-between" [value]="level.level">
              {{ level[wording()] | translate }}
            </ion-radio>
          </ion-item>
        }
      </ion-radio-group>
      <ion-item>
        <ion-textarea
          autoGrow
          [rows]="3"
          [placeholder]="'FEEDBACK' | translate"
          [attr.aria-label]="'FEEDBACK' | translate"
          [(ngModel)]="given.wo_feedback"
        />
      </ion-item>
    </ion-list>
  `,
  styles: `
    :host {
      display: block;
    }
    ion-icon {
      font-size: 32px;
    }

    ion-radio::part(label) {
      white-space: normal;
    }
  `,
})
export class VerdictFields {
  private readonly feedback = viewChild.required(IonTextarea);

  readonly verdict = input.required<Verdict>();
  readonly wording = input.required<'repair' | 'work'>();

  protected readonly levels = CONFIRMATION_LEVELS;

  /** Once the level is chosen, the feedback is what is left to say. */
  protected focusFeedback(): void {
    if (!this.verdict().wo_feedback) setTimeout(() => void this.feedback().setFocus(), 150);
  }
}
