import { refuse } from '../core/api';
import type { Parameter } from '../plant/parameters';
import { sample, type World } from '../plant/world';

interface Reading {
  id: number;
  value: number;
  time: string;
}

const readings = sample(() => new Map<number, Reading[]>());

const DAYS = 40;

/** What was read of a parameter, oldest first. A counter grows; what has left its usual value did so lately. */
export function readingsOf(world: World, { id, code, unit, usual, last_value }: Parameter): Reading[] {
  const known = readings(world).get(id);
  if (known) return known;
  const valueOn = (day: number) => {
    const ahead = DAYS - 1 - day;
    if (unit === 'h') return last_value - 15 * ahead;
    const moved = (last_value - usual) * Math.max(0, 1 - ahead / 8);
    return usual + moved + (ahead && usual * 0.03 * Math.sin(day * 2.3 + id));
  };
  const made = code.endsWith('-DEW')
    ? []
    : Array.from({ length: DAYS }, (_, day) => ({
        id: world.newId(),
        value: Math.round(valueOn(day) * 10) / 10,
        time: world.time(-24 * (DAYS - day) + (id % 9)),
      }));
  readings(world).set(id, made);
  return made;
}

export function numberOf(value: unknown): number {
  const number = Number(value);
  if (value === '' || value == null || Number.isNaN(number)) throw refuse(400, `${String(value)} is not a number.`);
  return number;
}

export function addReading(world: World, parameter: Parameter, value: unknown, time = world.time()): Reading {
  const reading = { id: world.newId(), value: numberOf(value), time };
  readingsOf(world, parameter).push(reading);
  parameter.last_value = reading.value;
  return reading;
}
