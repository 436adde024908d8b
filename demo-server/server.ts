import multipart from '@fastify/multipart';
import fastifyStatic from '@fastify/static';
import fastify from 'fastify';
import { statSync } from 'node:fs';
import type { AddressInfo } from 'node:net';
import { join, posix } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { fileURLToPath } from 'node:url';
import { areas } from './areas';
import { takeReceipt } from './chat/data';
import { createApi, errorReply, refuse } from './core/api';
import { addControls } from './core/controls';
import { NodeChannel } from './core/node-channel';
import { Sessions } from './core/sessions';
import { createWorld } from './plant/world';

const BUILT_APP = fileURLToPath(new URL('../dist/tarvo-mobile', import.meta.url));
const MEGABYTE = 1024 * 1024;

/** A file whose name tells its content never changes. */
const HASHED = /^\/[\w-]+-[\w-]{8}\.(js|css)$/;
const FOR_EVER = { maxAge: '1y', immutable: true };

/** How late each answer comes: a slow line. */
const ANSWER_DELAY = Number(process.env['ANSWER_DELAY'] ?? 0);

const isFile = (path: string) => statSync(path, { throwIfNoEntry: false })?.isFile() ?? false;

export async function createDemoServer({ port = 0, controls = false } = {}): Promise<{
  port: number;
  close: () => Promise<void>;
}> {
  const world = createWorld();
  const sessions = new Sessions();
  const app = fastify({
    bodyLimit: 50 * MEGABYTE,
    forceCloseConnections: true,
    routerOptions: { ignoreTrailingSlash: true, maxParamLength: 500 },
  });

  app.removeAllContentTypeParsers();
  app.addContentTypeParser<string>(
    ['application/json', 'text/plain'],
    { parseAs: 'string' },
    (_request, text, done) => {
      try {
        done(null, text ? JSON.parse(text) : undefined);
      } catch {
        done(refuse(400, 'The request is not JSON.'));
      }
    },
  );
  await app.register(multipart, { limits: { fileSize: 50 * MEGABYTE } });
  await app.register(fastifyStatic, { root: BUILT_APP, serve: false, preCompressed: true });

  app.addHook('onRequest', async (request, reply) => {
    const { origin } = request.headers;
    if (origin) {
      reply.headers({
        'Access-Control-Allow-Origin': origin,
        'Access-Control-Allow-Credentials': 'true',
        Vary: 'Origin',
      });
      if (request.method === 'OPTIONS') {
        return reply
          .headers({
            'Access-Control-Allow-Headers': 'Authorization, Content-Type',
            'Access-Control-Allow-Methods': 'GET, POST, PUT, PATCH, DELETE',
            'Access-Control-Max-Age': '600',
          })
          .code(204)
          .send();
      }
    }
    const session = sessions.find(bearer(request.headers.authorization));
    request.session = session;
    request.user = session && world.people.find((person) => person.code === session.code);
    return undefined;
  });

  if (ANSWER_DELAY) {
    app.addHook('onSend', async ({ url }) => {
      if (/^\/(tarvo|api)\//.test(url)) await wait(ANSWER_DELAY);
    });
  }

  const node = new NodeChannel(app, sessions, world, (receipt) => takeReceipt(world, receipt));
  if (controls) addControls(app, { world, sessions, node });

  app.addHook('preHandler', async (request) => {
    if (request.url.startsWith('/tarvo/') && !request.user && !request.routeOptions.config.open) {
      throw sessions.refusal(bearer(request.headers.authorization));
    }
  });
  app.setErrorHandler((error, request, reply) => {
    const { status, body } = errorReply(request, error);
    if (status >= 500) console.error(request.method, request.url, error);
    return reply.code(status).send(body);
  });
  app.setNotFoundHandler((request, reply) => {
    // Normalised, an absolute path can't lead out of the folder.
    const path = posix.normalize(decodeURIComponent(request.url.split('?')[0]!));
    if (request.method !== 'GET' || /^\/(tarvo|api|demo)\//.test(path)) {
      return reply.code(404).send({ error: { code: 404, message: 'NOT_FOUND' } });
    }
    if (isFile(join(BUILT_APP, path))) return reply.sendFile(path, HASHED.test(path) ? FOR_EVER : {});
    if (isFile(join(BUILT_APP, 'index.html'))) return reply.sendFile('index.html');
    return reply.code(404).send('The app is not built yet.');
  });

  const api = createApi(app, { world, push: node.push });
  for (const area of areas) area(api, { sessions });

  await app.listen({ port, host: '127.0.0.1' });
  return {
    port: (app.server.address() as AddressInfo).port,
    close: async () => {
      // Each waits for all connections to end, and the app ends those that a request still holds.
      await Promise.all([node.close(), app.close()]);
    },
  };
}

const bearer = (header = ''): string => header.replace(/^Bearer /, '');
