import type { BasicData } from '../../../providers/records/basic-data';
import type { NewWorkOrder } from '../../../providers/offline/new-work-order';
import { toLocalIso } from '../../../providers/server/server-time';
import { typeFamilies } from '../codes/type-families';

/** What the screen is told of the asset, work order or project that the new work order is for. */
export interface CreationOpener {
  asset_code: string;
  asset_name: string;
  wo_previous_wo_id: number;
  wo_name: string;
  wo_project_id: number;
}

/** A work order as the form first shows it. Without a preferred speciality (no id above 0) it takes the first one. */
export function proposedWorkOrder(
  opener: Partial<CreationOpener>,
  data: BasicData | undefined,
  speciality_id: number,
): NewWorkOrder {
  const [type] = typeFamilies(data, 'types').flat();
  const [priority] = typeFamilies(data, 'priorities').flat();
  const specialities = data?.specialities ?? [];
  const speciality = speciality_id > 0 ? specialities.find(({ id }) => id === speciality_id) : specialities[0];
  return {
    asset_code: opener.asset_code ?? '',
    wo_asset_name: opener.asset_name ?? '',
    wo_previous_wo_id: opener.wo_previous_wo_id ?? 0,
    wo_project_id: opener.wo_project_id ?? 0,
    wo_name: (opener.wo_previous_wo_id && opener.wo_name) || '',
    wo_type_id: type?.id ?? null,
    type_code: type?.code,
    type_name: type?.name,
    wo_priority_id: priority?.id ?? null,
    priority_code: priority?.code,
    priority_name: priority?.name,
    wo_speciality_id: speciality?.id ?? (speciality_id > 0 ? speciality_id : null),
    speciality_code: speciality?.code,
    speciality_name: speciality?.name,
    wo_responsible_id: null,
    wo_failure_time: toLocalIso(new Date()),
    wo_schedule_time: '',
    wo_target_time: '',
    wo_failure_mode_id: null,
    wo_feedback: '',
    attachments: [],
    timestamp: Date.now(),
  };
}
