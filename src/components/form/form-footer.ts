import { booleanAttribute, Component, inject, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonFooter } from '@ionic/angular/ion-footer';
import { TranslatePipe } from '@ngx-translate/core';
import { Navigation } from '../../providers/navigation/navigation';

/** The foot of a form, at the thumb: what the form puts into it, "Cancel" if it has one, and the saving button. */
@Component({
  selector: 'form-footer',
  imports: [IonButton, IonFooter, TranslatePipe],
  template: `
    <ion-footer>
      <div class="actions">
        <ng-content />
        @if (canCancel()) {
          <ion-button color="light" (click)="navigation.pop()">{{ 'CANCEL' | translate }}</ion-button>
        }
        <ion-button [disabled]="disabled()" (click)="save.emit()">
          {{ label() | translate }}
        </ion-button>
      </div>
    </ion-footer>
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class FormFooter {
  protected readonly navigation = inject(Navigation);

  readonly label = input('SAVE');
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly canCancel = input(false, { transform: booleanAttribute });
  readonly save = output<void>();
}
