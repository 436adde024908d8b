import { DurationParams, proposedDuration, typedMinutes } from './duration';

/** Summer time begins on 29 March 2026 at 2:00. */
beforeEach(() => void vi.stubEnv('TZ', 'Europe/Berlin'));
afterAll(() => void vi.unstubAllEnvs());

const now = '2026-03-29T12:00:00';
const times = {
  wo_creation_time: '2026-03-29 11:00:00',
  wo_failure_time: '2026-03-29 10:00:00',
  wo_schedule_time: '2026-03-29 09:00:00',
  wo_start_time: '2026-03-29 08:00:00',
  wo_last_start_time: '2026-03-29 07:00:00',
};
const none = {
  wo_failure_time: '0000-00-00 00:00:00',
  wo_last_start_time: 0,
  wo_start_time: '',
  wo_schedule_time: '0',
};

it.each<[string, Partial<DurationParams>, string]>([
  ['corrective work since the failure', { ...times, wo_type: 'CORR' }, '02:00'],
  [
    'corrective work since its creation',
    { ...times, ...none, wo_type: 'CORR', wo_start_time: times.wo_start_time },
    '01:00',
  ],
  ['other work since the last start', { ...times, wo_type: 'PREV' }, '05:00'],
  ['other work since the first start', { ...times, wo_last_start_time: null }, '04:00'],
  ['other work since its schedule', { ...times, wo_last_start_time: null, wo_start_time: 0 }, '03:00'],
  ['other work since its creation', { ...times, ...none }, '01:00'],
  ['no time at all', none, '00:00'],
  ['a schedule to come', { wo_schedule_time: '2026-03-30 08:00:00' }, '00:00'],
  ['milliseconds', { wo_creation_time: Date.parse('2026-03-29T11:45:00+02:00') }, '00:15'],
  ['a half minute and more', { wo_creation_time: '2026-03-29 10:00:29' }, '02:00'],
  ['less than half a minute', { wo_creation_time: '2026-03-29 10:00:31' }, '01:59'],
  ['many hours, one of them skipped by the clock', { wo_creation_time: '2026-03-24 00:55:00' }, '130:05'],
  [
    'planned hours',
    {
      field: 'wo_allocated_hour',
      times: { scheduled_time: '2026-03-30T08:00:00Z', target_time: '2026-03-30 10:30:00' },
    },
    '02:30',
  ],
  [
    'planned hours without an end',
    { field: 'wo_allocated_hour', times: { scheduled_time: '2026-03-30 08:00:00' } },
    '00:00',
  ],
  ['planned hours without a start', { field: 'wo_allocated_hour', times: { target_time: '2026-03-30 08:00:00' } }, ':'],
  ['hours worked', { field: 'wo_worked_hour', wo_worked_time: '2026-03-29T11:30:00.000Z' }, '00:30'],
  ['hours worked since no time', { ...times, field: 'wo_worked_hour' }, ':'],
  ['a field of the site', { ...times, field: 'free_3' }, ':'],
])('proposes a duration: %s', (_, params, expected) => {
  expect(proposedDuration({ field: 'wo_downtime', ...params }, new Date(now)).join(':')).toBe(expected);
});

it.each([
  ['45', '45'],
  ['75', '05'],
  ['053', '53'],
  ['5*#', '05'],
])('makes minutes of the keys "%s"', (keys, expected) => {
  expect([...keys].reduce((text, key) => typedMinutes(text + key), '')).toBe(expected);
});
