import dayjs from 'dayjs';
import { labelOf, statuses } from '../assets/reference';
import { A, found, HttpRefusal, M, need, page, refuse, type Call, type Area } from '../core/api';
import type { Person } from '../plant/people';
import type { World } from '../plant/world';
import { clock } from '../core/clock';
import { workOrders } from '../work-orders/data';
import { tools, type Booking, type Movement, type Tool } from './data';

const text = ({ code, name }: { code: string; name: string }) => `${code} ${name}`;

const last = ({ movements }: Tool): Movement | undefined => movements.at(-1);

const LISTS: Record<string, (tool: Tool, user: Person) => boolean> = {
  mine: (tool, user) => last(tool)?.nature === 0 && last(tool)?.person === user,
  issued: (tool) => last(tool)?.nature === 0,
  stock: (tool) => last(tool)?.nature !== 0,
  all: () => true,
};

function itemOf({ stocks, suppliers }: World, tool: Tool) {
  const { id, code, name, picture, movements, bookings, ...plain } = tool;
  const supplier = suppliers.find((known) => known.id === tool.supplier_id);
  const manufacturer = suppliers.find((known) => known.id === tool.manufacturer_id);
  return {
    ...plain,
    asset_id: id,
    asset_code: code,
    asset_name: name,
    status: labelOf(statuses, tool.asset_status),
    location: labelOf(stocks, tool.location_id),
    supplier_code: supplier?.code ?? '',
    supplier_name: supplier?.name ?? '',
    manufacturer_code: manufacturer?.code ?? '',
    manufacturer_name: manufacturer?.name ?? '',
    base64: picture,
  };
}

function movementOf(world: World, { nature, person, time, wo_id }: Movement) {
  const order = workOrders(world).find((known) => known.wo_id === wo_id);
  return {
    ...{ nature, employee: text(person), time, wo_id },
    ...(order && { wo_name: order.wo_name, wo_status: order.wo_status }),
  };
}

const bookingOf = ({ person, ...booking }: Booking) => ({
  ...booking,
  tool_booking_employee_id: person.id,
  employee: text(person),
});

interface BookingInput {
  tool_booking_employee_id: number;
  tool_booking_start_time: string;
  tool_booking_end_time: string;
  tool_booking_remarks?: string;
}

const WRITABLE = /^(asset_(status|model|serial_number|ff_1)|(location|supplier|manufacturer)_id|tool_ff_\d)$/;

