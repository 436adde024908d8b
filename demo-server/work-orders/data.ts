import { oldHands } from '../plant/people';
import { errorHistory } from '../engineering/data';
import { drawPicture } from '../files/pictures';
import { createPermit, signAll } from '../permits/record';
import { sample, type World } from '../plant/world';
import {
  addTasks,
  createEmployeeLine,
  createOrder,
  createSparePartLine,
  FAILURE_CODES,
  PRIORITIES,
  TYPES,
  type Signature,
  type WorkOrder,
} from './record';
import { CHECKLISTS, FAILURES, PAST, PLANNED, ROUND, WRITTEN } from './register';

/** The register's order gives the numbers: new lines belong at its end. */
const FIRST = 4001;
const signature = (uploader: string, time: string): Signature => ({
  uploader,
  time,
  base64: `data:image/png;base64,${drawPicture(3, 320, 126).toString('base64')}`,
});

const plannedNames = PLANNED.trim()
  .split('\n')
  .map((line) => ({ mp_code: line.split(' ')[0]!, name: line.split(' ').slice(6).join(' ') }));

const assetOf = ({ assets }: World, code: string) => assets.find((asset) => asset.code === code)!;

export const workOrders = sample((world): WorkOrder[] => {
  const { people, specialities } = world;
  const role = (number: number) => oldHands(people).filter((person) => person.role === number);
  const [supervisors, requesters] = [role(1), role(4)];
  const technicians = role(2).filter(({ refused, need_pwd }) => !refused && !need_pwd);
  const clock = (day: number, hour: number) => `${world.day(day)} ${String(hour).padStart(2, '0')}:00:00`;
  const turns: Record<string, number> = {};
  const orders: WorkOrder[] = [];

  /** Whoever of the trade had the longest rest. */
  const nextOf = (trade: number) => {
    const group = technicians.filter(({ speciality_id }) => speciality_id === trade);
    turns[trade] = (turns[trade] ?? -1) + 1;
    return group[turns[trade] % group.length]!;
  };

  const add = (line: string, more: Partial<WorkOrder> = {}) => {
    const [, type, priority, trade, status, day, asset, name] = /^(\w+) (\d) (\w+) (\d) (\S+) (\S+) (.+)$/.exec(line)!;
    const at = orders.length;
    const kind = TYPES.find(({ code }) => code === type)!;
    const speciality = specialities.find(({ code }) => code === trade)!;
    const wo_status = Number(status);
    const planned = day !== '-';
    const start = planned ? clock(Number(day), 7 + (at % 8)) : undefined;
    const order = createOrder(world, {
      wo_id: FIRST + at,
      wo_name: name!,
      asset: assetOf(world, asset!),
      type: kind,
      priority: PRIORITIES.find(({ code, family }) => code === priority && family === kind.family)!,
      speciality,
      creator: at % 4 < 3 ? supervisors[at % supervisors.length]! : technicians[((at - 3) / 4) % technicians.length]!,
      wo_status,
      wo_creation_time: clock(Math.min(Number(day) || 0, 0) - 2, 14),
      ...(start && {
        responsible: supervisors[at % supervisors.length]!,
        wo_schedule_time: start,
        wo_target_time: clock(Number(day) + 1, 18),
      }),
      ...(kind.family === 'CORR' && {
        requester: requesters[at % requesters.length]!,
        wo_failure_time: clock(Math.min(Number(day) || 0, 0) - 2, 13),
        wo_impact_function: String(Math.min(Number(priority), 3)),
      }),
      ...(start && wo_status > 3 && { wo_start_time: wo_status === 5 ? world.time(-1.5) : start }),
      ...(start && wo_status > 5 && { wo_finish_time: `${start.slice(0, 11)}16:30:00` }),
      ...(wo_status === 7 && {
        wo_confirmation: at % 2 ? 3 : 2,
        wo_confirmation_time: clock(Number(day) + 1, 9),
        wo_confirmor: requesters[at % requesters.length]!.name,
      }),
      ...more,
    });
    if (start) {
      const worked = wo_status > 5 ? { wo_worked_time: start, wo_worked_hour: '01:45' } : {};
      const running = wo_status === 5 ? { wo_worked_time: order.wo_start_time } : {};
      order.employees = [nextOf(speciality.id), ...(at % 5 === 4 ? [nextOf(speciality.id)] : [])].map((person) =>
        createEmployeeLine(world, person, {
          wo_allocated_time: start,
          wo_allocated_hour: '2:00',
          ...worked,
          ...running,
        }),
      );
    }
    if (kind.family === 'PREV' && order.employees[0]) order.responsible = order.employees[0].person;
    orders.push(order);
    return order;
  };

  for (const line of WRITTEN.trim().split('\n')) add(line);
  for (const line of PLANNED.trim().split('\n')) {
    const [, mp_code, kind, checklist, assets, name] = /^(\S+) (\w+ \d \w+) (\w+) (\S+) (.+)$/.exec(line)!;
    for (const asset of assets!.split(',')) {
      const order = add(`${kind} 3 ${((orders.length * 3) % 16) - 3} ${asset} ${name}`, {
        mp_code: mp_code!,
        mp_last_finish_time: clock(-30, 15),
      });
      addTasks(world, order, [order.asset], CHECKLISTS[checklist as keyof typeof CHECKLISTS]);
    }
  }

  const story = (id: number, more: Partial<WorkOrder>) => Object.assign(orders[id - FIRST]!, more);

  const hose = story(4001, {
    wo_description:
      '<p>About <b>half a litre an hour</b> drips from the hose at the left cylinder. The press still runs, a tray stands under it.</p>',
    wo_feedback: `<strong>${people[3]!.name} - ${clock(-1, 17).slice(0, 16)}</strong><hr><p>Production stops the press as soon as you are there.</p>`,
    fm_code: 'LEAK',
    fm_name: 'Leakage',
    spareParts: [
      createSparePartLine(world, 1, { wo_sp_remarks: 'Left cylinder, top' }),
      createSparePartLine(world, 3, { wo_sp_planned_quantity: 5, issued_qty: 5 }),
    ],
  });
  addTasks(
    world,
    hose,
    [hose.asset],
    [
      { name: 'Switch off, secure and relieve the accumulator', details: 'The gauge must show <b>0 bar</b>.' },
      { name: 'Replace the hose', tool: 'Open-end spanner 27 mm' },
      { name: 'Read the pressure after ten strokes', reading: true },
      { name: 'Photograph the dry connection', picture: true },
    ],
  );
  story(4038, { previous: 4001 });

  const [jonas, katrin] = [people[0]!, people[3]!];
  const permit = (permit_id: number, wp_id: number, more: Parameters<typeof createPermit>[3] = {}) =>
    createPermit(world, wp_id, katrin, {
      ...{ permit_id, permit_creation_time: world.time(permit_id - 810), signers: [jonas, katrin], ...more },
    });
  story(4008, { permits: [permit(801, 1, { permit_status: 5 })] });
  story(4041, { permits: [signAll(world, permit(802, 1)), permit(803, 2, { permit_status: 9 })] });
  story(4020, { permits: [permit(804, 2)] });
  story(4018, { permits: [permit(805, 3, { permit_status: 2, permit_supplier_id: 8 })] });
  story(4011, { previous: 9003 });
  story(4026, { requester: requesters[0]! });
  story(4027, {
    fm_code: 'PRES',
    fm_name: 'Pressure out of range',
    fmec_code: 'FAT',
    fmec_name: 'Fatigue',
    fc_code: 'MAT',
    fc_name: 'Unsuitable material',
    ma_code: 'REPL',
    ma_name: 'Replaced',
    wo_failure_cause_comment: 'Bladder hardened by the new oil',
    wo_error_message_id: 4,
    wo_downtime: '03:20',
    wo_prod_losses: '02:45',
  });

  const round = add(
    'INS 2 MEC 3 0 DC-210 Wochenrundgang Druckgießerei mit Sichtprüfung, Messwerten und Prüfung der Schutzeinrichtungen',
  );
  addTasks(
    world,
    round,
    ROUND.map((code) => assetOf(world, code)),
    CHECKLISTS.round,
  );
  round.employees = [people[0]!, people[9]!].map((person) =>
    createEmployeeLine(world, person, { wo_allocated_time: round.wo_schedule_time, wo_allocated_hour: '4:00' }),
  );
  addTasks(
    world,
    add('PM 4 MEC 0 - MC-301-S Drain the coolant and move the axes apart', { previous: 4010, mp_code: 'SOP-11' }),
    [assetOf(world, 'MC-301-S')],
    CHECKLISTS.lubrication,
  );

  const close = (order: WorkOrder, at: number) => {
    const { person } = order.employees[0]!;
    const time = order.wo_finish_time;
    for (const task of order.tasks) {
      Object.assign(task, { task_result_code: 1, resultBy: person, resultAt: time });
      if (task.parameter) Object.assign(task, { reading: task.parameter.last_value, readBy: person, readAt: time });
    }
    if (at % 4 === 1 && order.tasks[0]) {
      Object.assign(order.tasks[0], { task_result_code: 3, wo_task_remark: 'Cover loose, follow-up needed' });
    }
    order.acceptance = signature(`${order.creator.code} ${order.creator.name}`, time);
  };
  errorHistory(world).forEach(({ id, name, asset, message, time }, at) =>
    close(
      add(`REP 3 MEC 8 -${at + 1} ${asset.code} ${name}`, {
        wo_id: id,
        wo_error_message_id: message,
        wo_finish_time: time,
        wo_feedback: '<p>Done, runs again.</p>',
      }),
      at,
    ),
  );
  PAST.trim()
    .split('\n')
    .forEach((line, at) => {
      const plan = plannedNames.find(({ name }) => line.endsWith(` ${name}`));
      const order = add(line, { wo_id: 9005 + at, ...(plan && { mp_code: plan.mp_code }) });
      if (order.type.family === 'PREV') addTasks(world, order, [order.asset], CHECKLISTS.round);
      close(order, at);
    });
  FAILURES.trim()
    .split('\n')
    .forEach((line, at) => {
      const [, day, fm, fmec, fc, ma, kind, asset] = /^(\S+) (\w+) (\w+) (\w+) (\w+) (\w+ \d \w+) (.+)$/.exec(line)!;
      const order = add(`${kind} 8 ${day} ${asset}`, { wo_id: 9101 + at });
      const codes = { fm, fmec, fc, ma };
      for (const level of ['fm', 'fmec', 'fc', 'ma'] as const) {
        const { code, name } = FAILURE_CODES[level].find((known) => known.code === codes[level])!;
        Object.assign(order, { [`${level}_code`]: code, [`${level}_name`]: name });
      }
      close(order, at);
    });
  // Half a year of weekly rounds: a plan's history has more than one page.
  for (let week = 5; week < 27; week++) {
    close(add(`INS 3 MEC 8 -${week * 7} MC-301 Weekly inspection`, { wo_id: 9200 + week, mp_code: 'MP-101' }), 0);
  }
  Object.assign(
    orders.find(({ wo_id }) => wo_id === 9002)!,
    {
      wo_description: '<p>The oil reaches <b>68 °C</b> after an hour; the alarm comes at 65 °C.</p>',
      fm_code: 'PRES',
      fm_name: 'Pressure out of range',
      fmec_code: 'FAT',
      fmec_name: 'Fatigue',
      fc_code: 'MAT',
      fc_name: 'Unsuitable material',
      ma_code: 'REPL',
      ma_name: 'Replaced',
      wo_failure_cause_comment: 'Gasket not made for the new oil',
      spareParts: [createSparePartLine(world, 1, { issued_qty: 1 })],
      wo_downtime: '03:20',
    } satisfies Partial<WorkOrder>,
  );
  return orders;
});
