import { Component, computed, input } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { sameValue } from '../../../providers/same-value';
import type { WorkOrder } from '../work-order';
import { CONFIRMATION_LEVELS } from './confirmation';

/** How well the work was done, and who has said so. */
@Component({
  selector: 'given-verdict',
  imports: [SCREEN_PARTS],
  template: `
    <ion-item>
      @if (level(); as level) {
        <ion-icon slot="start" [name]="level.icon" [color]="level.color" aria-hidden="true" />
      }
      <ion-label>
        <p>{{ 'CONFIRMATION' | translate }}</p>
        @if (level(); as level) {
          <h2>{{ level[wording()] | translate }}</h2>
        }
        <p>{{ of().wo_confirmor }}, {{ of().wo_confirmation_time | time }}</p>
        <ng-content />
      </ion-label>
    </ion-item>
  `,
})
export class GivenVerdict {
  readonly of = input.required<Pick<WorkOrder, 'wo_confirmation' | 'wo_confirmor' | 'wo_confirmation_time'>>();
  readonly wording = input<'repair' | 'work'>('repair');

  protected readonly level = computed(() =>
    CONFIRMATION_LEVELS.find(({ level }) => sameValue(level, this.of().wo_confirmation)),
  );
}
