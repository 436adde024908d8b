import type { FastifyInstance } from 'fastify';
import { Server, type Socket } from 'socket.io';
import type { Person } from '../plant/people';
import type { World } from '../plant/world';
import type { PushEvent } from './api';
import type { Sessions } from './sessions';

const CREDENTIAL = 'Basic ZGVtbzpkZW1v';
/** What the app sends to a cloud node instead of its login token. */
const CLOUD_TOKEN = 'demo-node-access';

export interface Receipt {
  message_id: number;
  thread_id: number;
  author_push_id: string;
  status: 'received' | 'read';
}

/** The notification server: one room for each person, named by the push id. */
export class NodeChannel {
  private readonly io: Server;
  /** The app gives all polled notifications the number 123. */
  private lastIdentifier = 1000;

  constructor(
    app: FastifyInstance,
    sessions: Sessions,
    private readonly world: World,
    heard: (receipt: Receipt) => void,
  ) {
    this.io = new Server(app.server, { cors: { origin: true, credentials: true } });
    this.io.on('connection', (socket) => {
      let trusted = false;
      socket.on('authenticate', (sent?: { token?: string }) => {
        const token = sent?.token ?? '';
        const session = sessions.find(token);
        trusted = token === CLOUD_TOKEN;
        if (!session && !trusted) {
          socket.emit('unauthorized', { data: { type: 'UnauthorizedError', code: 'invalid_token' } });
          return;
        }
        if (session) this.enter(socket, this.world.people.find((person) => person.code === session.code)?.push_id);
        socket.emit('authenticated');
      });
      socket.on('storeClientInfo', (sent?: { push_id?: string }) => {
        if (trusted) this.enter(socket, sent?.push_id);
      });
    });

    app.post<{ Body: Receipt }>('/api/v1/message_read', (request, reply) => {
      if (request.headers.authorization !== CREDENTIAL) return reply.code(401).send({ error: { code: 401 } });
      const { message_id, thread_id, author_push_id, status } = request.body;
      heard(request.body);
      this.io.to(author_push_id).emit('eam_message_read', { message_id, thread_id, author_push_id, status });
      return reply.send({ data: {} });
    });
    app.post('/api/v1/registration', (request, reply) =>
      request.headers.authorization === CREDENTIAL
        ? reply.send({ data: {} })
        : reply.code(401).send({ error: { code: 401 } }),
    );
  }

  readonly push = (to: Person, event: PushEvent): boolean => {
    const { time } = this.world;
    const sent = { identifier: ++this.lastIdentifier, time: time(), ...event };
    const isConnected = this.io.sockets.adapter.rooms.has(to.push_id);
    if (isConnected) this.io.to(to.push_id).emit('eam_push', sent);
    else this.world.waiting.push({ to: to.code, event });
    return isConnected;
  };

  /** Ends a person's connections as a lost network does, so that the devices connect again. */
  drop({ push_id }: Person): void {
    for (const socket of this.io.sockets.sockets.values()) if (socket.rooms.has(push_id)) socket.conn.close();
  }

  close(): Promise<void> {
    return this.io.close();
  }

  private enter(socket: Socket, pushId: string | undefined): void {
    if (pushId) void socket.join(pushId);
  }
}
