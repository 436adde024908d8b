import { TestBed } from '@angular/core/testing';
import { DialogProvider } from '../../../providers/dialog-provider';
import { TaskProvider } from '../../../providers/offline/task-provider';
import { M, offline, openExecution } from '../../../testing/execution';
import { FeedbackRecorder } from './feedback-recorder';

const SYNC = `PUT ${M}/sync`;
const entry = (text: string) => `<strong>Jo - 2026-03-01 08:05</strong><hr><p>${text}</p>`;

describe('FeedbackRecorder', () => {
  beforeEach(() => vi.useFakeTimers({ now: new Date(2026, 2, 1, 8, 5, 20), toFake: ['Date'] }));

  it('adds what the server has taken, and nothing that it refuses', async () => {
    const { fake, said, execution } = await openExecution();
    const recorder = TestBed.inject(FeedbackRecorder);
    fake.on(SYNC, { data: {} });
    // Equal words are two entries all the same.
    for (const text of ['a < b & <img src=x>', 'Done.', 'Done.']) await recorder.saveFeedback(text);
    const sent = fake.seen('PUT /sync').map(({ body }) => (body as { g: object[] }).g[0]);
    expect(sent[0]).toMatchObject({ w: 7, f: 'a < b & <img src=x>', t: '2026-03-01 08:05' });
    expect(sent).toHaveLength(3);
    const shown = entry('a &lt; b &amp; &lt;img src=x&gt;') + entry('Done.') + entry('Done.');
    expect(execution.wo.wo_feedback).toBe(shown);
    expect(said).toEqual(Array(3).fill('(SUCCESSFULLY_SAVED)'));

    fake.on(SYNC, { error: { code: 409, message: 'Closed' } });
    await expect(recorder.saveFeedback('late')).rejects.toMatchObject({ code: 409 });
    expect(execution.wo.wo_feedback).toBe(shown);
    expect(TestBed.inject(TaskProvider).nbToSync()).toBe(0);
  });

  it('keeps what is typed while the last word is on its way, also when that is refused', async () => {
    const { fake, execution, close } = await openExecution();
    const recorder = TestBed.inject(FeedbackRecorder);
    fake.on(SYNC, () => {
      execution.newFeedback ||= 'two';
      return { data: {} };
    });
    execution.newFeedback = 'one';
    await recorder.saveNew();
    expect(execution.newFeedback).toBe('two');
    await execution.close();
    expect(close).not.toHaveBeenCalled();

    fake.on(SYNC, () => {
      execution.newFeedback = 'three';
      return { error: { code: 409, message: 'Closed' } };
    });
    await expect(recorder.saveNew()).rejects.toMatchObject({ code: 409 });
    expect(execution.newFeedback).toBe('two\nthree');
  });

  it('keeps feedback without network, shows it, and shows it again after the next load', async () => {
    const { fake, said, execution } = await openExecution();
    const recorder = TestBed.inject(FeedbackRecorder);
    fake.on(SYNC, offline);
    await recorder.saveFeedback('one');
    await recorder.saveFeedback('two');
    await TestBed.inject(TaskProvider).saveFeedback(8, 'elsewhere');
    expect(TestBed.inject(TaskProvider).sync_feedback.entries).toMatchObject([
      { w: 7, f: 'one', t: '2026-03-01 08:05' },
      { w: 7, f: 'two', t: '2026-03-01 08:05' },
      { w: 8 },
    ]);
    expect(said).toEqual(['(NO_NETWORK)']);
    await execution.display_wo();
    expect(execution.wo.wo_feedback).toBe(entry('one') + entry('two'));
  });

  it('names the asset of a quick feedback, also when nothing is said about it', async () => {
    const { fake } = await openExecution();
    const recorder = TestBed.inject(FeedbackRecorder);
    const ask = vi.spyOn(TestBed.inject(DialogProvider), 'stdPrompt').mockResolvedValue({ inputted_text: '' });
    await recorder.recordFeedback('P-1 Pump');
    ask.mockResolvedValue(false);
    await recorder.recordFeedback('P-2 Pump');
    expect(fake.seen('PUT /sync').map(({ body }) => body)).toMatchObject([{ g: [{ f: 'P-1 Pump: ' }] }]);
  });

  it('offers a quick word again that the server has refused', async () => {
    const { fake } = await openExecution();
    const recorder = TestBed.inject(FeedbackRecorder);
    const ask = vi.spyOn(TestBed.inject(DialogProvider), 'stdPrompt').mockResolvedValue({ inputted_text: 'Leaks' });
    fake.on(SYNC, { error: { code: 409, message: 'Closed' } });
    await recorder.recordFeedback('P-1 Pump');
    fake.on(SYNC, { data: {} });
    for (const asset of ['P-2 Pump', 'P-1 Pump', 'P-1 Pump']) await recorder.recordFeedback(asset);
    expect(ask.mock.calls.map((call) => call[5] ?? '')).toEqual(['', '', 'Leaks', '']);
  });
});
