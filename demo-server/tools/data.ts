import { statuses } from '../assets/reference';
import { pictureUrl } from '../files/pictures';
import type { Person } from '../plant/people';
import { sample } from '../plant/world';

/** An issue (0) or a return (1). */
export interface Movement {
  nature: 0 | 1;
  person: Person;
  time: string;
  wo_id: number;
}

export interface Booking {
  tool_booking_id: number;
  person: Person;
  tool_booking_start_time: string;
  tool_booking_end_time: string;
  tool_booking_remarks: string;
  tool_booking_created_by: string;
  tool_booking_creation_time: string;
}

export interface Tool {
  id: number;
  code: string;
  name: string;
  picture: string;
  asset_status: number;
  location_id: number;
  asset_ff_1: string;
  supplier_id: number | null;
  manufacturer_id: number | null;
  asset_model: string;
  asset_serial_number: string;
  asset_description: string;
  tool_ff_1: string;
  tool_ff_2: string;
  /** The latest last. */
  movements: Movement[];
  bookings: Booking[];
}

/** Code, bin, model, name. */
const TOOLS = `
TL-001|T-01-1|DW 60-300|Torque wrench 60-300 Nm
TL-002|T-01-2|DW 10-50|Torque wrench 10-50 Nm
TL-003|T-02-1|LA 40|Laser alignment set for couplings
TL-004|T-02-4|VIB 12|Vibration meter
TL-005|T-03-1|TK 640|Thermal camera
TL-006|T-04-1|IW 22|Induction heater for bearings
TL-007|T-04-2|HP 700|Hydraulikpumpe mit Zylindersatz zum Abziehen von Kupplungen und Lagern bis 30 t
TL-008|T-05-3|ISO 5|Insulation tester
TL-009|T-05-4|CM 400|Clamp meter
TL-010|T-06-1|KP 3|Chain hoist 3 t
TL-011|T-06-2|KP 1|Chain hoist 1 t
TL-012|T-07-1|UL 9|Ultrasonic leak detector
TL-013|T-07-5|EN 8|Endoscope 8 mm
TL-014|T-08-1|SG 200|Welding set
TL/15 A|T-08-2|NS 6|Riveting tool
TL-016|T-09-1|AL 4|Working platform 4 m
TL-017|T-09-2|HB 2|Pallet truck with scale
`;

export const tools = sample(({ people, stocks, time, day, newId }): Tool[] => {
  const [jonas, , , katrin, , , , , , farid] = people as [Person, Person, Person, Person, ...Person[]];
  const booking = (person: Person, from: number, to: number, tool_booking_remarks = ''): Booking => ({
    tool_booking_id: newId(),
    person,
    tool_booking_start_time: `${time(from).slice(0, 13)}:00:00`,
    tool_booking_end_time: `${time(to).slice(0, 13)}:00:00`,
    tool_booking_remarks,
    tool_booking_created_by: person.name,
    tool_booking_creation_time: time(-30),
  });
  const list = TOOLS.trim()
    .split('\n')
    .map((line, at): Tool => {
      const [code = '', asset_ff_1 = '', asset_model = '', name = ''] = line.split('|');
      return {
        ...{ id: 1901 + at, code, name, asset_ff_1, asset_model },
        picture: at % 3 ? '' : pictureUrl(at + 40, 400, 250),
        asset_status: statuses[0]!.id,
        location_id: stocks[2]!.id,
        supplier_id: at % 2 ? 15 : 10,
        manufacturer_id: at % 2 ? null : 10,
        asset_serial_number: `WZ ${4410 + at * 7}`,
        asset_description: at ? '' : '<p>Set back to <b>60 Nm</b> after use.</p>',
        tool_ff_1: day(200 - at * 9),
        tool_ff_2: at % 2 ? 'Red case' : '',
        movements: [],
        bookings: [],
      };
    });
  list[2]!.movements = [{ nature: 0, person: farid!, time: time(-20), wo_id: 4006 }];
  list[4]!.movements = [
    { nature: 0, person: jonas, time: time(-80), wo_id: 9002 },
    { nature: 1, person: jonas, time: time(-74), wo_id: 0 },
  ];
  list[5]!.movements = [{ nature: 0, person: jonas, time: time(-26), wo_id: 4010 }];
  list[4]!.bookings = [
    booking(katrin, 22, 27, 'Inspection of the switchgear'),
    booking(jonas, 70, 74),
    booking(farid!, -60, -55),
  ];
  return list;
});
