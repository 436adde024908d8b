import { A, decodeCode, found, need, type Area } from '../core/api';
import { sample, type World } from '../plant/world';
import { clock } from '../core/clock';
import { findOrder } from './access';
import { proceduresOf } from './replies';

/** A spare part fitted on an asset. */
interface Replacement {
  replacement_sp_id: number;
  asset_id: number;
  sp_id: number;
  replacement_sp_time: string;
  replacement_sp_supplier_id?: number;
  replacement_sp_reference?: string;
  replacement_sp_serial_number?: string;
  replacement_sp_unit_price?: number;
  replacement_sp_wo_id: number;
  replacement_sp_remarks?: string;
}

const replacements = sample(({ assets, newId, time }): Replacement[] => [
  {
    replacement_sp_id: newId(),
    asset_id: assets.find(({ code }) => code === 'TP-210')!.id,
    sp_id: 1,
    replacement_sp_time: time(-24 * 18),
    replacement_sp_supplier_id: 1,
    replacement_sp_reference: 'HB-12-800',
    replacement_sp_serial_number: 'S 4471/12',
    replacement_sp_unit_price: 38.9,
    replacement_sp_wo_id: 9016,
    replacement_sp_remarks: 'Right cylinder',
  },
]);

const replacementReply = ({ assets, suppliers }: World, record: Replacement) => {
  const asset = assets.find(({ id }) => id === Number(record.asset_id));
  const supplier = suppliers.find(({ id }) => id === Number(record.replacement_sp_supplier_id));
  return {
    ...record,
    asset_code: asset?.code ?? '',
    asset_name: asset?.name ?? '',
    supplier_code: supplier?.code ?? '',
    supplier_name: supplier?.name ?? '',
  };
};

/** What the work on an asset brings with it: parts fitted and procedures before and after. */
export const assetWork: Area = (api) => {
  api.get(`${A}/maintenance/work_orders/:id/sp_replacement/:code?`, ({ world, params }) => {
    const { asset, wo_id } = findOrder(world, params['id']);
    const code = decodeCode(params['code'] ?? '');
    const part = world.spareParts.find((known) => known.code === code);
    return {
      items: replacements(world)
        .filter(({ asset_id, replacement_sp_wo_id }) => asset_id === asset.id || replacement_sp_wo_id === wo_id)
        .filter(({ sp_id }) => !code || sp_id === part?.id)
        .map((record) => replacementReply(world, record)),
    };
  });
  const path = `${A}/assets/register/:code/sp_replacement`;
  api.post<Replacement>(path, ({ world, user, body }) => {
    need(user, 42, 2);
    const replacement_sp_id = world.newId();
    const replacement_sp_time = clock(body.replacement_sp_time);
    replacements(world).unshift({ ...body, replacement_sp_id, replacement_sp_time });
    return { id: replacement_sp_id };
  });
  api.put<Replacement>(`${path}/:id`, ({ world, user, params, body }) => {
    need(user, 42, 2);
    const known = replacements(world).find(({ replacement_sp_id }) => replacement_sp_id === Number(params['id']));
    Object.assign(found(known), body, { replacement_sp_time: clock(body.replacement_sp_time) });
  });

  api.get(`${A}/assets/register/:code/details/sop`, ({ params, query }) => ({
    items: proceduresOf(decodeCode(params['code']!), Number(query['after_sop'])).map(
      ({ code, name, after, remark }) => ({
        mp_code: code,
        mp_name: name,
        asset_sop_after_wo: after,
        asset_sop_remark: remark,
      }),
    ),
  }));
};
