import dayjs from 'dayjs';
import { API, codeInPath } from '../../providers/server/eam-server';
import { toLocalIso } from '../../providers/server/server-time';

export function movementsPath(asset_code: string): string {
  return `${API}/assets/register/${codeInPath(asset_code)}/movements`;
}

export const MOVEMENT_STATUS = { submitted: 0, accepted: 6, declined: 9 } as const;

/** The wish to move an asset to another location, which somebody has to judge. */
export interface AssetMovement {
  /** Null until it is submitted, like the status. */
  movement_id: number | null;
  movement_status: number | null;
  movement_creator: string;
  movement_time: string;
  from_location: string;
  to_location: string;
  movement_to_location_id: number | null;
  submitted_to: string;
  movement_submitted_to_employee_id: number | null;
  movement_remarks: string;
}

export function newMovement(from_location = ''): AssetMovement {
  return {
    movement_id: null,
    movement_status: null,
    movement_creator: '',
    movement_time: toLocalIso(new Date()),
    from_location,
    to_location: '',
    movement_to_location_id: null,
    submitted_to: '',
    movement_submitted_to_employee_id: null,
    movement_remarks: '',
  };
}

/** The server takes the wall clock of a movement with the offset that the device has on that day. */
export function withOffset(time: string): string {
  const clock = toLocalIso(time).slice(0, 19);
  return clock && clock + dayjs(clock).format('Z');
}
