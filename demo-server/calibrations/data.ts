import type { Asset } from '../plant/assets';
import { NO_TIME, sample } from '../plant/world';

export interface MeasureRecord {
  record_id: number;
  record_value_applied: number | null;
  record_value_read: number | null;
  record_range_min: number | null;
  record_range_max: number | null;
}

export interface Calibration {
  calibration_id: number;
  calibration_name: string;
  calibration_instrument_number: string;
  calibration_unit: string;
  calibration_supplier_id: number | null;
  calibration_planned_date: string;
  calibration_sent_date: string;
  calibration_returned_date: string;
  calibration_result: number;
  /** 0 due, 1 sent away, 2 back, 8 archived, 9 cancelled. */
  calibration_status: number;
  calibration_certificate_date: string;
  calibration_certificate_number: string;
  calibration_remarks: string;
  asset: Asset;
  work_order?: { id: number; name: string };
  records: MeasureRecord[];
}

const NO_DATE = NO_TIME.slice(0, 10);

/** Asset, number of the instrument, unit, what is measured, the points that are checked. */
const INSTRUMENTS = `
CM-301|KMG 0417|mm|Length measuring deviation|25,100,400
LT-201|DS 2209|mbar|Pressure sensor of the leak test|50,200,500
CO-501|M 118|bar|Pressure gauge of the compressor|2,6,10
CO-502|M 119|bar|Pressure gauge of the compressor|2,6,10
XR-201|DM-7|µSv/h|Ortsdosisleistungsmessgerät der Röntgenkabine, wiederkehrende Prüfung mit Ringvergleich|1,10
CO-503|M 120|bar|Pressure gauge of the compressor|2,6,10
`;

/** Status, and days from today to the planned date, of each round of calibrations. */
const ROUNDS: [status: number, day: number][][] = [
  [
    [0, 6],
    [1, -4],
    [2, -9],
    [0, 21],
    [0, 3],
    [1, -12],
  ],
  [
    [8, -361],
    [8, -370],
    [8, -366],
    [9, -340],
    [8, -402],
    [8, -355],
  ],
  [
    [8, -726],
    [8, -735],
    [8, -731],
    [8, -705],
    [9, -767],
    [8, -720],
  ],
];

const about = (point: string, factor: number) => Number((Number(point) * factor).toFixed(3));

export const calibrations = sample(({ assets, newId, day }): Calibration[] => {
  return ROUNDS.flatMap((round, turn) =>
    INSTRUMENTS.trim()
      .split('\n')
      .map((line, at) => {
        const [code, number = '', unit = '', name = '', points = ''] = line.split('|');
        const [status, planned] = round[at]!;
        const isBack = status === 2 || status === 8;
        return {
          calibration_id: 3101 + turn * 6 + at,
          calibration_name: name,
          calibration_instrument_number: number,
          calibration_unit: unit,
          calibration_supplier_id: status ? 11 : null,
          calibration_planned_date: day(planned),
          calibration_sent_date: status ? day(planned + 1) : NO_DATE,
          calibration_returned_date: isBack ? day(planned + 8) : NO_DATE,
          calibration_result: status === 8 ? 1 : 0,
          calibration_status: status,
          calibration_certificate_date: status === 8 ? day(planned + 7) : NO_DATE,
          calibration_certificate_number: status === 8 ? `K-${4100 + turn * 6 + at}` : '',
          calibration_remarks: '',
          asset: assets.find((asset) => asset.code === code)!,
          ...(code === 'CO-501' && !turn && { work_order: { id: 4029, name: 'Suction valve stuck' } }),
          records: isBack
            ? points.split(',').map((point) => ({
                record_id: newId(),
                record_value_applied: Number(point),
                record_value_read: about(point, 1.002),
                record_range_min: about(point, 0.99),
                record_range_max: about(point, 1.01),
              }))
            : [],
        };
      }),
  );
});
