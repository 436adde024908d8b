import { oldHands, type Person } from '../plant/people';
import { sample } from '../plant/world';

export interface Project {
  project_id: number;
  project_code: string;
  project_name: string;
  project_location_id: number;
  manager?: Person;
  project_budget: string;
  project_start_date: string;
  project_planned_end_date: string;
  project_adjusted_end_date: string;
  /** 0 created, 1 submitted, 5 on going, 6 closed, 9 cancelled. */
  project_status: number;
  project_validator: string;
  project_validation_time: string;
  project_closure_date: string;
  project_description: string;
  project_last_update_time: string;
  project_feedback: string;
  project_updater: string;
  project_ff_1: string;
  project_ff_2: string;
}

const NO_DATE = '0000-00-00';

/** Status, code, location, name. */
const PROJECTS = `
5 P-24/01 WN-CAST-B1 New spraying unit for cell B1
0 P-2402 WN-EXT Medienversorgung der neuen Halle: Druckluft, Kühlwasser, Strom und Abluft
1 P-2403 WN-UTIL-C Heat recovery of the compressors
5 P-2404 WN-MACH-1 Mist extraction for the machining centres
0 P-2405 WN-SURF Second filter for the powder recovery
6 P-2306 WN-MELT-F1 New lining of furnace 1
6 P-2307 WN-LOG LED lighting in the warehouse
9 P-2308 WN-MELT-S Roof over the scrap yard
`;

export const projects = sample(({ locations, people, time, day }): Project[] => {
  const managers = oldHands(people).filter(({ workflows }) => workflows[8]);
  return PROJECTS.trim()
    .split('\n')
    .map((line, at) => {
      const [, status, code = '', place, name = ''] = /^(\d) (\S+) (\S+) (.+)$/.exec(line)!;
      const project_status = Number(status);
      return {
        project_id: 2101 + at,
        project_code: code,
        project_name: name,
        project_location_id: locations.find((location) => location.code === place)!.id,
        manager: managers[at % managers.length]!,
        project_budget: String(20000 + at * 7500),
        project_start_date: project_status > 5 ? day(-300) : day(at * 10 - 40),
        project_planned_end_date: project_status > 5 ? day(-120) : day(60 + at * 20),
        project_adjusted_end_date: at % 3 ? NO_DATE : day(90 + at * 20),
        project_status,
        project_validator: project_status > 1 ? managers[0]!.name : '',
        project_validation_time: project_status > 1 ? time(-24 * 35) : '',
        project_closure_date: project_status === 6 ? day(-110) : '',
        project_description: at ? '' : '<p>Nozzles from the <b>same supplier</b> as on line A.</p>',
        project_last_update_time: time(-24 * (3 + at * 4)),
        project_feedback: '',
        project_updater: people[3]!.name,
        project_ff_1: String(4000 + at * 10),
        project_ff_2: '',
      };
    });
});

/** Which work orders were started for a project: by id of the work order that of the project. */
export const projectOrders = sample(
  () =>
    new Map([
      [4011, 2101],
      [4032, 2103],
      [4035, 2104],
      [9001, 2101],
      [9010, 2106],
    ]),
);
