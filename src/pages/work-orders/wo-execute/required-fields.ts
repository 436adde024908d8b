import type { Freefield } from '../../../providers/records/basic-data';
import type { WorkOrder } from '../work-order';
import type { ExecutionConfig } from './execution-config';
import { FAILURE_LEVELS } from '../failure/failure-levels';

type Field = Pick<Freefield, 'name' | 'required' | 'status'>;

export function isFFdisplayed({ status }: Field, { type_code }: WorkOrder): boolean {
  const types = String(status ?? 1);
  return types === '1' || types.split(',').includes(type_code);
}

export function isFFreq({ required }: Field, { type_code }: WorkOrder): boolean {
  const types = String(required).split(',');
  return types.includes('1') || types.includes(type_code);
}

/** The free fields that the site wants filled before the work, and that have no value; also those that don't show. */
export function emptyBeforeStart<Row extends Field>(freefields: Row[], wo: WorkOrder): Row[] {
  return freefields.filter(
    (field) => String(field.required).split(',').includes('start') && isFFreq(field, wo) && !wo[field.name],
  );
}

/** Whether a repair needs its downtime or its losses before it is accepted. */
export function isFieldRequired(
  field: 'wo_downtime' | 'wo_prod_losses',
  wo: WorkOrder,
  { config_07_r }: Pick<ExecutionConfig, 'config_07_r'>,
): boolean {
  return wo.type_type === 'CORR' && [field === 'wo_downtime' ? 1 : 2, 3].includes(config_07_r);
}

/** The labels of what must be filled in before the work is finished, and isn't. */
export function emptyFields(
  freefields: (Field & Pick<Freefield, 'description'>)[],
  wo: WorkOrder,
  { comment }: Pick<ExecutionConfig, 'comment'>,
): string[] {
  const isEmpty = (field: string) => (wo[field] ?? '') === '';
  const comments = FAILURE_LEVELS.filter(
    (row) => wo.type_type === 'CORR' && comment[row.level] === 2 && isEmpty(row.comment),
  );
  const fields = freefields.filter((field) => isFFdisplayed(field, wo) && isFFreq(field, wo) && isEmpty(field.name));
  return [...comments.map(({ commentLabel }) => commentLabel), ...fields.map(({ description }) => description)];
}
