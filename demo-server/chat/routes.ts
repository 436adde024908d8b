import { A, Bytes, type Call, found, need, page, refuse, type Area } from '../core/api';
import { pictures } from '../employees/routes';
import type { Person } from '../plant/people';
import type { World } from '../plant/world';
import {
  type Card,
  CHAT,
  type Discussion,
  discussions,
  isMember,
  type Message,
  messageFor,
  nameFor,
  othersOf,
  peopleOf,
  see,
  unread,
} from './data';

const C = `${A}/collaboration`;
const HISTORY_PAGE = 30;

interface SentMessage {
  message_text: string;
  message_type: string;
  message_object?: Card;
}

/** The discussion of the path, for its members only. */
function mine<Body>({ world, user, params }: Call<Body>): Discussion {
  need(user, CHAT);
  const discussion = found(discussions(world).find(({ id }) => id === Number(params['id'])));
  if (!isMember(discussion, user)) throw refuse(403, 'You are not a member of this discussion.');
  return discussion;
}

function owned<Body>(call: Call<Body>): Discussion {
  const discussion = mine(call);
  if (discussion.type !== 'group' || discussion.owner !== call.user) {
    throw refuse(403, 'Only the owner can change the group.');
  }
  return discussion;
}

const pictureFor = (world: World, discussion: Discussion, user: Person) =>
  discussion.type === 'group' ? '' : (pictures(world).get(othersOf(discussion, user)[0]?.id ?? 0) ?? '');

