import { MOBILE } from '../../providers/server/eam-server';
import type { TaskGroup } from '../../providers/records/work-order-task';

export const PLANS = `${MOBILE}/engineering/mp`;

/** Preventive work that comes again and again. Site-defined fields stand beside the named ones. */
export interface MaintenancePlan {
  mp_code: string;
  mp_name: string;
  mp_asset_code: string;
  mp_asset_name: string;
  type_code: string;
  type_name: string;
  priority_code: string;
  priority_name: string;
  speciality_code: string;
  speciality_name: string;
  mp_status: string;
  mp_duration: string;
  mp_period: number;
  mp_period_unit: string;
  mp_behavior: string;
  mp_last_finish_time: string;
  mp_next_date: string;
  /** In days. */
  mp_preparation: number;
  mp_responsible: string;
  cost_center_code: string;
  cost_center_name: string;
}

/** A work order that was made of a plan. */
export interface PlanWorkOrder {
  id: number;
  name: string;
  status: number;
  time: string;
}

export interface PlanBundle {
  mp: MaintenancePlan;
  wos?: PlanWorkOrder[];
  tasks?: TaskGroup[];
}

export const PLAN_STATUSES: Record<string, string | undefined> = { 0: 'INACTIVE', 1: 'ACTIVE', 2: 'ON_HOLD' };

export const PERIOD_UNITS: Record<string, string | undefined> = {
  H: 'HOUR_S',
  D: 'DAY_S',
  W: 'WEEK_S',
  M: 'MONTH_S',
  Y: 'YEAR_S',
  C: 'CUSTOMIZED_PERIOD',
};

export const BEHAVIORS: Record<string, string | undefined> = { P: 'STRICTLY_PERIODIC', F: 'ON_FINISH_DATE' };
