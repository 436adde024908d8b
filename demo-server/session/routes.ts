import { A, Bytes, M, refuse, type Area } from '../core/api';
import { drawPicture } from '../files/pictures';
import { findPerson, PASSWORD } from '../plant/people';
import { readSignOn } from './community-site';
import { communityMembers, lastUpdate, messageBoard } from './data';
import { indicators } from './indicators';

const PASSWORD_PATH = `${M}/admin/employees/current/password`;
const RESET_TOKEN = 'demoResetToken00';

interface Login {
  user_email: string;
  user_password: string;
  manufacturer?: string;
  model?: string;
}

interface PasswordChange {
  old_password: string;
  new_password: string;
  confirm_password: string;
}

export const session: Area = (api, { sessions }) => {
  api.post<Login>(
    `${M}/login`,
    ({ world, body, request }) => {
      const user = findPerson(world.people, body.user_email ?? '');
      if (user?.refused === 'locked') throw refuse(590, 'Account locked');
      if (user?.refused === 'address') throw refuse(591, 'Address refused', { ip: request.ip });
      if (!user || user.password !== body.user_password) throw refuse(401, 'Wrong user name or password');

      const { manufacturer, model } = body;
      const device = manufacturer || model ? { manufacturer: manufacturer ?? '', model: model ?? '' } : undefined;
      const stock = world.stocks[0]!;
      const location = world.locations[0]!;
      return {
        jwt: sessions.start(user.code, device, world.time()).token,
        user_rights: Object.entries(user.rights).map(([p, u]) => ({ p: Number(p), u })),
        workflows: Object.entries(user.workflows).map(([i, v]) => ({ i: Number(i), v })),
        pref: {
          stock: { id: stock.id, code: stock.code, name: stock.name },
          location: { id: location.id, code: location.code, name: location.name },
          speciality_id: user.speciality_id,
          user: {
            site_id: '00001',
            user_id: user.user_id,
            push_id: user.push_id,
            id: user.id,
            code: user.code,
            name: user.name,
            role: user.role,
            is_admin: user.is_admin,
            chat_account: user.push_id,
            im_key: '',
            role_can_be_wo_resp: user.rights[42] ? 1 : 0,
            need_pwd: user.need_pwd,
            user_email: user.email,
            user_phone: user.phone,
          },
        },
        ...messageBoard,
        last_update: lastUpdate(world),
        translations: '',
        socket: { port: String(request.socket.localPort), protocol: 'http' },
        cover: 'werk-nord.png',
      };
    },
    { open: true },
  );

  api.delete(`${M}/login`, ({ request }) => sessions.end(request.session!.token));

  api.put<PasswordChange>(PASSWORD_PATH, ({ user, body }) => {
    if (body.old_password !== user.password) throw refuse(403, 'The old password is wrong');
    if (
      !/^(?=.*[a-z])(?=.*\d)[a-z\d!.@#$%&*()^?~-]{8,}$/i.test(body.new_password) ||
      body.new_password !== body.confirm_password
    ) {
      throw refuse(400, 'The new password does not meet the rules');
    }
    user.password = body.new_password;
    user.need_pwd = 0;
  });

  api.patch<{ pxz: string; login: string }>(
    PASSWORD_PATH,
    ({ world, body, request }) => {
      if (body.pxz !== RESET_TOKEN) throw refuse(403, 'Unknown app');
      const user = findPerson(world.people, body.login ?? '');
      if (!user) throw refuse(404, 'NO_USER_FOUND');
      user.password = PASSWORD;
      user.need_pwd = 1;
      // An administrator reads the new password off the screen; everybody else gets it by mail.
      return request.user?.is_admin ? { password: PASSWORD } : {};
    },
    { open: true },
  );

  api.get(`${M}/admin/employees/:code/indicators`, ({ world, user }) => ({ indicators: indicators(world, user) }));

  api.get(`${M}/admin/employees/:code/notifications`, ({ world, user }) => {
    const mine = world.waiting.filter(({ to }) => to === user.code);
    world.waiting = world.waiting.filter(({ to }) => to !== user.code);
    return { items: mine.map(({ event }) => ({ content: event.alert, extra_type: event.type, extra_id: event.id })) };
  });

  api.put(`${M}/admin/employees/:code/geolocation`, () => ({}));

  api.get(`${A}/collaboration/employee_push_id`, ({ user }) => ({ employee_push_id: user.push_id }));

  api.get(`${A}/collaboration/community_account`, ({ world, user }) => {
    const members = communityMembers(world);
    const just_created = members.has(user.code) ? 0 : 1;
    members.add(user.code);
    return { just_created, community_account: user.push_id };
  });
  api.delete(`${A}/collaboration/community_account/:account`, ({ world, user }) => {
    communityMembers(world).delete(user.code);
  });

  api.get(
    '/spa',
    ({ query }) => {
      const member = readSignOn(query['k'] ?? '');
      const text = member ? `Welcome ${member.name} <${member.email}>` : 'This link is not valid any more.';
      return new Bytes(Buffer.from(text), 'text/plain; charset=utf-8');
    },
    { open: true },
  );

  api.get('/tarvo/mobile/version.php', () => ({ version: '2.5.41' }), { open: true });

  for (const language of ['cn', 'fr', 'en']) {
    const notice = 'Tarvo Mobile: privacy policy of the demo server. All that you enter is forgotten when it stops.';
    api.get(`/${language}/privacy`, () => new Bytes(Buffer.from(notice), 'text/plain; charset=utf-8'), { open: true });
  }

  api.get('/tarvo/misc/covers/cover_get.php', () => new Bytes(drawPicture(7, 540, 960), 'image/png'), { open: true });
};
