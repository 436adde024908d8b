import { basicRecords } from '../basic-data/data';
import type { Permit } from '../permits/record';
import type { Asset } from '../plant/assets';
import type { Parameter } from '../plant/parameters';
import type { Person } from '../plant/people';
import { NO_TIME, type World } from '../plant/world';
import type { Step } from './register';

export const TYPES = Object.entries(basicRecords.types).flatMap(([family, types]) =>
  types.map((type) => ({ ...type, family: family.toUpperCase() })),
);
export const PRIORITIES = Object.entries(basicRecords.priorities).flatMap(([family, priorities]) =>
  priorities.map((priority) => ({ ...priority, family: family.toUpperCase() })),
);

/** The steps of the failure analysis, by the start of a work order's members. */
export const FAILURE_CODES = {
  fm: basicRecords.failure_modes.flatMap(({ fm }) => fm),
  fmec: basicRecords.failure_mechanisms.flatMap(({ sub }) => sub),
  fc: basicRecords.failure_causes.flatMap(({ sub }) => sub),
  ma: basicRecords.maintenance_activities,
};

export interface Task {
  wo_task_id: number;
  asset: Asset;
  parameter?: Parameter;
  reading: number | null;
  readBy?: Person;
  readAt: string;
  task_name: string;
  mp_task_details: string;
  task_result_code: number;
  wo_task_remark: string;
  resultBy?: Person;
  resultAt: string;
  wo_task_man_scan: number;
  req_remarks: number;
  mp_task_req_pic: number;
  mp_task_ff_clickable: number;
  wo_task_result: string;
  mp_task_attachment: string;
  /** Values of the task's free fields. */
  [field: `mp_task_ff_${number}`]: string;
}

export interface EmployeeLine {
  wo_employee_id: number;
  person: Person;
  wo_employee_speciality_id: number;
  wo_allocated_time: string;
  wo_allocated_hour: string | null;
  wo_worked_time: string;
  wo_worked_hour: string | null;
}

export interface SparePartLine {
  wo_spare_part_id: number;
  sp_id: number;
  wo_sp_planned_quantity: number;
  issued_qty: number | null;
  wo_sp_remarks: string;
  wo_sp_cond_safe: number;
  wo_sp_cond_ok: number;
  wo_sp_cond_unfit: number;
}

export interface Signature {
  uploader: string;
  time: string;
  base64: string;
}

const UNSIGNED: Signature = { uploader: '', time: '', base64: '' };

/** Members with the server's names are replied as they are. */
const BLANK = {
  wo_status: 0,
  wo_description: '',
  wo_feedback: '',
  wo_failure_time: NO_TIME,
  wo_schedule_time: NO_TIME,
  wo_target_time: NO_TIME,
  wo_start_time: NO_TIME,
  wo_last_start_time: NO_TIME,
  wo_finish_time: NO_TIME,
  wo_confirmation: 0,
  wo_confirmation_time: NO_TIME,
  wo_confirmor: '',
  wo_valid1_by: null as string | null,
  wo_valid1_time: null as string | null,
  wo_valid1_remarks: null as string | null,
  wo_valid2_by: null as string | null,
  wo_valid2_time: null as string | null,
  wo_valid2_remarks: null as string | null,
  wo_downtime: '',
  wo_prod_losses: '',
  wo_external_cost: 0,
  wo_cost_center: '',
  wo_cost_center_id: null as number | null,
  wo_error_message_id: 0,
  wo_impact_function: '5',
  fm_code: null as string | null,
  fm_name: null as string | null,
  fmec_code: null as string | null,
  fmec_name: null as string | null,
  fc_code: null as string | null,
  fc_name: null as string | null,
  ma_code: null as string | null,
  ma_name: null as string | null,
  wo_failure_mode_comment: '',
  wo_failure_mechanism_comment: '',
  wo_failure_cause_comment: '',
  wo_maintenance_activity_comment: '',
  wo_ff_1: '',
  wo_ff_2: '',
  wo_ff_3: '',
  wo_ff_4: '',
  wo_ff_5: '',
  wo_ff_6: '',
  mp_code: '',
  mp_last_finish_time: NO_TIME,
};

type Plain = typeof BLANK;

export interface WorkOrder extends Plain {
  wo_id: number;
  wo_name: string;
  wo_creation_time: string;
  asset: Asset;
  type: (typeof TYPES)[number];
  priority: (typeof PRIORITIES)[number];
  speciality: World['specialities'][number];
  creator: Person;
  requester?: Person;
  /** The number of the request that led to it. */
  request?: number;
  responsible?: Person;
  /** The work order that this one follows up. */
  previous?: number;
  tasks: Task[];
  employees: EmployeeLine[];
  spareParts: SparePartLine[];
  permits: Permit[];
  authorization: Signature;
  acceptance: Signature;
}

type Given = Pick<WorkOrder, 'wo_name' | 'asset' | 'type' | 'priority' | 'speciality' | 'creator'> & Partial<WorkOrder>;

export const createOrder = (world: World, given: Given): WorkOrder => ({
  ...BLANK,
  wo_id: world.newId(),
  wo_creation_time: world.time(),
  tasks: [],
  employees: [],
  spareParts: [],
  permits: [],
  authorization: UNSIGNED,
  acceptance: UNSIGNED,
  ...given,
});

/** Puts a checklist for each of the assets into the work order. */
export function addTasks({ parameters }: World, order: WorkOrder, assets: Asset[], steps: Step[]): void {
  for (const asset of assets) {
    const parameter = parameters.find(({ asset_id }) => asset_id === asset.id);
    for (const step of steps) {
      const choices = step.choices ?? [];
      order.tasks.push({
        wo_task_id: order.wo_id * 100 + order.tasks.length + 1,
        asset,
        ...(step.reading && parameter && { parameter }),
        reading: null,
        readAt: NO_TIME,
        task_name: step.name,
        mp_task_details: step.details ?? '',
        task_result_code: 0,
        wo_task_remark: '',
        resultAt: NO_TIME,
        wo_task_man_scan: step.scan ?? 0,
        req_remarks: step.remark ? 1 : 0,
        mp_task_req_pic: step.picture ? 1 : 0,
        mp_task_ff_clickable: choices.length ? 1 : 0,
        wo_task_result: '',
        mp_task_attachment: step.image ?? '',
        mp_task_ff_1: step.tool ?? '',
        mp_task_ff_3: choices[0] ?? '',
        mp_task_ff_4: choices[1] ?? '',
        mp_task_ff_5: choices[2] ?? '',
      });
    }
  }
}

export const createEmployeeLine = (world: World, person: Person, given: Partial<EmployeeLine> = {}): EmployeeLine => ({
  wo_employee_id: world.newId(),
  person,
  wo_employee_speciality_id: person.speciality_id,
  wo_allocated_time: NO_TIME,
  wo_allocated_hour: null,
  wo_worked_time: NO_TIME,
  wo_worked_hour: null,
  ...given,
});

export const createSparePartLine = (
  world: World,
  sp_id: number,
  given: Partial<SparePartLine> = {},
): SparePartLine => ({
  wo_spare_part_id: world.newId(),
  sp_id,
  wo_sp_planned_quantity: 1,
  issued_qty: null,
  wo_sp_remarks: '',
  wo_sp_cond_safe: 0,
  wo_sp_cond_ok: 0,
  wo_sp_cond_unfit: 0,
  ...given,
});
