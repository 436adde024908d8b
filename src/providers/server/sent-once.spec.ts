import { RequestFailure } from './request-failure';
import { SentOnce } from './sent-once';

describe('SentOnce', () => {
  const lost = new RequestFailure({ status: 0 });
  /** What the server has: a colleague's is there already. */
  let rows: { id: number; name: string }[];
  let isOnline: boolean;
  let sending: SentOnce<string, { id: number; name: string }>;

  beforeEach(() => {
    rows = [{ id: 1, name: 'Pump' }];
    isOnline = true;
    const list = async () => {
      if (!isOnline) throw lost;
      return [...rows];
    };
    sending = new SentOnce('id', list, (added, name) => added.find((row) => row.name === name));
  });

  const post = (name: string, arrives: boolean, goesOffline = false) =>
    vi.fn(async () => {
      if (arrives) rows.push({ id: rows.length + 1, name });
      isOnline = !goesOffline;
      throw lost;
    });
  const answered = vi.fn(async () => 'answer');

  it.each([
    { what: 'has arrived', arrives: true, goesOffline: false, first: { id: 2 }, second: 'answer' },
    { what: 'has arrived, but nobody can tell yet', arrives: true, goesOffline: true, first: lost, second: { id: 2 } },
    { what: 'was lost on its way', arrives: false, goesOffline: false, first: lost, second: 'answer' },
    { what: 'was lost with the network', arrives: false, goesOffline: true, first: lost, second: 'answer' },
  ])('never takes an equal one for what $what', async ({ arrives, goesOffline, first, second }) => {
    const result = await sending.send('Pump', post('Pump', arrives, goesOffline)).catch((failure: unknown) => failure);
    expect(result).toMatchObject(first);
    isOnline = true;
    const again = await sending.send('Pump', answered);
    if (typeof second === 'string') expect(again).toBe(second);
    else expect(again).toMatchObject(second);
  });

  it('corrects only its own, and without a correction sends something new', async () => {
    const change = vi.fn(async () => undefined);
    await sending.send('Pump', post('Pump', true, true)).catch(() => undefined);
    isOnline = true;
    expect(await sending.send('Oil pump', answered, change)).toMatchObject({ id: 2 });
    expect(change).toHaveBeenCalledExactlyOnceWith({ id: 2, name: 'Pump' });

    await sending.send('Pump', post('Pump', true, true)).catch(() => undefined);
    isOnline = true;
    expect(await sending.send('Oil pump', answered)).toBe('answer');
  });

  it('sends nothing as long as nobody can tell what is there, unless the server forbids to look', async () => {
    const send = vi.fn(async () => 'sent');
    isOnline = false;
    await expect(sending.send('Pump', send)).rejects.toBe(lost);
    expect(send).not.toHaveBeenCalled();
    const list = () => Promise.reject(new RequestFailure({ status: 403 }));
    expect(await new SentOnce<string, { id: number }>('id', list, ([row]) => row).send('Pump', send)).toBe('sent');
  });
});
