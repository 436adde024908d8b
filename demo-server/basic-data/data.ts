/** The numbered settings; those left out keep the app's defaults. */
const CONFIG: Record<number, string> = {
  /** Position reports. */
  5: '0',
  /** Speciality of a work order. */
  10: '1',
  /** Failure mode, mechanism, cause and activity: shown. */
  11: '1,1,1,1',
  12: 'EUR',
  /** A label names the asset, also for readings. */
  17: '1',
  /** Least length of a password. */
  18: '8||||',
  /** Preventive work ends with all its tasks done. */
  22: '1',
  /** The server offers the mechanisms that belong to the failure mode. */
  24: '1',
  /** Downtime and production losses in the confirmation. */
  26: '1',
  /** Remarks on failure mode, mechanism, cause and solution. */
  27: '0,0,1,0',
  /** Notifications come through the node server, not by polling. */
  29: '0',
  /** Issues go to work orders, stocks, suppliers, assets and contracts. */
  46: '4',
  /** Work orders show the error message and the impact of the failure. */
  48: '3',
  /** Prices of spare parts and, in the edit form, start and finish: by role. */
  50: '1,1,0,1,0,1',
  58: '1,1,0,0,0,0',
  /** A spare part may lie in several stocks. */
  71: '1',
  /** Issues may be approved before they are submitted, name their cost centre, and are signed for. */
  66: '1',
  70: '1',
  95: '2',
  /** A project's manager may validate it. */
  67: '1',
  /** Work permits are signed by hand. */
  68: '1',
  /** Validations of finished work. */
  79: '2',
  /** Requisitions from a work order. */
  80: '1',
  /** Purchase orders are approved in several steps. */
  81: '1',
  /** Quality of photos, in percent. */
  82: '70',
  /** Work orders can be printed. */
  86: '1',
  /** Task results are chosen in the row. */
  88: '1',
  /** No signature for the acceptance of a repair. */
  89: '0',
};

let lastId = 0;
const entry = (code: string, name: string) => ({ id: ++lastId, code, name });
const entries = (texts: Record<string, string>) => Object.entries(texts).map(([code, name]) => entry(code, name));

const inRequests = (texts: Record<string, string>, hidden: string[] = []) =>
  entries(texts).map((type) => ({ ...type, in_mr: hidden.includes(type.code) ? 0 : 1 }));

const priorities = () =>
  [
    { ...entry('1', 'At once'), color: '#c62828' },
    { ...entry('2', 'Today'), color: '#ef6c00' },
    { ...entry('3', 'This week'), color: '#1565c0' },
    { ...entry('4', 'At the next standstill'), color: '#546e7a' },
  ].map((priority) => ({ ...priority, in_mr: priority.code === '4' ? 0 : 1 }));

interface Freefield {
  module: string;
  name: string;
  description: string;
  type: 'text' | 'number' | 'date' | 'datetime' | 'time' | 'select' | 'multiple' | 'cascade' | 'scan';
  required: string;
  readonly: 0 | 1;
  unit: string;
  /** Codes of the work-order types that have the field; "confirm" for the confirmation. */
  status?: string;
}

/** The fields of one kind of record: label, type and marks; they are named prefix_1, prefix_2 ... */
const fields = (
  module: string,
  prefix: string,
  ...definitions: [description: string, type: Freefield['type'], marks?: Partial<Freefield>][]
): Freefield[] =>
  definitions.map(([description, type, marks], at) => ({
    module,
    name: `${prefix}_${at + 1}`,
    description,
    type,
    required: '0',
    readonly: 0,
    unit: '',
    ...marks,
  }));

