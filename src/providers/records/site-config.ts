/**
 * What the numbers of the server's user rights, workflows and configurations stand for. A right's level above 0 shows
 * a function, above 1 lets the user change its records; a workflow above 0 lets the user take part in it.
 */
export const RIGHTS = {
  requests: 1,
  work_orders: 2,
  error_messages: 5,
  articles: 6,
  work_order_history: 9,
  assets: 10,
  parameters: 13,
  spare_parts: 14,
  purchase_orders: 15,
  receipts: 16,
  issues: 17,
  returns: 18,
  adjustments: 19,
  suppliers: 20,
  maintenance_plans: 21,
  documents: 24,
  calibrations: 26,
  requisitions: 32,
  projects: 36,
  reports: 41,
  /** Recording work on work orders. */
  execution: 42,
  tools: 45,
  certificates: 47,
  work_permits: 49,
  tests: 51,
  chat: 53,
  trainings: 55,
  exams: 57,
  moulds: 63,
} as const;

export const WORKFLOWS = {
  validate_requests: 1,
  /** Making a work order of a maintenance plan by hand. */
  release_plans: 2,
  archive_work_orders: 3,
  validate_requisitions: 4,
  create_work_orders: 5,
  cancel_work_orders: 6,
  validate_projects: 7,
  /** Either of the two shows what waits for a confirmation. */
  confirm_work_orders: 9,
  confirm_own_work_orders: 10,
  validate_receipts: 11,
  validate_issues: 12,
  validate_returns: 13,
  validate_adjustments: 14,
  all_requests: 15,
  all_work_orders: 16,
  create_assets: 17,
  validate_orders: 18,
  ask_for_movements: 19,
  judge_movements: 20,
  allocate_work_orders: 22,
  /** Approving issues before they are submitted. */
  pre_approve_issues: 24,
} as const;

