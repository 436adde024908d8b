import { Component, computed, inject, input } from '@angular/core';
import { DialogProvider } from '../../providers/dialog-provider';
import { SCREEN_PARTS } from '../../components/screen-parts';
import { MeasuredParameter, reachedLimit } from './parameter';

/** Tells which limit the latest reading of a parameter has reached; nothing when it is in order. */
@Component({
  selector: 'limit-note',
  imports: [SCREEN_PARTS],
  template: `
    @if (limit(); as limit) {
      <p [class.alarm]="limit.color === 'danger'">
        <ion-icon name="warning" aria-hidden="true" />
        {{ limit.text }}
      </p>
    }
  `,
  styles: `
    p {
      display: flex;
      align-items: center;
      gap: 8px;
      margin: 8px 0 0;
      padding: 8px 10px;
      border-radius: 10px;
      background: var(--ion-color-warning);
      color: var(--ion-color-warning-contrast);
      font-weight: 600;
      overflow-wrap: anywhere;
    }

    .alarm {
      background: var(--ion-color-danger);
      color: var(--ion-color-danger-contrast);
    }

    ion-icon {
      flex: none;
      font-size: 20px;
    }
  `,
})
export class LimitNote {
  private readonly dialogCtrl = inject(DialogProvider);

  readonly parameter = input.required<MeasuredParameter>();

  protected readonly limit = computed(() => {
    const { item } = this.parameter();
    const limit = reachedLimit(this.parameter());
    if (!limit) return undefined;
    const values = { level: String(limit.level), unit: item.parameter_unit };
    return { ...limit, text: this.dialogCtrl.text(limit.message, values) };
  });
}
