import { API, Data, EamServer, Items, RequestOptions, MOBILE } from '../../providers/server/eam-server';
import type { HandBack } from '../../providers/navigation/open-page';

export const TOOLS = `${MOBILE}/stock/tools`;

export const toolPath = (code: string): string => `${TOOLS}/${encodeURIComponent(code)}`;
export const bookingsPath = (code: string): string => `${API}/stock/tools/${encodeURIComponent(code)}/bookings`;

/** 0: the tool is out; 1: it is back. */
export type MovementNature = 0 | 1;

/** A tool as the register lists it. */
export interface ToolListItem {
  code: string;
  name: string;
  pic: number;
  base64?: string;
  /** Of the last movement; absent before the first. */
  nature?: number | string;
}

/** A tool, which is also a record of the asset register. Site-defined fields stand beside the named ones. */
export interface Tool {
  asset_id: number;
  asset_code: string;
  asset_name: string;
  asset_status: number | null;
  status: string;
  location_id: number | null;
  location: string;
  /** The storage bin. */
  asset_ff_1: string;
  supplier_id: number | '' | null;
  supplier_code: string;
  supplier_name: string;
  manufacturer_id: number | '' | null;
  manufacturer_code: string;
  manufacturer_name: string;
  asset_model: string;
  asset_serial_number: string;
  /** HTML. */
  asset_description?: string;
  base64?: string;
}

/** Who had the tool last, and for what. */
export interface LastMovement {
  nature: number | string;
  employee: string;
  time: string;
  /** Without one: 0 or "". */
  wo_id?: number | string;
  wo_name?: string;
  wo_status?: number | string;
}

/** A tool kept for somebody. What else the server sends goes back as it came. */
export interface ToolBooking {
  tool_code: string;
  /** null for a new one. */
  tool_booking_id: number | null;
  tool_booking_employee_id: number;
  tool_booking_start_time: string;
  tool_booking_end_time: string;
  tool_booking_remarks: string;
  tool_booking_created_by: string;
  tool_booking_creation_time: string;
  /** Code and name in one. */
  employee: string;
}

/** For the list below. */
export interface BookingHandBack extends HandBack {
  booking: ToolBooking;
}

export interface ToolBundle {
  item: Tool;
  /** Absent or empty for a tool that never left its place. */
  movement?: LastMovement | [] | null;
  booking?: ToolBooking & { booked_now: number; booked_later: number };
}

export async function loadTool(server: EamServer, code: string, options?: RequestOptions): Promise<ToolBundle> {
  return (await server.get<Data<ToolBundle>>(toolPath(code), options)).data;
}

export function lastMovement({ movement }: ToolBundle): LastMovement | undefined {
  return movement && !Array.isArray(movement) ? movement : undefined;
}

export async function loadBookings(server: EamServer, code: string, p: number): Promise<ToolBooking[]> {
  const options = { query: { p, q: '' }, timeout: 10_000 };
  return (await server.get<Items<ToolBooking>>(bookingsPath(code), options)).data.items;
}
