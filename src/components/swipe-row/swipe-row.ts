import { booleanAttribute, Component, input, output, viewChild } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItemOption } from '@ionic/angular/ion-item-option';
import { IonItemOptions } from '@ionic/angular/ion-item-options';
import { IonItemSliding } from '@ionic/angular/ion-item-sliding';
import { TranslatePipe } from '@ngx-translate/core';

/**
 * A row with more to do than a tap on it: a swipe shows what, and so does the button at its end. The row is an
 * `ion-item`, and each `ion-item-option` beside it comes before "Delete".
 */
@Component({
  selector: 'swipe-row',
  imports: [IonIcon, IonItemOption, IonItemOptions, IonItemSliding, TranslatePipe],
  template: `
    <ion-item-sliding [disabled]="disabled()">
      <ng-content select="ion-item" />
      <ion-item-options side="end" (click)="row().close()">
        <ng-content select="ion-item-option" />
        @if (canDelete()) {
          <ion-item-option color="danger" [disabled]="busy()" (click)="delete.emit()">
            <ion-icon slot="top" name="trash" aria-hidden="true" />
            {{ 'DELETE' | translate }}
          </ion-item-option>
        }
      </ion-item-options>
    </ion-item-sliding>
    @if (!disabled()) {
      <button type="button" [attr.aria-label]="'OPTIONS' | translate" (click)="toggle()">
        <ion-icon name="ellipsis-vertical" aria-hidden="true" />
      </button>
    }
  `,
  styleUrl: './swipe-row.css',
})
export class SwipeRow {
  protected readonly row = viewChild.required(IonItemSliding);

  /** The row can only be tapped. */
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly canDelete = input(true, { transform: booleanAttribute });
  /** A deletion is under way. */
  readonly busy = input(false, { transform: booleanAttribute });
  readonly delete = output<void>();

  protected async toggle(): Promise<void> {
    const row = this.row();
    if (await row.getOpenAmount()) await row.close();
    else await row.open('end');
  }
}
