import { API, MOBILE } from '../server/eam-server';

/** Both roots of the server know work orders, and offer different things of them. */
export const WORK_ORDERS = `${MOBILE}/maintenance/work_orders`;
export const WORK_ORDERS_API = `${API}/maintenance/work_orders`;
