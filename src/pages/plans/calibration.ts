import type { Choice } from '../../components/document/choice-row';
import type { Attachment } from '../../providers/records/attachment';
import { API } from '../../providers/server/eam-server';

export const CALIBRATIONS = `${API}/assets/calibrations`;

/** What a calibration can be set to by hand; 8 and 9 close it. */
export const OPEN_STATUSES: Choice<Calibration['calibration_status']>[] = [
  { value: '0', label: 'CALIBRATION_P.TO_BE_CALIBRATED' },
  { value: '1', label: 'CALIBRATION_P.SENT' },
  { value: '2', label: 'CALIBRATION_P.BACK' },
];

export const [ARCHIVED, CANCELLED] = [8, 9];

export const RESULTS: Choice<Calibration['calibration_result']>[] = [
  { value: '0', label: 'NOT_DEFINED' },
  { value: '1', label: 'CALIBRATION_P.QUALIFIED' },
  { value: '2', label: 'CALIBRATION_P.UNQUALIFIED' },
];

/** One check of a measuring instrument by a calibration company. What else the server sends goes back as it came. */
export interface Calibration {
  calibration_id: number;
  calibration_instrument_number: string;
  calibration_supplier_id: number | null;
  supplier_code: string;
  supplier_name: string;
  /** Of the measured values. */
  calibration_unit: string;
  calibration_planned_date: string;
  calibration_sent_date: string;
  calibration_returned_date: string;
  /** Codes may come as text, and go as text when they were chosen. */
  calibration_result: number | string | null;
  calibration_status: number | string | null;
  calibration_certificate_date: string;
  calibration_certificate_number: string;
  calibration_remarks: string;
  asset_code?: string;
  asset_name?: string;
}

/** One measurement of a calibration. */
export interface CalibrationRecord {
  /** null until the server has it. */
  record_id: number | null;
  record_value_applied: number | null;
  record_value_read: number | null;
  record_range_min: number | null;
  record_range_max: number | null;
  calibration_unit: string;
  /** Goes along with a change. */
  calibration_id?: number;
}

/** A calibration with all that its screen shows. */
export interface CalibrationBundle {
  item: Calibration;
  details: CalibrationRecord[];
  attachments: Attachment[];
}

export function isClosed({ calibration_status }: Calibration): boolean {
  return Number(calibration_status) >= ARCHIVED;
}
