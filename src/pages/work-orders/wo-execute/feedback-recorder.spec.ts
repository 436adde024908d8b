import { TestBed } from '@angular/core/testing';
import { AuthProvider } from '../../../providers/auth-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { TaskProvider } from '../../../providers/task-provider';
import { FakeServer } from '../../../testing/fake-server';
import { blankWorkOrder } from '../work-order';
import { FeedbackRecorder } from './feedback-recorder';

const PATH = 'PUT /tarvo/mobile/api/v1/maintenance/work_orders_feedback/7';
const entry = (text: string) => `<strong>Jo &lt;3 - 2026-03-01 08:05</strong><hr><p>${text}</p>`;
const offline = () => Promise.reject(new TypeError('Failed to fetch'));

describe('FeedbackRecorder', () => {
  let fake: FakeServer;
  let toast: ReturnType<typeof vi.spyOn>;
  let recorder: FeedbackRecorder;
  let taskCtrl: TaskProvider;

  beforeEach(() => {
    vi.useFakeTimers({ now: new Date(2026, 2, 1, 8, 5, 20), toFake: ['Date'] });
    fake = new FakeServer();
    const auth = TestBed.inject(AuthProvider);
    auth.preferences.user = { ...auth.preferences.user, name: 'Jo <3' };
    toast = vi.spyOn(TestBed.inject(DialogProvider), 'presentToast').mockResolvedValue();
    taskCtrl = TestBed.inject(TaskProvider);
    recorder = TestBed.inject(FeedbackRecorder);
  });

  it('adds what the server has taken, and nothing that it refuses', async () => {
    const wo = blankWorkOrder(7);
    fake.on(PATH, { data: {} });
    await recorder.saveFeedback(wo, 'a < b & <img src=x>');
    expect(fake.seen('PUT /work_orders_feedback')[0].body).toEqual({ feedback: 'a < b & <img src=x>' });
    expect(wo.wo_feedback).toBe(entry('a &lt; b &amp; &lt;img src=x&gt;'));

    fake.on(PATH, { error: { code: 409, message: 'Closed' } });
    await expect(recorder.saveFeedback(wo, 'late')).rejects.toMatchObject({ code: 409 });
    expect(wo.wo_feedback).not.toContain('late');
    expect(taskCtrl.nbToSync()).toBe(0);
  });

  it('keeps feedback without network, shows it, and shows it again after the next load', async () => {
    const wo = blankWorkOrder(7);
    fake.on(PATH, offline);
    await recorder.saveFeedback(wo, 'one');
    await recorder.saveFeedback(wo, 'two');
    expect(wo.wo_feedback).toBe(entry('one') + entry('two'));
    expect(taskCtrl.sync_feedback.entries).toMatchObject([
      { w: 7, f: 'one', t: '2026-03-01 08:05' },
      { w: 7, f: 'two', t: '2026-03-01 08:05' },
    ]);
    expect(toast.mock.calls).toEqual([['NO_NETWORK']]);

    const [reloaded, other] = [{ ...blankWorkOrder(7), wo_feedback: entry('one') }, blankWorkOrder(8)];
    for (const record of [reloaded, other]) recorder.addWaiting(record);
    expect(reloaded.wo_feedback).toBe(wo.wo_feedback);
    expect(other.wo_feedback).toBe('');
  });

  it('names the asset of a quick feedback, also when nothing is said about it', async () => {
    const wo = blankWorkOrder(7);
    fake.on(PATH, { data: {} });
    const ask = vi.spyOn(TestBed.inject(DialogProvider), 'stdPrompt').mockResolvedValue({ inputted_text: '' });
    await recorder.recordFeedback(wo, 'P-1 Pump');
    ask.mockResolvedValue(false);
    await recorder.recordFeedback(wo, 'P-2 Pump');
    expect(wo.wo_feedback).toBe(entry('P-1 Pump: '));
  });
});
