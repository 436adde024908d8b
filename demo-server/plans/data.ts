import { costCenters } from '../assets/reference';
import type { Asset } from '../plant/assets';
import { oldHands, type Person } from '../plant/people';
import { NO_TIME, sample } from '../plant/world';
import { PRIORITIES, TYPES } from '../work-orders/record';
import { CHECKLISTS, PLANNED, PROCEDURES } from '../work-orders/register';

export interface Plan {
  code: string;
  name: string;
  /** The plan's own asset first. */
  assets: Asset[];
  type: (typeof TYPES)[number];
  priority: (typeof PRIORITIES)[number];
  speciality: { id: number; code: string; name: string };
  checklist: keyof typeof CHECKLISTS;
  status: number;
  /** How many of the unit: H hours, D days, W weeks, M months, Y years. */
  period: number;
  unit: string;
  /** "P" strictly periodic, "F" from the end of the last operation. */
  behavior: string;
  duration: string;
  last: string;
  next: string;
  responsible: Person;
  costCenter: { code: string; name: string };
}

/** Plans without a released work order yet, in the form of the others. */
const RESTING = `
MP-108 PM 2 ELE electric TR-501 Annual revision of the transformer
MP-109 INS 3 MEC round XR-201 Strahlenschutzprüfung der Röntgenkabine durch den Sachverständigen
MP-110 LUB 4 MEC lubrication WR-601 Lubrication of the turntable
PM/2-07 PM 3 UTI utilities CT-501,WT-501 Legionella test and cleaning of the cooling tower
MP-112 PM 3 UTI utilities GE-501 Test run of the emergency generator
MP-113 INS 3 MEC round CR-201 Rope inspection
`;

/** By plan: period, unit, behaviour, days to the next operation (- none), status. */
const RHYTHM: Record<string, [number, string, string, string, number]> = {
  'MP-101': [1, 'W', 'P', '3', 1],
  'MP-102': [3, 'M', 'F', '19', 1],
  'MP-103': [1, 'M', 'P', '8', 1],
  'MP-104': [6, 'M', 'P', '41', 1],
  'MP-107': [1, 'Y', 'P', '120', 1],
  'MP-109': [5, 'Y', 'P', '400', 2],
  'MP-110': [500, 'H', 'F', '-', 0],
  'MP-113': [1, 'C', 'F', '-', 1],
};

export const plans = sample((world): Plan[] => {
  const { assets, people, specialities, day } = world;
  const supervisors = oldHands(people).filter(({ role }) => role === 1);
  const procedures = PROCEDURES.map(({ asset, code, name }) => `${code} PM 1 MEC lubrication ${asset} ${name}`);
  return [PLANNED.trim(), RESTING.trim(), ...procedures]
    .join('\n')
    .split('\n')
    .map((line, at) => {
      const [, code = '', type, priority, trade, checklist, places = '', name = ''] =
        /^(\S+) (\w+) (\d) (\w+) (\w+) (\S+) (.+)$/.exec(line)!;
      const own = places.split(',').map((place) => assets.find((asset) => asset.code === place)!);
      const [period, unit, behavior, next, status] = RHYTHM[code] ?? [3, 'M', 'P', String(10 + at * 3), 1];
      return {
        ...{ code, name, assets: own, status, period, unit, behavior },
        type: TYPES.find((known) => known.code === type)!,
        priority: PRIORITIES.find((known) => known.code === priority && known.family === 'PREV')!,
        speciality: specialities.find((known) => known.code === trade)!,
        checklist: checklist as Plan['checklist'],
        duration: `${String(1 + (at % 4))}:30`,
        last: next === '-' ? NO_TIME : `${day(-30)} 15:00:00`,
        next: next === '-' ? NO_TIME : `${day(Number(next))} 07:00:00`,
        responsible: supervisors[at % supervisors.length]!,
        costCenter: costCenters(world)[own[0]!.id % 22]!,
      };
    });
});
