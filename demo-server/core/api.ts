import type { FastifyInstance, FastifyRequest, HTTPMethods } from 'fastify';
import type { Person } from '../plant/people';
import type { World } from '../plant/world';
import type { Session, Sessions } from './sessions';

export const M = '/tarvo/mobile/api/v1';
export const A = '/tarvo/api/v1';

/** Downloads and these resources answer a refusal with its HTTP status; all others with status 200. */
const WITH_STATUS = [`${A}/assets/calibrations`, `${A}/assets/moulds`, `${A}/engineering/projects`];
const DOWNLOAD = /\/(files|documents)\/.|\/picture\b/;

declare module 'fastify' {
  interface FastifyRequest {
    session?: Session;
    user?: Person;
    /** A test wants the connection lost after the request has taken effect. */
    loseReply?: boolean;
  }
  interface FastifyContextConfig {
    open?: boolean;
  }
}

export interface PushEvent {
  /** The kind of record that the notification points to, such as "wo" or "new_mr". */
  type: string;
  alert: string;
  id: string | number;
  quiet?: 1;
  /** The message of a "chat" event. */
  object?: object;
}

export interface Call<Body> {
  user: Person;
  world: World;
  params: Record<string, string>;
  query: Record<string, string>;
  body: Body;
  /** Notifies a person on all signed-in devices; false when none is connected. */
  push: (to: Person, event: PushEvent) => boolean;
  request: FastifyRequest;
}

type Route = <Body = Record<string, string>>(
  path: string,
  handler: (call: Call<Body>) => unknown,
  /** `open`: answered without a login. */
  options?: { open?: boolean },
) => void;

export type Api = Record<'get' | 'post' | 'put' | 'patch' | 'delete', Route>;

/** The resources of one area. */
export type Area = (api: Api, server: { sessions: Sessions }) => void;

/** A reply that isn't JSON. */
export class Bytes {
  constructor(
    readonly bytes: Buffer,
    readonly type: string,
  ) {}
}

/** A reply with members beside `data`. */
export class Whole {
  constructor(readonly reply: object) {}
}

export class Refusal extends Error {
  constructor(
    readonly code: number,
    message: string,
    readonly extra: object = {},
  ) {
    super(message);
  }
}

/** A few resources refuse with an HTTP status and a body of their own. */
export class HttpRefusal extends Error {
  constructor(
    readonly status: number,
    readonly body: object,
  ) {
    super();
  }
}

export const refuse = (code: number, message: string, extra?: object): Refusal => new Refusal(code, message, extra);

export function found<T>(record: T | undefined): T {
  if (record === undefined) throw refuse(404, 'NOT_FOUND');
  return record;
}

export function need(user: Person, right: number, level = 1): void {
  if ((user.rights[right] ?? 0) < level) throw refuse(403, 'You are not allowed to do this.');
}

export function needWorkflow(user: Person, workflow: number): void {
  if (!user.workflows[workflow]) throw refuse(403, 'You do not take part in this workflow.');
}

/** One page of the rows that hold the search text in one of the given members. */
export function page<T>(rows: T[], query: Record<string, string>, searched: (keyof T)[] = [], size = 15): T[] {
  const text = (query['q'] ?? '').trim().toLowerCase();
  const hits = text
    ? rows.filter((row) => searched.some((member) => String(row[member]).toLowerCase().includes(text)))
    : rows;
  const start = (Number(query['p'] ?? query['page'] ?? 1) - 1) * size;
  return hits.slice(start, start + size);
}

/** Asset, mould, spare-part and article codes travel in paths with "/" and "#" replaced. */
export const decodeCode = (code: string): string => code.replaceAll('__--__', '/').replaceAll('_----_', '#');

export function errorReply({ method, url }: FastifyRequest, error: unknown): { status: number; body: object } {
  if (error instanceof HttpRefusal) return error;
  const known = error instanceof Refusal;
  const statusCode = (error as { statusCode?: number }).statusCode;
  const code = known ? error.code : (statusCode ?? 500);
  const message = error instanceof Error ? error.message : String(error);
  const withStatus =
    !known || (method === 'GET' && DOWNLOAD.test(url)) || WITH_STATUS.some((path) => url.startsWith(path));
  return {
    status: !withStatus ? 200 : code >= 400 && code < 600 ? code : 400,
    body: { error: { ...(known ? error.extra : {}), code, message } },
  };
}

export function createApi(app: FastifyInstance, context: Pick<Call<unknown>, 'world' | 'push'>): Api {
  const route =
    (method: HTTPMethods): Route =>
    (path, handler, options = {}) => {
      app.route({
        method,
        url: path,
        config: options,
        handler: async (request, reply) => {
          const result = await handler({
            ...context,
            // Only handlers of open routes can meet a request without a user.
            user: request.user as Person,
            params: request.params as Record<string, string>,
            query: request.query as Record<string, string>,
            body: (request.body ?? {}) as never,
            request,
          });
          if (result instanceof Bytes) return reply.type(result.type).send(result.bytes);
          return result instanceof Whole ? result.reply : { data: result ?? {} };
        },
      });
    };
  return { get: route('GET'), post: route('POST'), put: route('PUT'), patch: route('PATCH'), delete: route('DELETE') };
}
