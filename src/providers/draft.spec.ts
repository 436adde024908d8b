import { Draft } from './draft';
import { RequestFailure } from './server/request-failure';

it('a draft stays changed when the user types while it is being saved', () => {
  const draft = new Draft({ name: '' });
  draft.value.name = 'sent';
  const saved = draft.saving();
  draft.value.name = 'typed since';
  saved();
  expect(draft.changed).toBe(true);
  draft.value.name = 'sent';
  expect(draft.changed).toBe(false);
  draft.load({ name: 'other' });
  expect(draft.changed).toBe(false);
});

it.each([
  ['2026-12-25T18:26:00.000', '2026-12-25 18:26:00', false],
  ['2026-12-25T18:27:00.000', '2026-12-25 18:26:00', true],
  ['5', 5, false],
  ['', null, false],
  ['007', '7', true],
  [0, '', true],
])('a draft takes %j in place of %j for a change: %s', (typed, stored, isChanged) => {
  const draft = new Draft<{ it: unknown }>({ it: stored });
  draft.value.it = typed;
  expect(draft.changed).toBe(isChanged);
});

describe('a stored record in a form', () => {
  const before = { name: 'Pump', next: 1, minimum: '2' };
  const lost = new RequestFailure({ status: 0 });

  it('is saved without undoing what others have changed since', async () => {
    const draft = new Draft({ ...before });
    const { value } = draft;
    value.name = 'New pump';
    const sent: object[] = [];
    await draft.store(
      async () => ({ ...before, next: 2 }),
      async (record) => {
        sent.push(record);
        value.minimum = '3';
      },
    );
    expect(sent).toEqual([{ name: 'New pump', next: 2, minimum: '2' }]);
    // Typed while it was being saved.
    expect([draft.changed, draft.value, draft.toJSON().minimum]).toEqual([
      true,
      { name: 'New pump', next: 2, minimum: '3' },
      '2',
    ]);
  });

  it.each([
    ['what it has changed', { name: '' }],
    ['another field', { minimum: '' }],
    ['back', { name: 'Pump' }],
  ])('is sent as it stood at the call, when the user changes %s during the reading', async (_, typed) => {
    const draft = new Draft({ ...before });
    draft.value.name = 'New pump';
    const send = vi.fn(async () => undefined);
    const saving = draft.store(async () => ({ ...before, next: 2 }), send);
    Object.assign(draft.value, typed);
    await saving;
    const sent = { ...before, name: 'New pump', next: 2 };
    expect(send.mock.calls).toEqual([[sent]]);
    expect([draft.value, draft.changedNames]).toEqual([{ ...sent, ...typed }, Object.keys(typed)]);
  });

  it('follows the server without becoming changed, whatever else either of them holds', () => {
    const draft = new Draft<Record<string, unknown>>({ name: 'Pump', group: undefined, label: 'only here' });
    draft.follow({ next: 2, name: 'New pump' });
    expect([draft.changed, draft.value]).toEqual([false, { name: 'New pump', label: 'only here', next: 2 }]);
  });

  it('asks the record itself when the answer is lost', async () => {
    const draft = new Draft({ ...before, minimum: 2 as number | string });
    draft.value.minimum = '7';
    let stored: typeof draft.value = { ...before };
    const read = async () => stored;
    await expect(draft.store(read, () => Promise.reject(lost))).rejects.toBe(lost);
    expect(draft.changed).toBe(true);
    await draft.store(read, async (record) => {
      stored = { ...record, minimum: 7 };
      throw lost;
    });
    expect(draft.changed).toBe(false);
  });

  it('does not take another choice for the one that was sent', async () => {
    const draft = new Draft({ manager: { id: 1 } });
    draft.value.manager = { id: 2 };
    const read = async () => ({ manager: { id: 1 } });
    await expect(draft.store(read, () => Promise.reject(lost))).rejects.toBe(lost);
  });
});
