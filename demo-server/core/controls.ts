import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
import { finished } from 'node:stream/promises';
import { setTimeout as wait } from 'node:timers/promises';
import { findPerson } from '../plant/people';
import type { World } from '../plant/world';
import { A, M, refuse, type PushEvent } from './api';
import type { NodeChannel } from './node-channel';
import type { Sessions } from './sessions';

interface Rule {
  /** Method and start of the path: "GET M/engineering"; "M/" and "A/" stand for the two roots. */
  match: string;
  /** Login of the only person concerned. */
  user?: string;
  times?: number;
  delay?: number;
  refuse?: { code: number; message: string; [member: string]: unknown };
  status?: number;
  body?: unknown;
  /** Loses the connection: before the request takes effect, or after it. */
  drop?: true | 'after';
}

interface Seen {
  method: string;
  path: string;
  query: unknown;
  body: unknown;
  user?: string;
}

interface Controlled {
  world: World;
  sessions: Sessions;
  node: NodeChannel;
}

/**
 * Browsers send a request again by themselves when a connection that they have used before ends without a word. A word
 * that is no answer fails the request at once, so that tests decide how often it arrives.
 */
async function loseConnection({ raw }: FastifyRequest): Promise<void> {
  await finished(raw.resume()).catch(() => undefined);
  await new Promise<void>((done) => raw.socket.end('lost\r\n\r\n', done));
  raw.socket.destroy();
}

/** Lets tests make the server slow, refuse, fail or speak up. */
export function addControls(app: FastifyInstance, { world, sessions, node }: Controlled): void {
  let rules: Rule[] = [];
  let seen: Seen[] = [];

  const person = (login: string) => {
    const known = findPerson(world.people, login);
    if (!known) throw refuse(404, `Nobody signs in as ${login}`);
    return known;
  };
  const caller = (request: FastifyRequest) =>
    request.user ?? findPerson(world.people, String((request.body as { user_email?: string })?.user_email ?? ''));

  app.addHook('preHandler', async (request: FastifyRequest, reply: FastifyReply) => {
    const path = request.url.split('?')[0]!;
    if (!/^\/(tarvo|api)\//.test(path)) return undefined;
    const user = caller(request);
    seen = [
      ...seen.slice(-999),
      { method: request.method, path, query: request.query, body: request.body, user: user?.email },
    ];

    const rule = rules.find(({ match, user: only }) => {
      const [method, start = ''] = match.split(' ');
      const full = start.replace(/^M\//, `${M}/`).replace(/^A\//, `${A}/`);
      return method === request.method && path.startsWith(full) && (!only || person(only) === user);
    });
    if (!rule) return undefined;
    if (rule.times !== undefined && --rule.times <= 0) rules = rules.filter((other) => other !== rule);
    if (rule.delay) await wait(rule.delay);
    // Slow on its way, it never arrives when the connection goes meanwhile.
    if (request.raw.socket.destroyed) return reply.hijack();
    if (rule.drop === true) {
      reply.hijack();
      await loseConnection(request);
      return reply;
    }
    request.loseReply = rule.drop === 'after';
    if (rule.refuse) {
      const { code, message, ...extra } = rule.refuse;
      throw refuse(code, message, extra);
    }
    if (rule.status || rule.body !== undefined) return reply.code(rule.status ?? 200).send(rule.body ?? {});
    return undefined;
  });
  app.addHook('onSend', async (request) => {
    if (request.loseReply) await loseConnection(request);
  });

  app.post<{ Body: Rule | Rule[] }>('/demo/rules', ({ body }) => {
    const added = [body].flat();
    for (const rule of added) if (rule.user) person(rule.user);
    rules = [...added, ...rules];
    return {};
  });
  app.delete<{ Querystring: { user?: string } }>('/demo/rules', ({ query }) => {
    const only = query.user && person(query.user);
    rules = only ? rules.filter((rule) => !rule.user || person(rule.user) !== only) : [];
    return {};
  });
  app.get<{ Querystring: { user?: string } }>('/demo/requests', ({ query }) =>
    query.user ? seen.filter((request) => request.user === person(query.user!).email) : seen,
  );
  app.post<{ Body: { user: string; event: PushEvent } }>('/demo/push', ({ body }) => {
    node.push(person(body.user), body.event);
    return {};
  });
  app.post<{ Body: { user: string } }>('/demo/expire', ({ body }) => {
    sessions.endAll(person(body.user).code);
    return {};
  });
  app.post<{ Body: { user: string } }>('/demo/drop-sockets', ({ body }) => {
    node.drop(person(body.user));
    return {};
  });
}
