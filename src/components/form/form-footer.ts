import {
  afterNextRender,
  booleanAttribute,
  Component,
  inject,
  Injector,
  input,
  linkedSignal,
  output,
} from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatePipe } from '@ngx-translate/core';
import { Navigation } from '../../providers/navigation/navigation';

/** The foot of a form, at the thumb: what the form puts into it, "Cancel" if it has one, and the saving button. */
@Component({
  selector: 'form-footer',
  imports: [IonButton, IonFooter, IonSpinner, TranslatePipe],
  template: `
    <ion-footer>
      <div class="actions">
        <ng-content />
        @if (canCancel()) {
          <ion-button color="light" (click)="navigation.pop()">{{ 'CANCEL' | translate }}</ion-button>
        }
        <ion-button [disabled]="disabled()" (click)="onSave()">
          @if (isSaving()) {
            <ion-spinner slot="start" />
          }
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
  private readonly injector = inject(Injector);

  readonly label = input('SAVE');
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly canCancel = input(false, { transform: booleanAttribute });
  readonly save = output<void>();

  /** The tap itself has switched the button off: in bad reception the user has to see that it goes on. */
  protected readonly isSaving = linkedSignal({ source: this.disabled, computation: () => false });

  protected onSave(): void {
    this.save.emit();
    afterNextRender(() => this.isSaving.set(this.disabled()), { injector: this.injector });
  }
}
