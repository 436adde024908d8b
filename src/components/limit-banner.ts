import { booleanAttribute, Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';

/** Around the words that a measured value has reached a limit: a warning, or an alarm. */
@Component({
  selector: 'limit-banner',
  imports: [IonIcon],
  host: { role: 'status', '[class.alarm]': 'alarm()' },
  template: `
    <ion-icon name="warning" aria-hidden="true" />
    <span><ng-content /></span>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: 8px;
      margin: 8px 0;
      padding: 8px 10px;
      border-radius: 10px;
      background: var(--ion-color-warning);
      color: var(--ion-color-warning-contrast);
      font-weight: 600;
      overflow-wrap: anywhere;
    }

    :host(.alarm) {
      background: var(--ion-color-danger);
      color: var(--ion-color-danger-contrast);
    }

    ion-icon {
      flex: none;
      font-size: 20px;
    }
  `,
})
export class LimitBanner {
  readonly alarm = input(false, { transform: booleanAttribute });
}
