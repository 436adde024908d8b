import { TestBed } from '@angular/core/testing';
import type { ChatMessage, ChatThread } from '../../providers/chat/chat';
import { ChatsProvider, DISCUSSIONS } from '../../providers/chat/chats-provider';
import { DialogProvider } from '../../providers/dialog-provider';
import { ServiceUrlProvider } from '../../providers/server/service-url-provider';
import { SessionEnd } from '../../providers/session/session-end';
import { FakeServer } from '../../testing/fake-server';
import { ChatOutbox } from './chat-outbox';

describe('ChatOutbox', () => {
  let server: FakeServer;
  let chats: ChatsProvider;
  let outbox: ChatOutbox;
  let thread: ChatThread;
  let held: ChatMessage[];
  const lost = () => Promise.reject(new TypeError('Failed to fetch'));

  const copy = (id: number, text: string) =>
    ({ id, thread_id: 7, type: 'text', text, author_push_id: 'me', status: 'sent' }) as ChatMessage;
  const posted = () => server.seen('POST /messages').map(({ body }) => (body as { message_text: string }).message_text);
  const shown = () => [
    ...(chats.discussions[7] ?? []).map(({ id, text }) => `${id} ${text}`),
    ...outbox.unsent.map(({ state, message }) => `${state} ${message.text}`),
  ];
  const settled = () => vi.waitFor(() => expect(outbox.unsent.filter(({ state }) => state !== 'failed')).toEqual([]));
  /** The server takes the message, and the answer gets lost or not. */
  const takes = (answer: (id: number) => unknown) =>
    server.on('POST ', ({ body }: { body: { message_text: string } }) => {
      const id = 1 + Number(held.at(-1)?.id ?? 10);
      held.push(copy(id, body.message_text));
      return answer(id);
    });

  beforeEach(() => {
    held = [copy(10, 'OK')];
    server = new FakeServer().on(`GET ${DISCUSSIONS}/7`, () => ({ data: { items: structuredClone(held) } }));
    TestBed.inject(ServiceUrlProvider).purl = 'http://plant.test';
    vi.spyOn(TestBed.inject(DialogProvider), 'presentToast').mockResolvedValue();
    chats = TestBed.inject(ChatsProvider);
    chats.identify('me');
    outbox = TestBed.inject(ChatOutbox);
    thread = chats.addThread({ id: 7, name: 'Line B', type: 'group', base64: '' });
    chats.addMessages(7, structuredClone(held));
  });

  it('sends one message after the other, whatever the server needs for each', async () => {
    let first: (reply: unknown) => void = () => undefined;
    takes((id) => (id === 11 ? new Promise((resolve) => (first = resolve)) : { data: { id, not_sent: 0 } }));
    outbox.send(thread, { type: 'text', text: 'one' });
    outbox.send(thread, { type: 'text', text: 'two' });
    await vi.waitFor(() => expect(posted()).toEqual(['one']));
    first({ data: { id: 11, not_sent: 1 } });
    await settled();
    expect(shown()).toEqual(['10 OK', '11 one', '12 two']);
    expect(chats.discussions[7].map(({ status }) => status)).toEqual(['sent', 'sent', 'received']);
  });

  it('shows a message once when its live copy comes before the answer', async () => {
    takes((id) => {
      chats.receiveMessage(copy(id, 'OK'));
      expect(shown()).toEqual(['10 OK', '11 OK']);
      return { data: { id, not_sent: 0 } };
    });
    outbox.send(thread, { type: 'text', text: 'OK' });
    await vi.waitFor(() => expect(chats.discussions[7].at(-1)?.status).toBe('received'));
    expect(shown()).toEqual(['10 OK', '11 OK']);
  });

  it('sends again what was lost, and not what only lacked its answer', async () => {
    takes(lost);
    outbox.send(thread, { type: 'text', text: 'arrived' });
    await settled();
    server.on('POST ', lost);
    outbox.send(thread, { type: 'text', text: 'OK' });
    await settled();
    expect(shown()).toEqual(['10 OK', 'failed arrived', 'failed OK']);

    takes((id) => ({ data: { id, not_sent: 1 } }));
    outbox.sendAgain(thread);
    await settled();
    expect(shown()).toEqual(['10 OK', '11 arrived', '12 OK']);
    expect(posted()).toEqual(['arrived', 'OK', 'OK']);
  });

  it('keeps what is unsent, and what is only begun, for the next start and for nobody else', async () => {
    takes(() => new Promise(() => undefined));
    const file = new File(['sound'], '1.m4a');
    outbox.send(thread, { type: 'text', text: 'under way' });
    outbox.send(thread, { type: 'voice', duration: 3 }, file);
    outbox.keepDraft(thread, 'half a sen');
    await vi.waitFor(() => expect(posted()).toHaveLength(1));
    TestBed.inject(SessionEnd).run();
    expect(outbox.unsent).toEqual([]);

    TestBed.inject(ServiceUrlProvider).purl = 'http://other.test';
    await outbox.restore();
    expect([outbox.unsent, await outbox.draft(thread)]).toEqual([[], '']);
    TestBed.inject(SessionEnd).run();
    TestBed.inject(ServiceUrlProvider).purl = 'http://plant.test';
    await outbox.restore();
    expect(outbox.unsent).toMatchObject([
      { state: 'failed', message: { text: 'under way' } },
      { state: 'failed', message: { duration: 3 } },
    ]);
    expect(await outbox.draft(thread)).toBe('half a sen');

    // The history tells that the first one has arrived.
    chats.addMessages(7, held);
    expect(outbox.unsent).toHaveLength(1);
  });

  describe('with two files of one kind', () => {
    type Kind = 'image' | 'voice';
    const pictureOf = (name: string) => `data:image/jpeg;base64,${btoa(name)}`;
    /** Recordings of the same length, or pictures; the server's copy of a recording doesn't tell which one it is. */
    const send = (type: Kind, name: string) =>
      outbox.send(
        thread,
        type === 'image' ? { type, base64: pictureOf(name) } : { type, duration: 3 },
        new File([name], name),
      );
    const arrived: string[] = [];
    const takesFiles = (answer: (id: number) => unknown) =>
      server.on('POST ', async ({ body }: { body: FormData }) => {
        const name = await (body.get('file') as File).text();
        const type = body.get('type') as Kind;
        const id = 11 + arrived.length;
        arrived.push(name);
        const content = type === 'image' ? { base64: pictureOf(name) } : { duration: 3 };
        held.push({ ...copy(id, ''), type, ...content });
        server.on(
          `GET ${DISCUSSIONS}/7/files/${id}`,
          () => new Response(name, { headers: { 'Content-Type': 'audio' } }),
        );
        return answer(id);
      });
    const answered = (id: number) => ({ data: { id, not_sent: 0 } });
    const unsent = () => Promise.all(outbox.unsent.map(({ file }) => file!.text()));
    /** The app starts anew and reads the discussion. */
    const restart = async () => {
      TestBed.inject(SessionEnd).run();
      chats.identify('me');
      await outbox.restore();
      thread = chats.addThread({ id: 7, name: 'Line B', type: 'group', base64: '' });
      chats.addMessages(7, structuredClone(held));
    };

    beforeEach(() => (arrived.length = 0));

    for (const type of ['image', 'voice'] as const) {
      it(`keeps the unsent ${type} when a later one has arrived`, async () => {
        server.on('POST ', lost);
        send(type, 'first');
        await settled();
        const [first] = outbox.unsent;
        takesFiles(answered);
        send(type, 'second');
        await vi.waitFor(() => expect(arrived).toEqual(['second']));
        await settled();
        await restart();
        expect(outbox.unsent.map(({ key }) => key)).toEqual([first.key]);
      });

      it(`knows which ${type} has arrived without an answer`, async () => {
        server.on('POST ', lost);
        send(type, 'first');
        await settled();
        takesFiles(lost);
        send(type, 'second');
        await vi.waitFor(() => expect(arrived).toEqual(['second']));
        await settled();
        chats.addMessages(7, structuredClone(held));
        expect(await unsent()).toContain('first');

        takesFiles(answered);
        outbox.sendAgain(thread);
        await vi.waitFor(() => expect(outbox.unsent).toEqual([]));
        expect(arrived).toEqual(['second', 'first']);
      });
    }

    it('keeps a recording whose sound on the server can not be compared', async () => {
      takesFiles(lost);
      send('voice', 'first');
      await settled();
      server.on(`GET ${DISCUSSIONS}/7/files`, lost);
      server.on('POST ', lost);
      outbox.sendAgain(thread);
      await vi.waitFor(() => expect(server.seen('GET /files')).toHaveLength(1));
      await settled();
      expect(await unsent()).toEqual(['first']);
    });
  });

  it('takes no answered message for an older one with the same text', async () => {
    server.on('POST ', lost);
    outbox.send(thread, { type: 'text', text: 'OK' });
    await settled();
    takes((id) => ({ data: { id, not_sent: 0 } }));
    outbox.send(thread, { type: 'text', text: 'OK' });
    await vi.waitFor(() => expect(shown()).toEqual(['10 OK', '11 OK', 'failed OK']));
    outbox.sendAgain(thread);
    await vi.waitFor(() => expect(shown()).toEqual(['10 OK', '11 OK', '12 OK']));
  });
});
