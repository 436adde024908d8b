import { Component, input } from '@angular/core';
import type { Freefield } from '../../providers/records/basic-data';
import { FreefieldRow } from './freefield-row';

type Values = Record<string, unknown>;

/** A form's rows for all the fields that the site has defined for its kind of record. */
@Component({
  selector: 'freefield-rows',
  imports: [FreefieldRow],
  template: `
    @for (field of fields(); track field.name) {
      <freefield-row
        [field]="field"
        [value]="read(field)"
        [required]="isRequired(field)"
        [locked]="field.type !== 'select' && !!+field.readonly"
        (valueChange)="write(field, $event)"
      />
    }
  `,
})
export class FreefieldRows {
  readonly fields = input.required<Freefield[]>();
  /** The form's record, whose members of the fields' names hold the values. */
  readonly record = input.required<object>();

  protected readonly isRequired = isRequired;

  /** The record holds the form of the date inputs, the rows that of the server. */
  protected read({ name, type }: Freefield): unknown {
    const value = (this.record() as Values)[name];
    return type === 'datetime' && typeof value === 'string' ? value.replace('T', ' ') : value;
  }

  protected write({ name, type }: Freefield, value: string): void {
    (this.record() as Values)[name] = type === 'datetime' ? value.replace(' ', 'T') : value;
  }
}

/** Whether all the fields have their values that must have one. */
export function hasRequiredFields(fields: Freefield[], record: object): boolean {
  return fields.filter(isRequired).every(({ name }) => ((record as Values)[name] ?? '') !== '');
}

function isRequired({ required }: Freefield): boolean {
  return Number(required) === 1;
}
