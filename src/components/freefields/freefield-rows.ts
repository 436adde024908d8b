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
        [value]="readField(record(), field)"
        [required]="isRequired(field)"
        [locked]="isLocked(field)"
        (valueChange)="writeField(record(), field, $event)"
      />
    }
  `,
})
export class FreefieldRows {
  readonly fields = input.required<Freefield[]>();
  /** The form's record, whose members of the fields' names hold the values. */
  readonly record = input.required<object>();

  protected readonly readField = readField;
  protected readonly writeField = writeField;
  protected readonly isRequired = isRequired;
  protected readonly isLocked = isLocked;
}

/** The record holds the form of the date inputs, the rows that of the server. */
export function readField(record: object, { name, type }: Freefield): unknown {
  const value = (record as Values)[name];
  return type === 'datetime' && typeof value === 'string' ? value.replace('T', ' ') : value;
}

export function writeField(record: object, { name, type }: Freefield, value: string): void {
  (record as Values)[name] = type === 'datetime' ? value.replace(' ', 'T') : value;
}

/** Whether all the fields have their values that must have one. */
export function hasRequiredFields(fields: Freefield[], record: object): boolean {
  return fields.filter(isRequired).every(({ name }) => ((record as Values)[name] ?? '') !== '');
}

export function isRequired({ required }: Freefield): boolean {
  return Number(required) === 1;
}

/** Nobody types into it; a value of its list can always be chosen. */
export function isLocked({ type, readonly }: Freefield): boolean {
  return type !== 'select' && !!Number(readonly);
}