export const chat: Area = (api) => {
  api.get(`${C}/discussions`, ({ world, user, query }) => {
    need(user, CHAT);
    const all = discussions(world)
      .filter((discussion) => isMember(discussion, user))
      .map((discussion) => ({ discussion, name: nameFor(discussion, user), last: discussion.messages.at(-1) }))
      .sort((a, b) => (b.last?.time ?? b.discussion.created).localeCompare(a.last?.time ?? a.discussion.created));
    return {
      items: page(all, query, ['name'], 50).map(({ discussion, name, last }) => ({
        id: discussion.id,
        name,
        type: discussion.type,
        base64: pictureFor(world, discussion, user),
        unReadMsgCount: unread(discussion, user),
        ...(last && { lastMessage: messageFor(discussion, last, user) }),
      })),
      totalUnreadCount: all.reduce((total, { discussion }) => total + unread(discussion, user), 0),
      not_read_messages: all.flatMap(({ discussion: { id: thread_id, messages } }) =>
        messages
          .filter(({ author, status }) => author !== user && status === 'sent')
          .map(({ id, author }) => ({ message_id: id, thread_id, author_push_id: author.push_id })),
      ),
      my_base64: pictures(world).get(user.id) ?? '',
    };
  });

  api.post<{ users_id: number[]; discussion_group_name: string }>(`${C}/discussions`, ({ world, user, body }) => {
    need(user, CHAT);
    const people = peopleOf(world, body.users_id);
    const group = people.length > 1;
    const known = discussions(world).find(
      (discussion) =>
        !group && discussion.type === 'single' && [user, people[0]!].every((p) => isMember(discussion, p)),
    );
    const discussion: Discussion = known ?? {
      id: world.newId(),
      name: group ? body.discussion_group_name || [user, ...people].map(({ name }) => name).join(', ') : '',
      type: group ? 'group' : 'single',
      owner: user,
      members: [user, ...people].map((person) => ({ id: world.newId(), person })),
      messages: [],
      created: world.time(),
      seen: {},
    };
    if (!known) discussions(world).push(discussion);
    return {
      result: known ? 'exists' : 'inserted',
      id: discussion.id,
      name: nameFor(discussion, user),
      base64: pictureFor(world, discussion, user),
    };
  });

  /** The newest messages, or those before the one named. */
  api.get(`${C}/discussions/:id`, (call) => {
    const discussion = mine(call);
    const { messages } = discussion;
    const { p = '1', last_message_id } = call.query;
    if (Number(p) > 1 && !last_message_id) throw refuse(400, 'Which message is the oldest?');
    const end = last_message_id ? messages.findIndex(({ id }) => id >= Number(last_message_id)) : messages.length;
    if (!last_message_id) see(discussion, call.user);
    const items = messages.slice(Math.max(0, end - HISTORY_PAGE), Math.max(0, end));
    return { items: items.map((message) => messageFor(discussion, message, call.user)), pageIndex: Number(p) };
  });

  api.post<SentMessage>(`${C}/discussions/:id/messages`, async (call) => {
    const { world, user, body, request } = call;
    const discussion = mine(call);
    const message: Message = {
      id: 0,
      author: user,
      time: world.time(),
      type: 'text',
      text: '',
      base64: '',
      duration: 0,
      status: 'sent',
    };
    if (request.isMultipart()) {
      for await (const part of request.parts()) {
        if (part.type !== 'file') {
          if (part.fieldname === 'duration') message.duration = Number(part.value);
          if (part.fieldname === 'type') message.type = part.value as Message['type'];
          continue;
        }
        const bytes = await part.toBuffer();
        message.base64 = `data:image/jpeg;base64,${bytes.toString('base64')}`;
        // What a recording is can be seen from its first bytes only: it comes as a part of a form.
        message.sound = { bytes, type: bytes.includes('ftyp') ? 'audio/mp4' : 'audio/webm' };
      }
      if (!message.sound) throw refuse(400, 'No file was sent');
      if (message.type === 'voice') message.base64 = '';
      else if (message.type === 'image') delete message.sound;
      else throw refuse(400, 'Neither a picture nor a recording');
    } else {
      const { message_text, message_type, message_object } = body;
      if (message_type === 'custom' ? !message_object?.id : message_type !== 'text' || !message_text) {
        throw refuse(400, 'The message is empty.');
      }
      Object.assign(message, { type: message_type, text: message_text, card: message_object });
    }
    // An upload takes its time: the number says when the message was there.
    message.id = world.newId();
    discussion.messages.push(message);
    see(discussion, user);
    const delivered = discussion.members.map(({ person }) => {
      const object = messageFor(discussion, message, person);
      const alert = `${user.name}: ${message.text || message.card?.content || message.type}`;
      return call.push(person, { type: 'chat', alert, id: discussion.id, object }) && person !== user;
    });
    return { id: message.id, not_sent: delivered.includes(true) ? 0 : 1 };
  });

  api.get(`${C}/discussions/:id/files/:message`, (call) => {
    const { sound } = found(mine(call).messages.find(({ id }) => id === Number(call.params['message'])));
    const { bytes, type } = found(sound);
    return new Bytes(bytes, type);
  });

  api.patch<{ field: string; value: string }>(`${C}/discussions/:id`, (call) => {
    const discussion = owned(call);
    if (call.body.field !== 'discussion_group_name') throw refuse(400, 'Unknown field');
    discussion.name = call.body.value;
  });

  api.put<{ users_id: number[] }>(`${C}/discussions/:id/members`, (call) => {
    const discussion = owned(call);
    for (const person of peopleOf(call.world, call.body.users_id)) {
      if (!isMember(discussion, person)) discussion.members.push({ id: call.world.newId(), person });
    }
  });

  api.get(`${C}/discussions/:id/groups`, (call) => {
    const { members, owner, name } = mine(call);
    return {
      items: members.map(({ id, person }) => ({
        discussion_group_id: id,
        employee_code: person.code,
        employee_name: person.name,
        base64: pictures(call.world).get(person.id) ?? '',
        isOwner: person === owner,
      })),
      am_owner: owner === call.user ? 1 : 0,
      discussion_group_name: name,
    };
  });

  api.delete(`${C}/discussions/:id/groups/:member`, (call) => {
    const { members, owner } = owned(call);
    const member = found(members.find(({ id }) => id === Number(call.params['member'])));
    if (member.person === owner) throw refuse(403, 'The owner stays.');
    members.splice(members.indexOf(member), 1);
  });

  api.get(`${C}/accounts_v2`, ({ world, user, query }) => {
    need(user, CHAT);
    const people = world.people.filter((person) => person.rights[CHAT] && (query['not_me'] !== '1' || person !== user));
    return {
      items: page(people, query, ['code', 'name']).map(({ id, user_id, code, name, speciality_id }) => ({
        ...{ id: user_id, code, name },
        role: world.specialities.find((speciality) => speciality.id === speciality_id)!.name,
        base64: pictures(world).get(id) ?? '',
      })),
    };
  });

  api.post<{ thread_id: number; report_reason: string }>(`${C}/reports`, (call) => {
    mine({ ...call, params: { id: String(call.body.thread_id) } });
    if (!call.body.report_reason) throw refuse(400, 'The reason is missing.');
  });
};
