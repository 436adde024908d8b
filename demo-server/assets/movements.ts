import { A, needWorkflow, refuse, type Call, type Area } from '../core/api';
import type { Person } from '../plant/people';
import { sample, type World } from '../plant/world';
import { clock } from '../core/clock';
import { personOf } from '../work-orders/access';
import { findEntry, type Entry } from './data';
import { labelOf } from './reference';

/** Who takes part in workflow 19 asks for a movement, who takes part in 20 judges it. */
const [ASKS, JUDGES] = [19, 20];
const ACCEPTED = 6;

interface Movement {
  movement_id: number;
  asset: Entry;
  creator: Person;
  from_location: string;
  judge?: Person;
  movement_time: string;
  movement_to_location_id: number;
  movement_remarks: string;
  movement_status: number;
}

interface Input {
  movement_time: string;
  movement_to_location_id: number | string | null;
  movement_submitted_to_employee_id: number | string | null;
  movement_remarks: string;
  movement_status?: number;
}

const asked = sample(({ assets, locations, people, newId, time }): Movement[] => {
  const asset = assets.find(({ code }) => code === 'FL-602')!;
  return [
    {
      movement_id: newId(),
      asset,
      creator: people[19]!,
      from_location: labelOf(locations, asset.location_id),
      judge: people[3]!,
      movement_time: time(20),
      movement_to_location_id: locations.find(({ code }) => code === 'WN-MACH')!.id,
      movement_remarks: 'Replaces the rented truck until the end of the month',
      movement_status: 0,
    },
  ];
});

const text = (person?: Person) => (person ? `${person.code} ${person.name}` : '');

function reply({ locations }: World, { asset, creator, judge, ...movement }: Movement) {
  return {
    ...movement,
    movement_creator: text(creator),
    to_location: labelOf(locations, movement.movement_to_location_id),
    submitted_to: text(judge),
    movement_submitted_to_employee_id: judge?.id ?? null,
    location_id: asset.location_id,
  };
}

function read({ world, user, body }: Call<Input>) {
  const to = world.locations.find(({ id }) => id === Number(body.movement_to_location_id));
  if (!to) throw refuse(400, 'The movement has no destination.');
  const judge = personOf(world, body.movement_submitted_to_employee_id);
  if (judge ? !judge.workflows[JUDGES] : !user.workflows[JUDGES]) throw refuse(400, 'Nobody can judge the movement.');
  const movement_time = clock(body.movement_time);
  return { judge, movement_time, movement_to_location_id: to.id, movement_remarks: body.movement_remarks ?? '' };
}

export const movements: Area = (api) => {
  const path = `${A}/assets/register/:code/movements`;

  /** The one that nobody has judged yet: the next can only be asked for when there is none. */
  const open = ({ world, params }: Call<unknown>) => {
    const { id } = findEntry(world, params['code']);
    return asked(world).find(({ asset, movement_status }) => asset.id === id && !movement_status);
  };

  api.get(path, (call) => {
    const movement = open(call);
    return { item: movement ? reply(call.world, movement) : null };
  });

  api.post<Input>(path, (call) => {
    const { world, user, params, push } = call;
    needWorkflow(user, ASKS);
    if (open(call)) throw refuse(409, 'Another movement of the asset waits for its judgement.');
    const asset = findEntry(world, params['code']);
    const movement = {
      ...read(call),
      movement_id: world.newId(),
      asset,
      creator: user,
      from_location: labelOf(world.locations, asset.location_id),
      movement_status: 0,
    };
    asked(world).push(movement);
    if (movement.judge && movement.judge !== user) {
      push(movement.judge, {
        type: 'asset_movement',
        alert: `Movement of ${asset.code} ${asset.name}`,
        id: asset.code,
      });
    }
    return { id: movement.movement_id, user: text(user) };
  });

  api.put<Input>(`${path}/:id`, (call) => {
    const { world, user, params, body } = call;
    const status = Number(body.movement_status);
    needWorkflow(user, status ? JUDGES : ASKS);
    const movement = open(call);
    if (movement?.movement_id !== Number(params['id'])) throw refuse(409, 'The movement has been judged already.');
    Object.assign(movement, read(call), { movement_status: status });
    const moved = world.assets.filter(({ id, parent_id }) => [id, parent_id].includes(movement.asset.id));
    if (status === ACCEPTED) for (const asset of moved) asset.location_id = movement.movement_to_location_id;
  });
};