export const toolArea: Area = (api) => {
  const path = `${M}/stock/tools`;
  const find = ({ world, user, params }: Call<unknown>) => {
    need(user, 45);
    return found(tools(world).find(({ code }) => code === params['code']));
  };

  api.get(path, ({ world, user, query }) => {
    need(user, 45);
    const isListed = found(LISTS[query['list_type'] ?? 'all']);
    return {
      items: page(
        tools(world).filter((tool) => isListed(tool, user)),
        query,
        ['code', 'name'],
      ).map((tool) => ({
        code: tool.code,
        name: tool.name,
        pic: tool.picture ? 1 : 0,
        ...(tool.picture && { base64: tool.picture }),
        ...(last(tool) && { nature: last(tool)!.nature }),
      })),
    };
  });

  api.get(`${path}/:code`, (call) => {
    const tool = find(call);
    const now = call.world.time();
    const [booking] = tool.bookings
      .filter(({ tool_booking_end_time }) => tool_booking_end_time > now)
      .sort((one, other) => one.tool_booking_start_time.localeCompare(other.tool_booking_start_time));
    const isNow = booking && booking.tool_booking_start_time <= now;
    return {
      item: itemOf(call.world, tool),
      ...(last(tool) && { movement: movementOf(call.world, last(tool)!) }),
      ...(booking && { booking: { ...bookingOf(booking), booked_now: isNow ? 1 : 0, booked_later: isNow ? 0 : 1 } }),
    };
  });

  type Input = Record<string, unknown>;
  function take({ world, user, body }: Call<Input>, tool: Tool): void {
    need(user, 45, 2);
    const name = String(body['asset_name'] ?? '').trim();
    if (!name) throw refuse(400, 'The tool has no name.');
    if (!world.stocks.some(({ id }) => id === Number(body['location_id']))) throw refuse(400, 'The tool has no stock.');
    const changes = Object.entries(body)
      .filter(([member]) => WRITABLE.test(member))
      .map(([member, value]) => [member, /_(id|status)$/.test(member) ? Number(value) || null : value]);
    Object.assign(tool, { name }, Object.fromEntries(changes));
  }
  api.post<Input>(path, (call) => {
    const id = call.world.newId();
    const tool: Tool = {
      ...{ id, code: `TL-${id}`, name: '', picture: '', asset_status: 0, location_id: 0, asset_ff_1: '' },
      ...{ supplier_id: null, manufacturer_id: null, asset_model: '', asset_serial_number: '', asset_description: '' },
      ...{ tool_ff_1: '', tool_ff_2: '', movements: [], bookings: [] },
    };
    take(call, tool);
    tools(call.world).unshift(tool);
    return { id };
  });
  api.put<Input>(`${path}/:code`, (call) => take(call, find(call)));

  api.post<{ employee_id: number; wo_id?: number | string; time: string; nature: 0 | 1 }>(
    `${path}/:code/movements`,
    (call) => {
      const { world, user, body } = call;
      const tool = find(call);
      need(user, 45, 2);
      const isOut = last(tool)?.nature === 0;
      if (isOut === (body.nature === 0)) {
        throw new HttpRefusal(409, { error: { code: 409, message: isOut ? 'Already issued' : 'Already returned' } });
      }
      const person = found(world.people.find(({ id }) => id === Number(body.employee_id)));
      const wo_id = Number(body.wo_id) || 0;
      if (body.nature === 0) found(workOrders(world).find((order) => order.wo_id === wo_id));
      tool.movements.push({ nature: body.nature, person, time: clock(body.time), wo_id });
    },
  );

  const bookings = `${A}/stock/tools/:code/bookings`;

  api.get(bookings, (call) => {
    const rows = [...find(call).bookings].sort((one, other) =>
      other.tool_booking_start_time.localeCompare(one.tool_booking_start_time),
    );
    return { items: page(rows.map(bookingOf), call.query, ['employee']) };
  });

  /** Times with an offset are turned into the plant's wall clock; those without are taken for it. */
  const wallClock = (time: string) => {
    const read = dayjs(time || Number.NaN);
    if (!read.isValid()) throw refuse(400, 'The booking has no time.');
    return read.format('YYYY-MM-DD HH:mm:ss');
  };
  function checked({ world, body }: Call<BookingInput>, tool: Tool, own?: Booking) {
    const tool_booking_start_time = wallClock(body.tool_booking_start_time);
    const tool_booking_end_time = wallClock(body.tool_booking_end_time);
    if (tool_booking_end_time <= tool_booking_start_time) throw refuse(400, 'The booking ends before it starts.');
    const isTaken = tool.bookings.some(
      (other) =>
        other !== own &&
        other.tool_booking_start_time < tool_booking_end_time &&
        other.tool_booking_end_time > tool_booking_start_time,
    );
    if (isTaken) throw new HttpRefusal(409, { message: 'overlap' });
    return {
      person: found(world.people.find(({ id }) => id === Number(body.tool_booking_employee_id))),
      tool_booking_start_time,
      tool_booking_end_time,
      tool_booking_remarks: body.tool_booking_remarks ?? '',
    };
  }
  api.post<BookingInput>(bookings, (call) => {
    const tool = find(call);
    const id = call.world.newId();
    tool.bookings.push({
      ...checked(call, tool),
      tool_booking_id: id,
      tool_booking_created_by: call.user.name,
      tool_booking_creation_time: call.world.time(),
    });
    return { id };
  });

  const own = (call: Call<unknown>) => {
    const tool = find(call);
    const booking = found(tool.bookings.find(({ tool_booking_id }) => tool_booking_id === Number(call.params['id'])));
    if (booking.person !== call.user) throw refuse(403, 'This booking belongs to somebody else.');
    return { tool, booking };
  };
  api.put<BookingInput>(`${bookings}/:id`, (call) => {
    const { tool, booking } = own(call);
    Object.assign(booking, checked(call, tool, booking));
  });
  api.delete(`${bookings}/:id`, (call) => {
    const { tool, booking } = own(call);
    tool.bookings.splice(tool.bookings.indexOf(booking), 1);
  });
};