const FREEFIELDS = [
  ...fields(
    'wo',
    'wo_ff',
    ['Shift', 'select'],
    ['Energy isolated by', 'text', { required: 'SAF,start', status: 'SAF,BD' }],
    ['Machine hours', 'number', { unit: 'h' }],
    ['Parts cleaned', 'multiple', { status: 'PM,INS,LUB' }],
    ['Restart planned', 'datetime', { status: 'BD,REP' }],
    ['Production informed', 'select', { status: 'confirm' }],
  ),
  ...fields('wo_permit', 'permit_ff', ['Gas measurement', 'number', { unit: '% LEL' }], ['Fire watch until', 'time']),
  ...fields('mr_list', 'mr_ff', ['Product on the line', 'text'], ['Safety risk', 'select'], ['Seen first on', 'date']),
  ...fields(
    'asset_register',
    'asset_ff',
    ['Power', 'number', { unit: 'kW' }],
    ['Year of construction', 'text'],
    ['Inspection plate', 'scan'],
    ['Building and room', 'cascade'],
  ),
  ...fields(
    'asset_calibration',
    'calibration_ff',
    ['Room temperature', 'number', { unit: '°C' }],
    ['Certificate', 'text'],
  ),
  ...fields('moulds', 'mould_ff', ['Cavities', 'number'], ['Steel', 'text']),
  ...fields(
    'eng_maintenance_plan',
    'mp_ff',
    ['Standstill needed', 'select'],
    ['Legal basis', 'text'],
    ['Valid until', 'date'],
  ),
  ...fields(
    'eng_mp_task',
    'mp_task_ff',
    ['Tool', 'text'],
    ['Limit', 'text'],
    ['A', 'text'],
    ['B', 'text'],
    ['C', 'text'],
  ),
  ...fields('eng_project', 'project_ff', ['Cost centre', 'text'], ['Approved on', 'date']),
  ...fields('pur_requisition', 'requisition_ff', ['Reason', 'select', { required: '1' }], ['Offer number', 'text']),
  ...fields('pur_requisition_deta', 'requisition_details_ff', ['Drawing', 'text'], ['Wanted colour', 'text']),
  ...fields('pur_supplier', 'supplier_ff', ['Customer number', 'text'], ['Delivery time', 'number', { unit: 'd' }]),
  ...fields('risk_training', 'training_ff', ['Language', 'select'], ['Room', 'text']),
  ...fields('sp_list', 'sp_ff', ['Material', 'text'], ['Shelf life', 'date']),
  ...fields('sp_tool', 'tool_ff', ['Checked until', 'date'], ['Case', 'text']),
  ...fields('sp_issue', 'issue_ff', ['Bring to building', 'cascade'], ['Room', 'cascade']),
  ...fields('sp_issue_details', 'issue_details_ff', ['Batch', 'scan'], ['Remark', 'text']),
  ...fields('sp_receipt', 'receipt_ff', ['Parcels', 'number'], ['Carrier', 'text']),
  ...fields('sp_receipt_details', 'receipt_details_ff', ['Batch', 'scan'], ['Best before', 'date']),
  ...fields('sp_return', 'return_ff', ['Condition', 'select'], ['Remark', 'text']),
];

const SELECTS: Record<string, string[]> = {
  wo_ff_1: ['Early', 'Late', 'Night'],
  wo_ff_4: ['Housing', 'Filter', 'Sensors', 'Floor around'],
  wo_ff_6: ['Yes', 'No'],
  wo_ft1_field_3: ['Good', 'Watch', 'Replace'],
  asset_ft1_field_4: ['gG', 'aM', 'gR'],
  asset_ft2_field_2: ['Grease KP2K', 'Gear oil CLP 220', 'Chain spray'],
  mr_ff_2: ['None', 'Possible', 'Acute'],
  mp_ff_1: ['Yes', 'No'],
  requisition_ff_1: ['Repair', 'Stock', 'Project'],
  training_ff_1: ['German', 'French', 'English'],
  return_ff_1: ['New', 'Used', 'Defective'],
};

