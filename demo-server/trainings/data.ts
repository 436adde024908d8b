import { NO_TIME, sample, type World } from '../plant/world';

const TRAININGS: [code: string, name: string, type: string][] = [
  ['SAF-01', 'Annual safety instruction', 'Instruction'],
  ['SAF-02', 'Lock, tag and try', 'Instruction'],
  ['HYD#1', 'Hydraulic units: relieve, open, bleed', 'Workshop'],
  [
    'A/B-07',
    'Unterweisung Förderband zwischen Linie A und B mit Notfallübung und Begehung der Fluchtwege',
    'Instruction',
  ],
  ['GAS-03', 'Work on gas pipes', 'Course with exam'],
  ['CRN-01', 'Crane operator', 'Course with exam'],
  ['CRN-02', 'Slinging loads', 'Workshop'],
  ['FLT-01', 'Forklift driver', 'Course with exam'],
  ['ROB-01', 'Robots in setting mode', 'Workshop'],
  ['FIR-01', 'Fire watch', 'Instruction'],
  ['FIR-02', 'Using extinguishers', 'Exercise'],
  ['AID-01', 'First aid', 'Course'],
  ['ELE-01', 'Switching operations up to 1000 V', 'Course with exam'],
  ['CHE-01', 'Handling pre-treatment baths', 'Instruction'],
  ['NOI-01', 'Hearing protection', 'Instruction'],
  ['LAD-01', 'Ladders and working platforms', 'Instruction'],
  ['CFS-01', 'Confined spaces', 'Exercise'],
  ['ENV-01', 'Sorting hazardous waste', 'Instruction'],
];

const DESCRIPTION =
  '<p>You learn how to make a hydraulic unit <b>safe</b> before you open it.</p><ul><li>Relieve the accumulator</li>' +
  '<li>Support raised cylinders</li><li>Check the gauge: 0 bar</li></ul>' +
  '<script>document.title = "unsafe"</script>';

export const trainings = sample(({ people, newId }) =>
  TRAININGS.map(([training_code, training_name, training_type], at) => ({
    training_code,
    training_name,
    training_type,
    training_description: at === 2 ? DESCRIPTION : `<p>${training_name}: two hours, with the safety engineer.</p>`,
    files: at === 2 ? [1, 2, 4] : [],
    assigned: people
      .filter(({ rights }) => rights[55])
      .map(({ code }) => ({ person: code, training_employee_id: newId(), training_completed: at % 4 === 3 ? 1 : 0 })),
  })),
);

/** Years between two tests, what is tested, by which assets. */
const TESTS: [years: number, name: string, type: string, assets: string][] = [
  [1, 'Crane inspection', 'Lifting gear', 'CR-101,CR-105,CR-201'],
  [1, 'Forklift inspection', 'Industrial trucks', 'FL-601,FL-602,FL-603'],
  [5, 'Internal inspection of the pressure vessel', 'Pressure equipment', 'CO-501,CO-502,CO-503'],
  [2, 'Prüfung der Gaswarnanlage und der Absperrventile am Schachtschmelzofen', 'Gas', 'SF-110,SF-120'],
  [4, 'Electrical safety', 'Electrics', 'DC-210,DC-220,DC-230,PC-401'],
  [1, 'Transformer oil', 'Electrics', 'TR-501'],
];

type Renewals<Prefix extends string> = Record<
  `${Prefix}_${'issue_date' | 'expiration_date' | 'review_date' | 'issuer' | 'remarks'}`,
  string
>[];

/** The last ones of a row that goes on every few years; the newest ends so many days from now. */
function renewals<Prefix extends string>(world: World, prefix: Prefix, years: number, days: number, count: number) {
  return Array.from({ length: count }, (_, at) => {
    const end = days - at * 365 * years;
    return {
      [`${prefix}_issue_date`]: world.day(end - 365 * years),
      [`${prefix}_expiration_date`]: world.day(end),
      [`${prefix}_review_date`]: at ? world.day(end - 30) : NO_TIME.slice(0, 10),
      [`${prefix}_issuer`]: at % 2 ? 'Prüfstelle Harburg' : 'Inspection body Nord',
      [`${prefix}_remarks`]: at ? '' : 'No defects',
    };
  }) as Renewals<Prefix>;
}

/** Some have run out, some do so soon, and the last has never been issued. */
const DAYS = [-12, 9, 48, 210, 330];

export const tests = sample((world) => {
  const all = TESTS.flatMap(([years, test_name, test_type, assets]) =>
    assets.split(',').map((code) => ({ years, test_name, test_type, code })),
  );
  return all.map(({ years, test_name, test_type, code }, at) => ({
    test_id: 301 + at,
    test_number: `RT-${String(at + 1).padStart(3, '0')}`,
    test_name,
    test_type,
    asset: `${code} ${world.assets.find((asset) => asset.code === code)!.name}`,
    renewals: renewals(world, 'test_renewal', years, DAYS[at % 5]!, at === all.length - 1 ? 0 : 1 + (at % 3)),
    files: at % 3 ? [] : [2, 7],
  }));
});

const CERTIFICATES = [
  'Crane operator',
  'Forklift driver',
  'First aider',
  'Welder EN ISO 9606-1',
  'Elektrofachkraft für festgelegte Tätigkeiten an Druckgießmaschinen und Robotern',
  'Gas specialist',
];

export const certificates = sample((world) =>
  world.people
    .filter(({ role }) => role === 2)
    .map((person, at, all) => ({
      id: 701 + at,
      item: {
        certificate_number: `C-${2100 + at * 7}`,
        certificate_name: CERTIFICATES[at % CERTIFICATES.length]!,
        employee: `${person.code} ${person.name}`,
        type: at % 3 ? 'Qualification' : 'Licence',
      },
      details: renewals(world, 'certificate_renewal', 2, DAYS[(at + 1) % 5]!, at === all.length - 1 ? 0 : 1 + (at % 2)),
    })),
);
