import dayjs from 'dayjs';
import { refuse } from '../core/api';
import type { Receipt } from '../core/node-channel';
import { pictureUrl } from '../files/pictures';
import { findPerson, type Person } from '../plant/people';
import { sample, type World } from '../plant/world';
import { workOrders } from '../work-orders/data';
import { drawSound } from './sound';

export interface Card {
  type: string;
  id: number | string;
  content: string;
}

export interface Message {
  id: number;
  author: Person;
  time: string;
  type: 'text' | 'image' | 'voice' | 'custom';
  text: string;
  card?: Card;
  /** Of a picture. */
  base64: string;
  /** Of a voice message. */
  duration: number;
  sound?: { bytes: Buffer; type: string };
  status: 'sent' | 'received' | 'read';
}

export interface Discussion {
  id: number;
  /** Of a group; two people see each other's names. */
  name: string;
  type: 'single' | 'group';
  owner: Person;
  members: { id: number; person: Person }[];
  messages: Message[];
  created: string;
  /** The newest message that a member has seen, by their code. */
  seen: Record<string, number>;
}

/** Who may use the chat. */
export const CHAT = 53;

const PAUSE = 10;

/** Hours ago, author, text; a text in brackets is something else than a text. */
type Line = [hours: number, author: string, text: string];

const HOSE: Line[] = [
  [50, 'katrin', 'Morning Jonas. Line A stopped again at 5:40, hydraulic pressure dropped on the 840 t machine.'],
  [49.9, 'jonas', 'On my way 👍'],
  [49.2, 'jonas', '[image 1]'],
  [49.1, 'jonas', 'The hose at the clamping cylinder has had it. I change it together with the seal.'],
  [49, 'katrin', 'Is there one in stock?'],
  [48.9, 'jonas', '[sp HY-1042]'],
  [48.8, 'katrin', '✅ Perfect'],
  [3, 'katrin', '[wo 4001]'],
  [2.9, 'katrin', 'This one is yours today. The flange leaks again, please have a look before the late shift starts.'],
  [2.8, 'jonas', 'Will do. Ten minutes.'],
  [2.2, 'jonas', '[voice 7]'],
  [0.3, 'katrin', '[image 4]'],
  [0.25, 'katrin', 'Is this the part that Luc should order?'],
];

const HANDOVER = [
  'Line A runs, 412 parts, 3 rejects.',
  'Robot RB-210 lost its reference twice. Restart helped.',
  'Oil level of the hydraulic unit topped up with 4 litres.',
  'Die change done, first parts measured and released 👌',
  'Light barrier at the trimming press cleaned.',
  'Cooling water 2 degrees above normal, keep an eye on it.',
  'Nothing special tonight.',
  'Who has the key of the tool room?',
  'It hangs at the board again.',
  '⚠️ Floor in front of furnace 2 is wet.',
];

