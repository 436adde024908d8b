import type { Person } from '../plant/people';
import type { World } from '../plant/world';

interface Step {
  name: string;
  type: 'text' | 'date_time' | 'checkbox' | 'select' | 'employee';
  options?: string[];
  optional?: true;
}

interface Level {
  label: string;
  description: string;
  /** The roles that may sign it. */
  roles: string[];
  steps: Step[];
}

export interface Template {
  id: number;
  code: string;
  name: string;
  have_supplier: 0 | 1;
  levels: Level[];
}

const RELEASE: Level = {
  label: 'Release of the workplace',
  description: 'The supervisor has seen the workplace and releases it.',
  roles: ['supervisor', 'technician'],
  steps: [{ name: 'Valid until', type: 'date_time' }],
};

const template = (id: number, code: string, name: string, levels: Level[], have_supplier: 0 | 1 = 0): Template => ({
  ...{ id, code, name, have_supplier, levels },
});

export const TEMPLATES: Template[] = [
  template(1, 'GAS', 'Work on gas pipes', [
    {
      label: 'Gas supply shut off',
      description: 'Close the main valve, let the pipe burn off, and hang your padlock on the valve.',
      roles: ['technician'],
      steps: [
        { name: 'Valves closed', type: 'checkbox', options: ['G1 main valve', 'G2 burner valve', 'G3 purge valve'] },
        { name: 'Gas in the air', type: 'select', options: ['Below 10 % LEL', '10 % LEL or more'] },
        { name: 'Remarks on the place', type: 'text', optional: true },
      ],
    },
    RELEASE,
  ]),
  template(2, 'HEISS', 'Heißarbeiten mit offener Flamme in der Ofenhalle', [
    {
      label: 'Brandschutz am Arbeitsort',
      description: 'Brennbare Stoffe im Umkreis von 10 m entfernt oder abgedeckt, Bodenöffnungen verschlossen.',
      roles: ['technician'],
      steps: [
        { name: 'Bereitgestellte Löschmittel', type: 'checkbox', options: ['Pulverlöscher', 'Löschdecke', 'Schlauch'] },
        { name: 'Brandwache', type: 'employee' },
      ],
    },
    RELEASE,
    { ...RELEASE, label: 'End of the fire watch', description: '', steps: [] },
  ]),
  template(3, 'EXT', 'Work by an outside company', [RELEASE], 1),
  template(4, 'TANK', 'Entry into tanks and pits', [RELEASE]),
  template(5, 'HIGH', 'Work above 3 m', [RELEASE]),
];

export interface Permit {
  permit_id: number;
  wp_name: string;
  permit_status: number;
  template: Template;
  creator: Person;
  permit_creation_time: string;
  permit_supplier_id: number | null;
  /** The level to be signed next. */
  next: number;
  validators: { id: number; level: number; person: Person }[];
  lines: { line_permit_id: number; level: number; step: Step; line_result: string | number[] }[];
  signatures: { level: number; person: Person; time: string; remarks: string; result: number }[];
  permit_ff_1: string | null;
  permit_ff_2: string | null;
}

export const createPermit = (
  world: World,
  wp_id: number,
  creator: Person,
  given: Partial<Permit> & { signers?: Person[] } = {},
): Permit => {
  const { signers = [], ...more } = given;
  const chosen = TEMPLATES.find(({ id }) => id === wp_id)!;
  return {
    permit_id: world.newId(),
    wp_name: chosen.name,
    permit_status: 0,
    template: chosen,
    creator,
    permit_creation_time: world.time(),
    permit_supplier_id: null,
    next: 1,
    validators: signers.map((person, at) => ({ id: world.newId(), level: at + 1, person })),
    lines: chosen.levels.flatMap(({ steps }, at) =>
      steps.map((step) => ({ line_permit_id: world.newId(), level: at + 1, step, line_result: '' })),
    ),
    signatures: [],
    permit_ff_1: null,
    permit_ff_2: null,
    ...more,
  };
};

/** As if every level had been answered and signed. */
export function signAll(world: World, permit: Permit): Permit {
  for (const line of permit.lines) {
    const { type, options = [] } = line.step;
    if (type === 'checkbox') line.line_result = options.map((_, at) => at + 1);
    if (type === 'select') line.line_result = options[0]!;
    if (type === 'date_time') line.line_result = world.time(8);
  }
  permit.signatures = permit.validators.map(({ level, person }) => ({
    ...{ level, person, time: world.time(level - 4), remarks: '', result: 6 },
  }));
  return Object.assign(permit, { permit_status: 6, next: permit.template.levels.length });
}

export const hasNoAnswer = ({ line_result }: Permit['lines'][number]): boolean => !line_result || !line_result.length;

export const isActive = ({ permit_status }: Permit): boolean => permit_status < 6;

export const maySign = ({ validators }: Permit, level: number, user: Person): boolean =>
  validators.some(({ level: own, person }) => own === level && person === user);