/** More than the server gives at once. */
export const ROOMS = ['Hall A', 'Hall B', 'Verwaltungsgebäude', 'Utilities building'].flatMap((building) =>
  Array.from({ length: 18 }, (_, at) => ({ value: `${building}, room ${101 + at}` })),
);

/** The reference data that the app keeps; specialities are the plant's own. */
export const basicRecords = {
  config: Object.entries(CONFIG).map(([id, value]) => ({ id: Number(id), value })),
  types: {
    corr: inRequests({ BD: 'Breakdown', REP: 'Repair', SAF: 'Safety defect' }),
    prev: inRequests({ PM: 'Maintenance', INS: 'Inspection', LUB: 'Lubrication' }, ['LUB']),
    imp: inRequests({ MOD: 'Modification', ENE: 'Energy saving' }),
  },
  priorities: { corr: priorities(), prev: priorities(), imp: priorities() },
  f_impacts: ['Standstill', 'Reduced output', 'Quality', 'Safety', 'None'].map((name, at) => ({
    id: at + 1,
    name,
    can_request: name === 'None' ? 0 : 1,
  })),
  failure_modes: [
    {
      category: { asset_category_code: 'MECH', asset_category_name: 'Mechanical' },
      fm: entries({ LEAK: 'Leakage', VIB: 'Vibration', NOISE: 'Unusual noise', JAM: 'Jammed', BREAK: 'Broken part' }),
    },
    {
      category: { asset_category_code: 'ELEC', asset_category_name: 'Electrical' },
      fm: entries({ NOPOW: 'No power', TRIP: 'Protection tripped', SIG: 'Wrong signal' }),
    },
    {
      category: { asset_category_code: 'PROC', asset_category_name: 'Process' },
      fm: entries({ TEMP: 'Temperature out of range', PRES: 'Pressure out of range' }),
    },
  ],
  failure_mechanisms: [
    {
      failure_mechanism: { failure_mechanism_code: 'MATE', failure_mechanism_name: 'Material' },
      sub: entries({ WEAR: 'Wear', CORR: 'Corrosion', FAT: 'Fatigue', CRACK: 'Crack' }),
    },
    {
      failure_mechanism: { failure_mechanism_code: 'ELEC', failure_mechanism_name: 'Electrical' },
      sub: entries({ SHORT: 'Short circuit', OPEN: 'Open circuit' }),
    },
    {
      failure_mechanism: { failure_mechanism_code: 'CONT', failure_mechanism_name: 'Contamination' },
      sub: entries({ CLOG: 'Clogging', DIRT: 'Dirt on a sensor' }),
    },
  ],
  failure_causes: [
    {
      failure_cause: { failure_cause_code: 'OPER', failure_cause_name: 'Operation' },
      sub: entries({ OVER: 'Overload', ERR: 'Operating error' }),
    },
    {
      failure_cause: { failure_cause_code: 'MAIN', failure_cause_name: 'Maintenance' },
      sub: entries({ LUBR: 'Missing lubrication', ASSY: 'Wrong assembly' }),
    },
    {
      failure_cause: { failure_cause_code: 'DESI', failure_cause_name: 'Design' },
      sub: entries({ MAT: 'Unsuitable material', DIM: 'Undersized part' }),
    },
  ],
  maintenance_activities: entries({
    REPL: 'Replaced',
    REPA: 'Repaired',
    ADJ: 'Adjusted',
    CLEAN: 'Cleaned',
    LUBD: 'Lubricated',
    RESET: 'Reset',
  }),
  freefields: FREEFIELDS,
  freetables: [
    { module: 'wo', name: 'wo_ft1', description: 'Measured values' },
    { module: 'wo', name: 'wo_ft2', description: 'Waste' },
    { module: 'asset_register', name: 'asset_register_ft1', description: 'Fuses' },
    { module: 'asset_register', name: 'asset_register_ft2', description: 'Lubrication points' },
  ],
  selects: Object.entries(SELECTS).flatMap(([field, values]) => values.map((value) => ({ field, value }))),
};
