import { booleanAttribute, Component, inject, input, output } from '@angular/core';
import { FreefieldRow } from '../../components/freefields/freefield-row';
import { SCREEN_PARTS } from '../../components/screen-parts';
import { BasicDataProvider } from '../../providers/records/basic-data-provider';
import { Navigation } from '../../providers/navigation/navigation';
import { CONFIG } from '../../providers/records/site-config';
import type { WorkOrder } from './work-order';

/** What a stoppage has cost: time, and production in time or in the site's own unit. */
export const STOPPAGES = ['wo_downtime', 'wo_prod_losses'] as const;
export type Stoppage = (typeof STOPPAGES)[number];

type Values = Pick<WorkOrder, Stoppage | 'type_type' | (typeof TIMES)[number]>;

const TIMES = [
  'wo_creation_time',
  'wo_failure_time',
  'wo_schedule_time',
  'wo_start_time',
  'wo_last_start_time',
] as const;

/** The rows in which a work order's downtime and losses are entered. */
@Component({
  selector: 'stoppage-rows',
  imports: [SCREEN_PARTS, FreefieldRow],
  template: `
    @for (field of fields(); track field) {
      @let isLosses = field === 'wo_prod_losses';
      @let label = (isLosses ? losses_name || 'PRODUCTION_LOSSES' : 'DOWNTIME') | translate;
      @let isRequired = required().includes(field);
      @if (isLosses && losses_unit) {
        <freefield-row
          [field]="{ name: field, description: label, type: 'number', unit: losses_unit }"
          [value]="wo()[field]"
          [required]="isRequired"
          [locked]="locked()"
          (entered)="valueChange.emit({ field, value: $event })"
        />
      } @else {
        <ion-item
          button
          [detail]="false"
          [disabled]="locked()"
          [class.f_error]="isRequired && !wo()[field]"
          (click)="dw(field)"
        >
          <ion-label>{{ label }}</ion-label>
          <span slot="end" class="value">{{ wo()[field] || (isRequired ? ('REQUIRED' | translate) : '') }}</span>
          <ion-icon slot="end" name="timer-outline" size="small" aria-hidden="true" />
        </ion-item>
      }
    }
  `,
})
export class StoppageRows {
  private readonly basicCtrl = inject(BasicDataProvider);
  private readonly navigation = inject(Navigation);

  readonly fields = input.required<readonly Stoppage[]>();
  /** The values, and the times from which a duration is proposed. */
  readonly wo = input.required<Partial<Values>>();
  readonly required = input<Stoppage[]>([]);
  readonly locked = input(false, { transform: booleanAttribute });
  readonly valueChange = output<{ field: Stoppage; value: string }>();

  readonly losses_unit = this.basicCtrl.config(CONFIG.losses_unit);
  readonly losses_name = this.basicCtrl.config(CONFIG.losses_name);

  async dw(field: Stoppage): Promise<void> {
    const wo = this.wo();
    const pick = await this.navigation.openModal('ModalTimeInputPage', {
      field,
      title: this.losses_name,
      current_value: wo[field],
      wo_type: wo.type_type,
      ...Object.fromEntries(TIMES.map((time) => [time, wo[time]])),
    });
    if (pick) this.valueChange.emit({ field, value: pick.value });
  }
}