export const discussions = sample((world): Discussion[] => {
  const person = (name: string) => findPerson(world.people, `${name}@nord.example`)!;
  const message = (ago: number, author: string, text: string): Message => {
    const [, kind, value] = /^\[(\w+) (.+)\]$/.exec(text) ?? [];
    return {
      id: world.newId(),
      author: person(author),
      time: world.time(-ago),
      type: kind === 'image' || kind === 'voice' ? kind : kind ? 'custom' : 'text',
      text: kind ? '' : text,
      base64: kind === 'image' ? pictureUrl(Number(value), 400, 300) : '',
      duration: kind === 'voice' ? Number(value) : 0,
      status: 'read',
      ...(kind === 'voice' && { sound: { bytes: drawSound(Number(value)), type: 'audio/wav' } }),
      ...((kind === 'wo' || kind === 'sp') && { card: card(world, kind, value!) }),
    };
  };
  /** The first is the owner; `unread` of the last messages are new to the others. */
  const discussion = (name: string, people: string[], lines: Line[], unread = 0): Discussion => {
    const messages = lines.map((line) => message(...line));
    const seen = messages.at(-1 - unread)?.id ?? 0;
    for (const message of messages) if (message.id > seen) message.status = 'sent';
    const members = people.map((member) => ({ id: world.newId(), person: person(member) }));
    return {
      id: world.newId(),
      name,
      type: name ? 'group' : 'single',
      owner: members[0]!.person,
      members,
      messages,
      created: world.time(-1000),
      seen: Object.fromEntries(
        members.map(({ person }) => [person.code, person === messages.at(-1)?.author ? messages.at(-1)!.id : seen]),
      ),
    };
  };

  const crew = ['katrin', 'jonas', 'greta', 'stefan', 'wei'];
  const shifts = Array.from({ length: 400 }, (_, at): Line => [
    4 + (400 - at) * 3.7,
    crew[(at * 7) % crew.length]!,
    HANDOVER[(at * 3) % HANDOVER.length]!,
  ]);
  return [
    discussion('', ['katrin', 'jonas'], HOSE, 2),
    discussion('Shift handover casting hall A', crew, shifts, 1),
    discussion(
      '',
      ['jonas', 'luc'],
      [
        [27, 'jonas', 'Luc, we need two more of these before winter.'],
        [26.9, 'jonas', '[sp BE-4312]'],
        [25, 'luc', 'Ordered, they come on Thursday.'],
      ],
    ),
    discussion('', ['wei', 'katrin'], [[72, 'wei', 'The new handhelds have arrived. Who gets the first?']]),
    discussion('', ['greta', 'jonas'], [[190, 'greta', 'Thanks for taking over on Friday! 😊']]),
  ];
});

/** What a card says of its record. */
function card(world: World, type: string, id: string): Card {
  const name =
    type === 'wo'
      ? workOrders(world).find(({ wo_id }) => wo_id === Number(id))?.wo_name
      : world.spareParts.find(({ code }) => code === id)?.name;
  return { type, id: type === 'wo' ? Number(id) : id, content: `${id} ${name}` };
}

export const isMember = ({ members }: Discussion, user: Person): boolean =>
  members.some(({ person }) => person === user);

export const othersOf = ({ members }: Discussion, user: Person): Person[] =>
  members.map(({ person }) => person).filter((person) => person !== user);

export const nameFor = (discussion: Discussion, user: Person): string =>
  discussion.type === 'group' ? discussion.name : (othersOf(discussion, user)[0]?.name ?? '');

export const unread = ({ messages, seen }: Discussion, user: Person): number =>
  messages.filter(({ id, author }) => author !== user && id > (seen[user.code] ?? 0)).length;

export function see({ messages, seen }: Discussion, user: Person): void {
  seen[user.code] = messages.at(-1)?.id ?? 0;
}

/** A message as a member gets it. */
export function messageFor(discussion: Discussion, message: Message, user: Person): object {
  const { id, author, time, type, text, status, duration, base64 } = message;
  const before = discussion.messages[discussion.messages.indexOf(message) - 1];
  return {
    ...{ id, text, type, status, duration, base64 },
    thread_id: discussion.id,
    thread_name: nameFor(discussion, user),
    thread_type: discussion.type,
    sentAt: time,
    author: author.name,
    author_push_id: author.push_id,
    customObject: message.card ?? null,
    incoming: author !== user,
    showTime: !before || dayjs(time).diff(before.time, 'minute') >= PAUSE,
  };
}

/** A receipt doesn't say who sent it: only between two people it is plain. */
export function takeReceipt(world: World, { message_id, thread_id, status }: Receipt): void {
  const discussion = discussions(world).find(({ id }) => id === Number(thread_id));
  const message = discussion?.messages.find(({ id }) => id === Number(message_id));
  if (!discussion || !message) return;
  if (message.status !== 'read') message.status = status;
  if (status === 'read' && discussion.type === 'single') {
    for (const reader of othersOf(discussion, message.author)) discussion.seen[reader.code] = message.id;
  }
}

/** People whom the user names by their accounts. */
export function peopleOf({ people }: World, ids: unknown): Person[] {
  if (!Array.isArray(ids) || !ids.length) throw refuse(400, 'Nobody was chosen.');
  return ids.map((id) => {
    const person = people.find(({ user_id }) => user_id === Number(id));
    if (!person?.rights[CHAT]) throw refuse(404, 'NO_USER_FOUND');
    return person;
  });
}
