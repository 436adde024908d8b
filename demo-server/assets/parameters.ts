import { A, found, M, need, page, type Area } from '../core/api';
import type { Parameter } from '../plant/parameters';
import type { World } from '../plant/world';
import { findEntry } from './data';
import { numberOf, readingsOf } from './readings';
import { labelOf } from './reference';

export const findParameter = ({ parameters }: World, code: string | undefined): Parameter =>
  found(parameters.find((parameter) => parameter.code === code));

function reply(world: World, parameter: Parameter) {
  const asset = world.assets.find(({ id }) => id === parameter.asset_id)!;
  const [alarmLow, warningLow, warningHigh, alarmHigh] = parameter.limits;
  const readings = readingsOf(world, parameter);
  return {
    item: {
      parameter_id: parameter.id,
      parameter_code: parameter.code,
      parameter_name: parameter.name,
      parameter_unit: parameter.unit,
      asset: `${asset.code} ${asset.name}`,
      location: labelOf(world.locations, asset.location_id),
      parameter_alarm_high: alarmHigh || null,
      parameter_warning_high: warningHigh || null,
      parameter_warning_low: warningLow || null,
      parameter_alarm_low: alarmLow || null,
    },
    // The database gives decimals as text.
    readings: { values: readings.map(({ value }) => String(value)), time: readings.map(({ time }) => time) },
  };
}

/** New readings are among the tasks, which also take them. */
export const parameters: Area = (api) => {
  api.get(`${A}/assets/parameters`, ({ world, user, query }) => {
    need(user, 13);
    return { items: page(world.parameters, query, ['code', 'name'], 50).map(({ code, name }) => ({ code, name })) };
  });
  api.get(`${M}/assets/parameters/:code`, ({ world, params }) => reply(world, findParameter(world, params['code'])));
  api.get(`${M}/assets/register/:code/parameters`, ({ world, params }) => {
    const { id } = findEntry(world, params['code']);
    return { items: world.parameters.filter(({ asset_id }) => asset_id === id).map((each) => reply(world, each)) };
  });

  type Correction = { parameter_reading_id: number; parameter_reading_value: string };
  api.put<Correction>(`${M}/assets/parameters/:code/readings`, ({ world, user, params, body }) => {
    need(user, 13, 2);
    const parameter = findParameter(world, params['code']);
    const readings = readingsOf(world, parameter);
    const reading = found(readings.find(({ id }) => id === body.parameter_reading_id));
    reading.value = numberOf(body.parameter_reading_value);
    reading.time = world.time();
    parameter.last_value = readings.at(-1)!.value;
    return { updated: reading.time };
  });
};
