import { TestBed } from '@angular/core/testing';
import { DialogProvider } from '../../providers/dialog-provider';
import { Navigation } from '../../providers/navigation/navigation';
import { OpenPage } from '../../providers/navigation/open-page';
import { RequestFailure } from '../../providers/server/request-failure';
import { RunningSaves } from '../../providers/running-saves';
import { onPage } from '../../testing/on-page';
import { LoadedForm } from './loaded-form';
import { LoadedRecord } from './loaded-record';

describe('LoadedRecord', () => {
  const asked: { answer: (value: string) => void; fail: (failure: Error) => void }[] = [];
  const alert = vi.fn();
  const toast = vi.fn();
  const said = vi.fn();
  let record: LoadedRecord<string>;

  beforeEach(() => {
    asked.length = 0;
    alert.mockReset();
    toast.mockReset();
    const errorText = ({ message }: { message?: string }) => message ?? '';
    TestBed.overrideProvider(DialogProvider, {
      useValue: { handle_error: alert, presentToast: toast, stdAlert: said, errorText },
    });
    const request = () => new Promise<string>((answer, fail) => asked.push({ answer, fail }));
    record = TestBed.runInInjectionContext(() => new LoadedRecord(request));
  });

  it('never shows an answer that a later load has overtaken, nor its failure', async () => {
    const loads = [record.load(), record.load(), record.load()];
    asked[1].fail(new RequestFailure({ status: 500 }));
    asked[2].answer('new');
    await Promise.all(loads.slice(1));
    asked[0].answer('old');
    await loads[0];
    expect([record.value, record.failure, record.busy, alert.mock.calls.length]).toEqual(['new', '', false, 0]);
  });

  it.each([
    ['a lost network', { status: 0 }, 'NO_NETWORK', 0, 1, 0],
    ['a refusal', { status: 200, body: { error: { code: 500, message: 'Closed' } } }, 'Closed', 0, 0, 1],
    ['an expired login', { status: 401, body: { error: { code: 401, message: 'Expired' } } }, 'Expired', 1, 0, 1],
    ['the end of the session', { ended: true }, '', 0, 0, 0],
  ])(
    'tells %s in place of the record, and beside a record that is there',
    async (_, cause, text, first, toasts, alerts) => {
      const failure = new RequestFailure(cause);
      const loading = record.load();
      asked[0].fail(failure);
      await loading;
      expect([record.failure, alert.mock.calls.length, toast.mock.calls.length]).toEqual([text, first, 0]);

      record.value = 'shown';
      const again = record.load();
      asked[1].fail(failure);
      await again;
      expect([record.value, alert.mock.calls.length - first, toast.mock.calls.length]).toEqual([
        'shown',
        alerts,
        toasts,
      ]);
    },
  );

  it('reads a record again once its form has ended what it was saving', async () => {
    let endSave: () => void = () => undefined;
    void TestBed.inject(RunningSaves).run('sp 7', new Promise<void>((resolve) => (endSave = resolve)));
    const request = () => new Promise<string>((answer, fail) => asked.push({ answer, fail }));
    const saved = TestBed.runInInjectionContext(() => new LoadedRecord(request, () => 'sp 7'));
    const loading = saved.load();
    asked[0].answer('without the photo');
    await vi.waitFor(() => expect(saved.value).toBe('without the photo'));
    expect([asked.length, saved.busy]).toEqual([1, true]);
    endSave();
    await vi.waitFor(() => expect(asked).toHaveLength(2));
    asked[1].answer('with the photo');
    await loading;
    expect([saved.value, saved.busy]).toEqual(['with the photo', false]);
  });

  it('reads a record again when a save has ended while it was read', async () => {
    let endSave: () => void = () => undefined;
    void TestBed.inject(RunningSaves).run('sp 8', new Promise<void>((resolve) => (endSave = resolve)));
    const request = () => new Promise<string>((answer, fail) => asked.push({ answer, fail }));
    const saved = TestBed.runInInjectionContext(() => new LoadedRecord(request, () => 'sp 8'));
    const loading = saved.load();
    endSave();
    await new Promise((resolve) => setTimeout(resolve));
    asked[0].answer('from before');
    await vi.waitFor(() => expect(asked).toHaveLength(2));
    asked[1].answer('from after');
    await loading;
    expect(saved.value).toBe('from after');
  });

  it.each<[string, (form: LoadedForm<object>, send: (item: object) => Promise<void>) => Promise<unknown>]>([
    ['a save', (form, send) => form.save(send)],
    ['a change', (form, send) => form.change({ send: () => send(form.value!.value) })],
  ])('lets %s not overtake what was still being saved when the screen opened', async (_, write) => {
    let stored: object = { phone: '', city: '' };
    let endSave: () => void = () => undefined;
    const earlier = new Promise<void>((resolve) => (endSave = resolve));
    void TestBed.inject(RunningSaves).run(
      'supplier 1',
      earlier.then(() => (stored = { phone: '111', city: '' })),
    );
    const form = TestBed.runInInjectionContext(
      () =>
        new LoadedForm(
          async () => stored,
          () => 'supplier 1',
        ),
    );
    void form.load();
    await vi.waitFor(() => expect(form.value).toBeDefined());
    form.value!.value = { ...stored, city: 'Ulm' };
    const writing = write(form, async (item) => void (stored = { ...item }));
    setTimeout(endSave);
    await Promise.all([writing, earlier]);
    expect(stored).toEqual({ phone: '111', city: 'Ulm' });
  });

  it('shows no old state when another screen has changed the record, and the reading fails', async () => {
    let stored = 'old';
    const request = vi.fn(async () => stored);
    const open = () => TestBed.runInInjectionContext(() => new LoadedRecord(request, () => 'asset 9'));
    const below = open();
    const above = open();
    await Promise.all([below.load(), above.load()]);
    const failure = new RequestFailure({ status: 0 });
    request.mockRejectedValueOnce(failure);
    await below.load();
    expect(below.value).toBe('old');

    await above.change({ send: async () => void (stored = 'new') });
    request.mockRejectedValue(failure);
    await Promise.all([below.load(), above.load()]);
    expect([below.value, below.failure, above.value]).toEqual([undefined, 'NO_NETWORK', 'new']);
  });

  describe('on a slow line', () => {
    const page = new OpenPage('AssetRegisterPage', {}, false);
    const button = { ariaBusy: null } as unknown as Element;
    const failure = new RequestFailure({ status: 0 });
    let top = page;

    beforeEach(async () => {
      page.tapped = button;
      top = page;
      vi.spyOn(TestBed.inject(Navigation), 'top', 'get').mockImplementation(() => top);
      const request = () => new Promise<string>((answer, fail) => asked.push({ answer, fail }));
      record = onPage(page, () => new LoadedRecord(request));
      record.value = 'before the save';
      void record.load();
    });

    it('hands a form what was read after the last save, and shows at the button that it waits for that', async () => {
      const latest = record.latest();
      expect([button.ariaBusy, record.isChanging, await record.latest()]).toEqual(['true', true, undefined]);
      asked[0].answer('after the save');
      expect(await latest).toBe('after the save');
      expect([button.ariaBusy, record.isChanging]).toEqual([null, false]);
    });

    it('waits on when the reading that it waits for is overtaken', async () => {
      const latest = record.latest();
      const tick = () => new Promise((resolve) => setTimeout(resolve));
      await tick();
      void record.load();
      asked[0].answer('before the save');
      await tick();
      asked[1].answer('after the save');
      expect(await latest).toBe('after the save');
    });

    it('lets no form wait for a reading that can bring only what others have done', async () => {
      const request = () => new Promise<string>((answer) => asked.push({ answer, fail: vi.fn() }));
      const saved = onPage(page, () => new LoadedRecord(request, () => 'sp 9'));
      const loading = saved.load();
      asked[1].answer('shown');
      await loading;
      void saved.load();
      expect(await saved.latest()).toBe('shown');
      void TestBed.inject(RunningSaves).run('sp 9', Promise.resolve());
      const latest = saved.latest();
      await vi.waitFor(() => expect(asked).toHaveLength(3));
      asked[2].answer('saved');
      expect(await latest).toBe('saved');
    });

    it('hands out nothing that was read before a save had ended', async () => {
      const request = () => new Promise<string>((answer) => asked.push({ answer, fail: vi.fn() }));
      const saved = onPage(page, () => new LoadedRecord(request, () => 'sp 8'));
      let end!: () => void;
      const save = TestBed.inject(RunningSaves).run('sp 8', new Promise<void>((resolve) => (end = resolve)));
      void saved.load();
      end();
      await save;
      asked[1].answer('old');
      await vi.waitFor(() => expect(asked).toHaveLength(3));
      const latest = saved.latest();
      asked[2].answer('saved');
      expect(await latest).toBe('saved');
    });

    it('hands out nothing old after a reading that has failed, but reads again', async () => {
      asked[0].fail(failure);
      await vi.waitFor(() => expect(record.busy).toBe(false));
      const latest = record.latest();
      await vi.waitFor(() => expect(asked).toHaveLength(2));
      asked[1].fail(failure);
      expect([await latest, record.value]).toEqual([undefined, 'before the save']);
    });

    it('neither asks nor opens anything once the user is on another screen', async () => {
      const ask = vi.fn(async () => true);
      const isDone = record.change({ ask, send: async () => undefined });
      top = new OpenPage('AssetRegisterPage', {}, false);
      asked[0].answer('after the save');
      expect([await isDone, ask.mock.calls.length, await record.latest()]).toEqual([false, 0, undefined]);
    });
  });

  describe('changed', () => {
    interface Order {
      price: number;
      status: string;
      lines: string[];
      current_quantity: number;
    }
    const lost = new RequestFailure({ status: 0 });
    let stored: Order;
    let order: LoadedRecord<Order>;
    let readings: number;
    /** Which reading fails. */
    let failing: number[];

    beforeEach(async () => {
      stored = { price: 20, status: 'waits', lines: ['a', 'b'], current_quantity: 5 };
      readings = 0;
      failing = [];
      order = TestBed.runInInjectionContext(
        () =>
          new LoadedRecord(async () => {
            if (failing.includes(++readings)) throw lost;
            return structuredClone(stored);
          }),
      );
      await order.load();
    });

    const approve = vi.fn(async () => {
      stored.status = 'approved';
    });
    beforeEach(() => approve.mockClear());

    it('sends nothing about what the user has not seen, and shows it', async () => {
      const ask = async () => {
        // While the question stands.
        stored.price = 20_000;
        return true;
      };
      expect(await order.change({ ask, send: approve })).toBe(false);
      expect([order.value?.price, approve.mock.calls.length, said.mock.lastCall?.[1]]).toEqual([
        20_000,
        0,
        'CHANGED_MEANWHILE',
      ]);
      expect(await order.change({ send: approve })).toBe(true);
      expect(order.value?.status).toBe('approved');
    });

    it('does not ask again for what moves by itself or is not meant', async () => {
      stored.current_quantity = 4;
      stored.lines.push('c');
      expect(await order.change({ send: approve, about: ({ price }) => price })).toBe(true);
    });

    it('shows after a lost answer what the server has made of it', async () => {
      const isDone = await order.change({ send: () => approve().then(() => Promise.reject(lost)) });
      expect([isDone, order.value?.status, alert.mock.calls]).toEqual([true, 'approved', []]);
      const isRepeated = await order.change({ send: () => Promise.reject(lost) });
      expect([isRepeated, order.value?.status, alert.mock.calls]).toEqual([false, 'approved', [[lost]]]);
    });

    it('shows no old state when nobody knows what became of it', async () => {
      failing = [3];
      await order.change({ send: () => approve().then(() => Promise.reject(lost)) });
      expect([order.value, order.failure]).toEqual([undefined, 'NO_NETWORK']);
      await order.load();
      expect(order.value?.status).toBe('approved');
    });

    it('is not sent again when an earlier try turns out to have arrived', async () => {
      const step = {
        send: vi.fn(() => approve().then(() => Promise.reject(lost))),
        hasArrived: (now: Order, before: Order) => now.status === 'approved' && before.status === 'waits',
      };
      failing = [3];
      expect(await order.change(step)).toBe(false);
      await order.load();
      expect(await order.change(step)).toBe(true);
      expect(step.send).toHaveBeenCalledTimes(1);
    });

    it.each<[string, boolean]>([
      ['before it was sent', false],
      ['meanwhile', true],
    ])('takes what somebody else has deleted %s for deleted', async (_, isLate) => {
      const remove = () => {
        stored.lines = ['b'];
      };
      if (!isLate) remove();
      const send = vi.fn(async () => {
        remove();
        throw new RequestFailure({ status: 404 });
      });
      const about = ({ lines }: Order) => lines.find((line) => line === 'a');
      expect(await order.change({ send, about, deletes: true })).toBe(true);
      expect([order.value?.lines, send.mock.calls.length, alert.mock.calls]).toEqual([['b'], Number(isLate), []]);
    });

    it('takes each change while the record is still being read, and lets the navigation follow it', async () => {
      const page = new OpenPage('AssetRegisterPage', {}, false);
      const answers: (() => void)[] = [];
      const slow = () => new Promise<Order>((resolve) => answers.push(() => resolve(structuredClone(stored))));
      order = onPage(page, () => new LoadedRecord(slow, () => 'order 1'));
      order.value = { ...stored, price: 10 };
      const loading = order.load();
      const steps = [approve, async () => stored.lines.pop()].map((send) => order.change({ send }));
      expect([page.running.size, order.isChanging]).toEqual([2, true]);
      // The very first reading never ends.
      const answering = setInterval(() => answers.splice(1).forEach((answer) => answer()));
      expect(await Promise.all(steps)).toEqual([true, true]);
      expect([order.value.status, order.value.lines]).toEqual(['approved', ['a']]);
      answers[0]();
      await loading;
      clearInterval(answering);
    });

    it('takes a second step while the first is under way, and says yes to both', async () => {
      let letGo: () => void = () => undefined;
      const slow = new Promise<void>((resolve) => (letGo = resolve));
      const remove = vi.fn(async (line: string) => {
        await slow;
        stored.lines = stored.lines.filter((other) => other !== line);
      });
      const step = (line: string) =>
        order.change({ send: () => remove(line), about: ({ lines }) => lines.includes(line) });
      const first = step('a');
      await vi.waitFor(() => expect(remove).toHaveBeenCalled());
      const second = step('b');
      const loading = order.load();
      letGo();
      expect(await Promise.all([first, second])).toEqual([true, true]);
      await loading;
      expect([order.value?.lines, order.isChanging]).toEqual([[], false]);
      // Opened, before the first, between them, and after the second.
      expect(readings).toBe(4);
    });
  });

  it('offers to ask again when the server is slow, and still takes its answer', async () => {
    vi.useFakeTimers();
    const loading = record.load();
    await vi.advanceTimersByTimeAsync(15_000);
    expect([record.failure, record.busy]).toEqual(['NO_ANSWER_YET', true]);
    asked[0].answer('late');
    await loading;
    expect([record.value, record.failure, record.busy]).toEqual(['late', '', false]);
  });
});
