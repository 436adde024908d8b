/** A configuration entry. Its value is text: a number, a comma list, or free text; see who reads the number. */
interface ConfigEntry {
  id: number | string;
  value: string;
}

/** A type, priority, speciality, maintenance activity, or entry of a failure catalogue. */
export interface BasicCodeEntry {
  id: number;
  code: string;
  name: string;
  /** 0 keeps a type or priority out of maintenance requests. */
  in_mr?: number;
  /** In which lists show a priority. */
  color?: string;
}

export interface BasicImpact {
  id: number;
  name: string;
  can_request: number;
}

export interface FailureModeGroup {
  category: { asset_category_code: string; asset_category_name: string };
  fm: BasicCodeEntry[];
}

export interface FailureMechanismGroup {
  failure_mechanism: { failure_mechanism_code: string; failure_mechanism_name: string };
  sub: BasicCodeEntry[];
}

export interface FailureCauseGroup {
  failure_cause: { failure_cause_code: string; failure_cause_name: string };
  sub: BasicCodeEntry[];
}

export type FreefieldType =
  'text' | 'number' | 'date' | 'datetime' | 'time' | 'select' | 'multiple' | 'cascade' | 'scan';

/** A field that a site adds to one kind of record. */
export interface Freefield {
  module: string;
  /** The record's member that holds the value. */
  name: string;
  description: string;
  type: FreefieldType;
  /** 0 or 1, or the work-order types for which it is required; with "start" it must be filled before the start. */
  required: number | string;
  readonly: number | string;
  unit?: string;
  /** Absent or 1 shown, 0 hidden, else the work-order types for which it is shown, or "confirm". */
  status?: number | string;
}

export interface FreefieldSelect {
  /** The name of the free field. */
  field: string;
  value: string;
}

/** A table that a site adds to its work orders or assets. */
export interface Freetable {
  module: string;
  name: string;
  description: string;
}

/** The families of work-order types and priorities: corrective, preventive, improvement. */
export type TypeFamily = 'corr' | 'prev' | 'imp';

export interface BasicData {
  config: ConfigEntry[];
  last_update: string;
  user: { name: string };
  types: Record<TypeFamily, BasicCodeEntry[]>;
  priorities: Record<TypeFamily, BasicCodeEntry[]>;
  specialities: BasicCodeEntry[];
  f_impacts: BasicImpact[];
  failure_modes: FailureModeGroup[];
  failure_mechanisms: FailureMechanismGroup[];
  failure_causes: FailureCauseGroup[];
  maintenance_activities: BasicCodeEntry[];
  freefields: Freefield[];
  freetables: Freetable[];
  selects: FreefieldSelect[];
}
