import { Component, computed, input } from '@angular/core';
import { LimitBanner } from '../../components/limit-banner';
import { SCREEN_PARTS } from '../../components/screen-parts';
import { MeasuredParameter, reachedLimit } from './parameter';

/** Tells which limit the latest reading of a parameter has reached; nothing when it is in order. */
@Component({
  selector: 'limit-note',
  imports: [SCREEN_PARTS, LimitBanner],
  template: `
    @if (limit(); as limit) {
      <limit-banner [alarm]="limit.color === 'danger'">
        {{ limit.message | translate: { level: limit.level | figure, unit: parameter().item.parameter_unit } }}
      </limit-banner>
    }
  `,
})
export class LimitNote {
  readonly parameter = input.required<MeasuredParameter>();
  protected readonly limit = computed(() => reachedLimit(this.parameter()));
}