/** The configurations: each one's value is text, "" where the site has set none. */
export const CONFIG = {
  /** Above 0 the app reports where the user is. */
  report_location: 5,
  losses_unit: 8,
  losses_name: 9,
  /** The speciality of a request: 1 shows it, 2 asks for it. */
  request_speciality: 10,
  /** Flags between commas: which levels of the failure analysis there are; all where it isn't set. */
  failure_levels: 11,
  currency: 12,
  /** How the server groups the failure modes of an asset; see `FailureList`. */
  failure_modes_by: 16,
  /** Above 0 a task is done at its asset's label, also where it has a parameter. */
  scan_assets_only: 17,
  /** Between "||||"; the first entry is the length of the shortest password. */
  password_rules: 18,
  /** "1": a work order is only finished with all its tasks done. */
  tasks_required: 22,
  /** Above 0 the server gives the failure mechanisms of the chosen failure mode. */
  mechanisms_by_mode: 24,
  /** What the confirmation asks for: 0 nothing, 2 downtime, 3 losses, else both. */
  confirmed_costs: 26,
  /** Flags between commas: which levels of the failure analysis have a remark. */
  failure_remarks: 27,
  /** Above 0 the notifications are fetched, for sites without a notification server. */
  poll_notifications: 29,
  /** "1" takes the photo library away: photos are taken on the spot. */
  no_photo_library: 31,
  /** "1": the failure's impact has to be given. */
  impact_required: 33,
  /** "1": the user has to choose a request's priority. */
  no_default_priority: 34,
  /** "1": the server gives the causes of the chosen mechanism. */
  causes_by_mechanism: 37,
  /** Above 0 the server gives the solutions for the chosen cause. */
  solutions_by_cause: 38,
  /** "1": the user is preset as the requester of an issue or a return, "2": nobody else can be. */
  issue_requester: 39,
  /** Who takes or returns a tool: 1 proposes the user, 2 allows nobody else. */
  tool_holder: 40,
  /** "1": readings may come from a handheld measuring device. */
  measuring_device: 43,
  /** Where issues may go; see `issueConfig`. */
  issue_destinations: 46,
  /** What work orders hold of a failure: 1 its impact, 2 the error message, 3 both. */
  failure_details: 48,
  /** Other than "0" requesters don't confirm the work. */
  no_request_confirmation: 49,
  /** Flags between commas: the rows for allocated time and hours, worked time and hours that the site leaves out. */
  hidden_employee_fields: 51,
  /** Flags between commas; see `hiddenRequestFields`. */
  hidden_request_fields: 52,
  /** Unless it is other than "1", a permit's levels show which roles may sign. */
  permit_roles: 54,
  /** "1": each result of a task needs a photo; the code of a type: only in its work orders. */
  task_photos: 55,
  /** "1": the responsible has to be named. */
  responsible_required: 56,
  /** Whether start and finish of a work order can be changed; see `isSwitchedOn`. */
  edit_work_times: 58,
  /** Whether the status of a work order can be changed; see `isSwitchedOn`. */
  edit_work_status: 59,
  /** The roles that can't choose where an issue goes, between commas. */
  bound_issue_roles: 63,
  /** "1": issues are approved before they are submitted, "2": in place of that. */
  issue_approval: 66,
  /** "1": a project's manager may validate it. */
  managers_validate: 67,
  /** Where it is set, permits are signed by hand. */
  permit_signature: 68,
  /** Flags between commas; the first shows the cost centre. */
  issue_fields: 70,
  /** Above 0 a spare part may lie in several stocks. */
  several_stocks: 71,
  /** Unless it is other than "1", a receipt from a supplier names him. */
  receipt_supplier_required: 76,
  /** A list; its first entry "2": a request needs a description. */
  request_description: 77,
  /** A list; its first entry "1": requisitions may be for a work order. */
  requisitions_of_work_orders: 80,
  /** A list; its first entry "1": purchase orders are approved step by step on the server. */
  order_approval: 81,
  /** In percent; 70 where it isn't set. */
  photo_quality: 82,
  /** Other than "1", a tool goes out without a work order, too. */
  tools_for_work_orders: 84,
  /** Above 0 work orders can be printed. */
  print_work_orders: 86,
  /** Which companies the asset register hides. */
  hidden_companies: 87,
  /** A list; its first entry is the speciality that a request begins with. */
  request_default_speciality: 90,
  /** Above 0 who accepts a request is proposed to do the work. */
  allocate_to_validator: 91,
  /** "0": a request's work order is scheduled without choosing who does it. */
  allocate_requests: 92,
  /** Other than "0" a new request or work order begins with the camera. */
  photo_first: 93,
  /** The signature of issues and returns: 0 for none, 1 required, else possible. */
  document_signature: 95,
} as const;

/** Of the photos in a new request or work order, in percent. */
export const photoQuality = (photo_quality: string): number => Number(photo_quality || 90) || 70;

/** Which rows a site leaves out of its requests. */
export function hiddenRequestFields(hidden_request_fields: string) {
  const [impact, failure_mode, error_message] = hidden_request_fields.split(',').map((flag) => flag === '1');
  return { impact, failure_mode, error_message };
}

/** Which of the rows for supplier and manufacturer a site hides: each by a 0 or nothing in its place. */
export function hiddenCompanies(hidden_companies: string): { supplier: boolean; manufacturer: boolean } {
  const [supplier, manufacturer] = hidden_companies
    ? hidden_companies.split(',').map((flag) => Number(flag) === 0)
    : [];
  return { supplier: supplier ?? false, manufacturer: manufacturer ?? false };
}

/** A flag for all users or, as a list, by role. A list switches it on, never off. */
export function isSwitchedOn(value: string, role: number | null, otherwise: boolean): boolean {
  if (Number(value || NaN) === 1 || Number(value.split(',')[role ?? -1] || NaN) === 1) return true;
  return Number(value || NaN) === 0 ? false : otherwise;
}
