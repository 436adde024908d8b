import type { CodeName } from '../records/code-name';

/** What narrows a list of work orders or maintenance plans: codes and status numbers. An empty list means all. */
export interface WorkOrderFilter {
  types: string[];
  priorities: string[];
  specialities: string[];
  status: number[];
  /** The kind of list: "wos" of work orders, "mp" of maintenance plans, else of closed work orders. */
  page?: string;
}

/** What the app knows of the user while it runs. */
export interface Preferences {
  location: CodeName;
  stock: CodeName;
  speciality: { id: number };
  user: CodeName & {
    site_id: string | null;
    /** -1 before the first sign-in. */
    user_id: number;
    push_id: string | null;
    role: number | null;
    is_admin: number;
    chat_account: string;
    im_key: string;
    role_can_be_wo_resp: number;
  };
  /** The patterns in which times are shown, and offered for choice. */
  time_format: string;
  time_format_picker: string;
  /** The last segment, type family and filter of the work-order list. */
  wo_list_type: string;
  type_type: string;
  filters: WorkOrderFilter;
}

/** The counters behind the badges of the home tabs; the server leaves out some that don't concern the user. */
export interface Indicators {
  nb_wo: number;
  nb_created: number;
  nb_resp: number;
  nb_execute: number;
  nb_execute_total: number;
  nb_mr: number;
  mr_created: number;
  mr_valid: number;
  nb_wp_valid: number;
  nb_confirm?: number;
  nb_wo_to_do?: number;
  nb_resp_to_do?: number;
  /** When they were fetched, in seconds. */
  timestamp: number;
}

const DEFAULT_FORMAT = 'YYYY-MM-DD HH:mm';

export function noPreferences(): Preferences {
  return {
    location: { id: -1, code: '', name: '' },
    stock: { id: -1, code: '', name: '' },
    speciality: { id: -1 },
    user: {
      site_id: null,
      user_id: -1,
      push_id: null,
      id: -1,
      code: '',
      name: '',
      role: null,
      is_admin: 0,
      chat_account: '',
      im_key: '',
      role_can_be_wo_resp: 1,
    },
    time_format: DEFAULT_FORMAT,
    time_format_picker: DEFAULT_FORMAT,
    wo_list_type: 'all',
    type_type: '',
    filters: { types: [], priorities: [], specialities: [], status: [], page: 'wos' },
  };
}

export function noIndicators(): Indicators {
  return {
    nb_wo: 0,
    nb_created: 0,
    nb_resp: 0,
    nb_execute: 0,
    nb_execute_total: 0,
    nb_mr: 0,
    mr_created: 0,
    mr_valid: 0,
    nb_wp_valid: 0,
    timestamp: 0,
  };
}
