import { Component, input } from '@angular/core';
import { PickerRow } from '../../../components/picker-row/picker-row';
import type { NewWorkOrder } from '../../../providers/offline/new-work-order';
import type { FailureCodePick, FailureLevel } from '../failure/failure-levels';

/** One level of the failure analysis of a new work order. */
@Component({
  selector: 'failure-code-row',
  imports: [PickerRow],
  template: `
    @let order = wo();
    <picker-row
      [label]="level().label"
      [picker]="level().picker"
      [params]="{
        asset_code: order.asset_code,
        fm_code: order.fm_code,
        fmec_code: order.fmec_code,
        fc_code: order.fc_code,
      }"
      [code]="order[codeField]"
      [name]="order[nameField]"
      (picked)="setCode($event)"
    />
  `,
})
export class FailureCodeRow {
  readonly wo = input.required<NewWorkOrder>();
  readonly level = input.required<FailureLevel>();

  protected get codeField() {
    return `${this.level().level}_code` as const;
  }

  protected get nameField() {
    return `${this.level().level}_name` as const;
  }

  protected setCode({ id, code, name }: FailureCodePick): void {
    const chosen = { [this.level().newId]: id, [this.codeField]: code ?? '', [this.nameField]: name ?? '' };
    Object.assign(this.wo(), chosen);
  }
}
