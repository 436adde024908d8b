import { A, found, need, page, refuse, type Call, type Area } from '../core/api';
import { attachments } from '../files/data';
import type { World } from '../plant/world';
import { calibrations, type Calibration, type MeasureRecord } from './data';

/** What the form may change; all else in what it sends back is the server's own. */
const WRITABLE =
  /^calibration_(supplier_id|remarks|result|status|certificate_number|(planned|sent|returned|certificate)_date)$/;
const NUMBERS = /_(id|result|status)$/;

const row = ({ calibration_id, calibration_status, calibration_planned_date, ...item }: Calibration) => ({
  id: calibration_id,
  label: `${item.calibration_instrument_number} ${item.calibration_name}`,
  status: calibration_status,
  wo_id: item.work_order?.id ?? null,
  wo_name: item.work_order?.name ?? null,
  time: `${calibration_planned_date} 08:00:00`,
  asset: `${item.asset.code} ${item.asset.name}`,
});

function itemOf({ suppliers }: World, calibration: Calibration) {
  const { asset, work_order, records, ...item } = calibration;
  const supplier = suppliers.find(({ id }) => id === calibration.calibration_supplier_id);
  return {
    ...item,
    asset_code: asset.code,
    asset_name: asset.name,
    supplier_code: supplier?.code ?? '',
    supplier_name: supplier?.name ?? '',
  };
}

const number = (value: unknown) => (value === null || value === undefined || value === '' ? null : Number(value));

const valuesOf = (body: MeasureRecord) => ({
  record_value_applied: number(body.record_value_applied),
  record_value_read: number(body.record_value_read),
  record_range_min: number(body.record_range_min),
  record_range_max: number(body.record_range_max),
});

export const calibrationArea: Area = (api) => {
  const path = `${A}/assets/calibrations`;
  const find = ({ world, user, params }: Call<unknown>) => {
    need(user, 26);
    return found(calibrations(world).find(({ calibration_id }) => calibration_id === Number(params['id'])));
  };
  const writable = (call: Call<unknown>) => {
    const calibration = find(call);
    if (calibration.calibration_status > 7) throw refuse(409, 'This calibration is closed.');
    return calibration;
  };

  api.get(path, ({ world, user, query }) => {
    need(user, 26);
    const { status } = query;
    const rows = calibrations(world).filter((item) => !status || item.calibration_status === Number(status));
    return { items: page(rows.map(row), query, ['id', 'label', 'asset']).map(({ asset, ...item }) => item) };
  });

  api.get(`${path}/:id`, (call) => {
    const calibration = find(call);
    return {
      item: itemOf(call.world, calibration),
      details: calibration.records,
      attachments: attachments(call.world)
        .filter(({ page: kind, target }) => kind === 'calibration' && target === calibration.calibration_id)
        .map(({ id, name, ext }) => ({ id, name, ext })),
    };
  });

  api.put<Record<string, unknown>>(`${path}/:id`, (call) => {
    const calibration = writable(call);
    const changes = Object.entries(call.body)
      .filter(([member]) => WRITABLE.test(member))
      .map(([member, value]) => [member, NUMBERS.test(member) ? number(value) : (value ?? '')]);
    if (![0, 1, 2, 9].includes(Number(call.body['calibration_status']))) throw refuse(400, 'There is no such status.');
    Object.assign(calibration, Object.fromEntries(changes));
  });
  api.delete(`${path}/:id`, (call) => {
    writable(call).calibration_status = 8;
  });

  api.post<MeasureRecord>(`${path}/:id/records`, (call) => {
    const record_id = call.world.newId();
    writable(call).records.push({ record_id, ...valuesOf(call.body) });
    return { id: record_id };
  });
  const recordOf = (call: Call<unknown>) => {
    const { records } = writable(call);
    return { records, record: records.find(({ record_id }) => record_id === Number(call.params['record'])) };
  };
  api.put<MeasureRecord>(`${path}/:id/records/:record`, (call) => {
    Object.assign(found(recordOf(call).record), valuesOf(call.body));
  });
  api.delete(`${path}/:id/records/:record`, (call) => {
    const { records, record } = recordOf(call);
    if (!record) return { rowCount: 0 };
    records.splice(records.indexOf(record), 1);
    return { rowCount: 1 };
  });
};
