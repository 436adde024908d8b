export const PASSWORD = 'demo';

/** A person's role is the place in this list: some settings hold one flag for each role. */
const ROLES = ['administrator', 'supervisor', 'technician', 'storekeeper', 'requester', 'buyer'] as const;
type Role = (typeof ROLES)[number];

type Levels = Record<number, number>;
const levels = (level: number, ...numbers: number[]): Levels => Object.fromEntries(numbers.map((n) => [n, level]));

const ALL_RIGHTS = [
  1, 2, 5, 6, 9, 10, 13, 14, 15, 16, 17, 18, 19, 20, 21, 24, 26, 32, 36, 41, 42, 45, 47, 49, 51, 53, 55, 57, 63,
];
const ALL_WORKFLOWS = Array.from({ length: 24 }, (_, at) => at + 1);

const GRANTS: Record<Role, { rights: Levels; workflows: Levels }> = {
  administrator: { rights: levels(2, ...ALL_RIGHTS), workflows: levels(1, ...ALL_WORKFLOWS) },
  supervisor: {
    rights: {
      ...levels(2, 1, 2, 5, 9, 10, 13, 17, 21, 24, 26, 32, 36, 41, 42, 47, 49, 51, 53, 55, 57, 63),
      ...levels(1, 6, 14, 15, 20, 45),
    },
    workflows: levels(1, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 12, 15, 16, 17, 19, 20, 21, 22, 24),
  },
  technician: {
    rights: { ...levels(2, 1, 13, 42, 49, 53), ...levels(1, 2, 5, 9, 10, 21, 24, 26, 47, 51, 55, 57, 63) },
    workflows: levels(1, 5, 22),
  },
  storekeeper: {
    rights: { ...levels(2, 6, 14, 16, 17, 18, 19, 32, 45), ...levels(1, 10, 15, 20) },
    workflows: levels(1, 11, 12, 13, 14, 24),
  },
  requester: { rights: levels(2, 1), workflows: {} },
  buyer: { rights: { ...levels(2, 15, 20, 32, 53), ...levels(1, 6, 14, 16, 41) }, workflows: levels(1, 4, 18) },
};

export interface Person {
  /** Of the employee record; `user_id` is that of the account. */
  id: number;
  user_id: number;
  code: string;
  name: string;
  email: string;
  phone: string;
  /** Names the person on the notification server. */
  push_id: string;
  speciality_id: number;
  role: number;
  is_admin: 0 | 1;
  rights: Levels;
  workflows: Levels;
  password: string;
  /** 1: reset by an administrator, 2: expired. */
  need_pwd: 0 | 1 | 2;
  refused?: 'locked' | 'address';
}

const PEOPLE: [name: string, role: Role, speciality_id: number][] = [
  ['Jonas Weber', 'technician', 1],
  ['Amélie Laurent', 'storekeeper', 1],
  ['Hana Suzuki', 'requester', 1],
  ['Katrin Vogel', 'supervisor', 1],
  ['Luc Moreau', 'buyer', 1],
  ['Wei Zhang', 'administrator', 4],
  ['Dieter Brandt', 'technician', 2],
  ['Nora Lindner', 'technician', 3],
  ['Olivier Petit', 'technician', 2],
  ['Farid Benali', 'technician', 1],
  ['Greta Hoffmann', 'technician', 2],
  ['Kenji Mori', 'technician', 4],
  ['Mathilde Roux', 'technician', 3],
  ['Stefan Krüger', 'technician', 1],
  ['Somchai Prasert', 'technician', 5],
  ['Linh Nguyen', 'technician', 4],
  ['Uwe Schäfer', 'technician', 5],
  ['Baptiste Girard', 'technician', 1],
  ['Jun Li', 'technician', 2],
  ['Petra Neumann', 'supervisor', 2],
  ['Étienne Faure', 'supervisor', 5],
  ['Yuki Tanaka', 'technician', 1],
  ['Ralf Zimmermann', 'storekeeper', 1],
  ['Sabine Köhler', 'requester', 1],
  ['Hugo Lambert', 'requester', 1],
  ['Mei Chen', 'requester', 1],
  ['Tobias Albrecht', 'requester', 1],
  ['Claire Dubois', 'buyer', 1],
  ['Anan Wongsa', 'technician', 3],
  ['Birgit Sommer', 'requester', 1],
  ['Pascal Renard', 'technician', 4],
  ['Lena Fischer', 'requester', 1],
  ['Hiroshi Ito', 'technician', 2],
  ['Marlene von der Heide-Lichtenberg', 'supervisor', 3],
  ['Ingrid Holm', 'storekeeper', 1],
  ['Didier Marchand', 'storekeeper', 1],
  ['Aylin Demir', 'storekeeper', 1],
  ['Ole Jensen', 'storekeeper', 1],
  ['Marta Nowak', 'buyer', 1],
  ['Henrik Dahl', 'supervisor', 1],
  ['Isabelle Caron', 'buyer', 1],
  ['Bruno Keller', 'storekeeper', 1],
  ['Solveig Berg', 'storekeeper', 1],
  ['Rosa Marquardt', 'storekeeper', 3],
  ['Ida Bergmann', 'administrator', 1],
  ['Theo Winter', 'administrator', 2],
  ['Carla Conti', 'administrator', 3],
  ['Emil Hansen', 'storekeeper', 1],
  ['Paula Ritter', 'storekeeper', 1],
  ['Ivo Novak', 'storekeeper', 1],
  ['Frieda Lorenz', 'requester', 1],
  ['Konrad Stein', 'supervisor', 1],
  ['Malik Osei', 'technician', 1],
  ['Agnes Thal', 'storekeeper', 1],
  ['Victor Blanc', 'buyer', 1],
  ['Selma Vogt', 'administrator', 1],
  ['Astrid Falk', 'supervisor', 1],
];

const plain = (name: string) =>
  name
    .normalize('NFD')
    .replace(/[^a-z]/gi, '')
    .toLowerCase();

export const createPeople = (): Person[] =>
  PEOPLE.map(([name, role, speciality_id], at) => ({
    id: 101 + at,
    user_id: 501 + at,
    code: `E${101 + at}`,
    name,
    email: `${plain(name.split(' ')[0]!)}@nord.example`,
    phone: `+49 40 5550${101 + at}`,
    push_id: `wn-${101 + at}`,
    speciality_id,
    role: ROLES.indexOf(role),
    is_admin: role === 'administrator' ? 1 : 0,
    ...GRANTS[role],
    password: PASSWORD,
    need_pwd: name === 'Olivier Petit' ? 2 : 0,
    ...(name === 'Dieter Brandt' && { refused: 'locked' }),
    ...(name === 'Nora Lindner' && { refused: 'address' }),
  }));

/** The records of the plant's past are theirs: whoever joins at the end of the list begins without any. */
export const oldHands = (people: Person[]): Person[] => people.slice(0, 50);

export function findPerson(people: Person[], login: string): Person | undefined {
  const asked = login.replaceAll(' ', '').toLowerCase();
  return people.find(({ email, phone, code }) =>
    [email, phone.replaceAll(' ', ''), code.toLowerCase()].includes(asked),
  );
}

const NOTES = { locked: 'locked', address: 'refused from this network address' };

/** The first person of each role and those who can't simply sign in; everybody else can sign in, too. */
export const accounts: { email: string; who: string }[] = createPeople()
  .slice(0, 9)
  .map(({ email, name, role, refused, need_pwd }) => ({
    email,
    who: [name, ROLES[role], refused && NOTES[refused], need_pwd && 'password expired'].filter(Boolean).join(', '),
  }));
