import { contentType, makePdf } from '../files/data';
import { drawPicture } from '../files/pictures';
import { NO_TIME, sample } from '../plant/world';
import { Bytes } from '../core/api';

export interface ErrorMessage {
  error_message_id: number;
  error_message: string;
  error_message_description: string;
  error_message_creation_time: string;
  error_message_creator: string;
  error_message_last_update_time: string;
  error_message_updater: string;
}

const MESSAGES = [
  'E001 Emergency stop pressed',
  'E002 Guard door open',
  'E014 Hydraulic oil temperature too high',
  'E015 Hydraulic oil level low',
  'E021 Vacuum not reached',
  'E022 Vacuum valve does not close',
  'E030 Die temperature out of range',
  'E031 Spraying unit: nozzle blocked',
  'E040 Robot: collision detected',
  'E041 Robot: gripper does not report "closed"',
  'E050 Burner flame lost',
  'E051 Gas pressure too low',
  'E052 Temperaturfühler Schmelzbad: Leitungsbruch oder Kurzschluss am Eingang der Steuerung',
  'E060 Spindle vibration above limit',
  'E061 Tool not clamped',
  'E062 Chip conveyor overload',
  'E070 Compressor: final pressure not reached',
  'E071 Compressor: oil separator clogged',
  'E080 Cooling water flow too low',
  'E081 Pump: dry running',
  'E082 Motor overload relay tripped',
  'E090 Conveyor: belt slip',
  'E091 Conveyor: light barrier dirty',
  'E100 Communication with the controller lost',
  'E101 Battery of the controller empty',
  'E110 Crane: rope slack',
  'E111 Crane: overload',
  'E120 Curing oven: fan failure',
  'E121 Powder recovery: differential pressure high',
  'E130 Leak test: reference part not accepted',
  'E140 X-ray cabin: door contact',
  'E150 Access denied: unknown badge',
  'E160 UPS on battery',
];

const DESCRIPTIONS = [
  '<p>Release the button and <b>acknowledge</b> on the panel.</p>',
  '',
  '<p>Check in this order:</p><ol><li>cooling water valve</li><li>heat exchanger</li><li>oil level</li></ol>' +
    '<script>document.title = "unsafe"</script><img src="missing.png" onerror="document.title = \'unsafe\'">',
];

export const errorMessages = sample(({ time, people }): ErrorMessage[] =>
  MESSAGES.map((error_message, at) => ({
    error_message_id: at + 1,
    error_message,
    error_message_description: DESCRIPTIONS[at] ?? '',
    error_message_creation_time: time(-24 * (400 - at * 9)),
    error_message_creator: people[3]!.name,
    error_message_last_update_time: at % 3 ? NO_TIME : time(-24 * (40 - at) - 5),
    error_message_updater: at % 3 ? '' : people[5]!.name,
  })),
);

/** Closed work orders that name an error message. */
export const errorHistory = sample(({ time, assets }) =>
  [
    { id: 9001, name: 'Emergency stop on the trimming press', asset: 'TP-210', message: 1, time: time(-30) },
    { id: 9002, name: 'Oil cooler cleaned', asset: 'DC-210-H', message: 3, time: time(-75) },
    { id: 9003, name: 'Heat exchanger replaced', asset: 'DC-230-H', message: 3, time: time(-24 * 31) },
    { id: 9004, name: 'Conveyor stops without a reason', asset: 'A/B#1', message: 3, time: NO_TIME },
  ].map(({ asset, ...order }) => ({ ...order, asset: assets.find(({ code }) => code === asset)! })),
);

export const documentTypes = [
  'Manuals',
  'Circuit diagrams',
  'Safety sheets',
  'Work instructions',
  'Certificates',
  'Drawings',
  'Photos',
].map((name, at) => ({ id: at + 1, name }));

export const documents = sample(({ assets }) =>
  assets.slice(0, 32).map((asset, at) => {
    const type = documentTypes[at % documentTypes.length]!;
    return {
      code: `DOC-${at + 1}`,
      name: `${type.name}: ${asset.name}`,
      ext: type.name === 'Photos' ? 'png' : 'pdf',
      doc_type_id: type.id,
      asset,
    };
  }),
);

export const documentFile = (code: string, ext: string): Bytes =>
  new Bytes(ext === 'png' ? drawPicture(code.length, 800, 600) : makePdf(code), contentType(ext));
