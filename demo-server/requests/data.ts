import { attachments } from '../files/data';
import { drawPicture } from '../files/pictures';
import type { Asset } from '../plant/assets';
import type { Person } from '../plant/people';
import { NO_TIME, sample, type World } from '../plant/world';
import { workOrders } from '../work-orders/data';
import { PRIORITIES, TYPES, type WorkOrder } from '../work-orders/record';

/** Members with the server's names are replied as they are. */
const BLANK = {
  mr_description: '',
  mr_status: 0,
  mr_failure_time: NO_TIME,
  mr_impact_function: '',
  mr_failure_mode_id: 0,
  mr_error_message_id: 0,
  mr_previous_wo_id: 0,
  mr_latitude: 0,
  mr_longitude: 0,
  mr_altitude: null as number | null,
  mr_ff_1: '',
  mr_ff_2: '',
  mr_ff_3: '',
  mr_cancel_time: NO_TIME,
  mr_cancel_description: '',
};

type Plain = typeof BLANK;

export interface MaintenanceRequest extends Plain {
  mr_id: number;
  mr_name: string;
  asset: Asset;
  requester: Person;
  createdAt: string;
  type: (typeof TYPES)[number] | undefined;
  priority: (typeof PRIORITIES)[number];
  speciality: World['specialities'][number] | undefined;
  canceller?: Person;
  /** Made of it when it was accepted. */
  order?: WorkOrder;
}

type Given = Pick<MaintenanceRequest, 'mr_name' | 'asset' | 'requester'> & Partial<MaintenanceRequest>;

export const createRequest = (world: World, given: Given): MaintenanceRequest => ({
  ...BLANK,
  mr_id: world.newId(),
  createdAt: world.time(),
  type: TYPES[0],
  priority: PRIORITIES[0]!,
  speciality: undefined,
  ...given,
});

/** Hours ago, requester, asset, name, description. */
const NEW = `
0.4 E103 DC-220 Tür der Schutzeinhausung schließt nicht mehr, Maschine steht seit der Frühschicht|<p>The door sticks at the <b>upper roller</b>. Nobody is inside.</p>
1.2 E124 A/B#1 Belt squeals when the pressure is < 5 bar & rising|
2.5 E125 PC-401-K Parts fall off the overhead conveyor|Always at the second curve.
5 E103 WA-301 Parts washer does not heat|
9 E126 CO-502 Compressor loses oil|
26 E127 MC-302 Chips under the guard of the machining centre|
30 E130 LT-201 Printer of the leak test prints blank labels|
52 E132 FL-602 Sitzgurt des Gabelstaplers klemmt|
`;

/** The same, with the reason in place of the description. */
const DECLINED = `
28 E103 GR-301 Grinding machine is dirty|Cleaning is the job of the shift, see the cleaning plan at the machine.
75 E124 DC-210 Hydraulik der Druckgießmaschine wird im Sommer nach mehreren Stunden Volllast zu warm|Already reported: work order 4011.
120 E125 RB-231 Robot too slow|Set by production.
200 E103 TP-220 Lamp flickers|Replaced on the spot.
`;

export const maintenanceRequests = sample((world): MaintenanceRequest[] => {
  const { people, assets, time } = world;
  let mr_id = 3000;
  const written = (lines: string) =>
    lines
      .trim()
      .split('\n')
      .map((line) => {
        const [, hours, code, asset, mr_name, text] = /^(\S+) (\S+) (\S+) ([^|]+)\|(.*)$/.exec(line)!;
        return {
          mr_id: ++mr_id,
          mr_name: mr_name!,
          asset: assets.find((known) => known.code === asset)!,
          requester: people.find((person) => person.code === code)!,
          createdAt: time(-Number(hours)),
          mr_failure_time: time(-Number(hours) - 0.2),
          text: text!,
        };
      });

  const accepted = workOrders(world).flatMap((order) => {
    const { requester, wo_name: mr_name, asset, type, priority, speciality } = order;
    if (!requester || order.wo_status > 7) return [];
    order.request = ++mr_id;
    return createRequest(world, {
      ...{ mr_id, mr_name, asset, requester, type, priority, speciality, order },
      mr_status: 6,
      mr_description: order.wo_description,
      mr_failure_time: order.wo_failure_time,
      mr_impact_function: order.wo_impact_function,
      createdAt: order.wo_creation_time,
    });
  });
  const declined = written(DECLINED).map(({ text, ...given }, at) =>
    createRequest(world, {
      ...given,
      mr_status: 9,
      canceller: people[3]!,
      mr_cancel_time: time(-24 - at * 20),
      mr_cancel_description: text,
    }),
  );
  const open = written(NEW).map(({ text, ...given }, at) =>
    createRequest(world, {
      ...given,
      mr_description: text,
      priority: PRIORITIES[at % 3]!,
      mr_impact_function: String((at % 4) + 1),
      mr_ff_2: 'Possible',
      ...(at === 2 && { mr_error_message_id: 27, mr_failure_time: NO_TIME }),
      ...(at === 0 && { mr_latitude: 53.5089, mr_longitude: 9.9624, mr_ff_1: 'Gehäuse 4711 < Charge 12' }),
    }),
  );
  [open[0]!, open[2]!, declined[1]!].forEach(({ mr_id: target }, at) =>
    attachments(world).push({
      ...{ id: 11 + at, name: `Request ${target}`, ext: 'png', page: 'mr', target },
      bytes: drawPicture(at + 7, 600, 450),
    }),
  );
  return [...accepted, ...declined, ...open];
});

/** The newest first. */
export const newest = (one: MaintenanceRequest, other: MaintenanceRequest): number =>
  other.createdAt.localeCompare(one.createdAt);

/** Whoever takes part in the validation. */
export const validators = ({ people }: World): Person[] => people.filter(({ workflows }) => workflows[1]);

const KINDS: Record<string, (request: MaintenanceRequest, user: Person) => boolean> = {
  my_mr: ({ requester }, user) => requester === user,
  all: () => true,
  to_val: ({ mr_status }, user) => mr_status === 0 && !!user.workflows[1],
};

export const requestsOf = (world: World, user: Person, kind = 'all'): MaintenanceRequest[] =>
  maintenanceRequests(world).filter((request) => KINDS[kind]?.(request, user));

export const countRequests = (world: World, user: Person) => ({
  nb_mr: requestsOf(world, user, 'all').length,
  mr_created: requestsOf(world, user, 'my_mr').length,
  mr_valid: requestsOf(world, user, 'to_val').length,
});
