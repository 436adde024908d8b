import { TestBed } from '@angular/core/testing';
import { TranslateService } from '@ngx-translate/core';
import { DeviceLocale } from '../platform/device-locale';
import { FakeDialogs } from '../testing/fake-dialogs';
import { DialogProvider } from './dialog-provider';
import { Navigation } from './navigation/navigation';
import { RequestFailure } from './server/request-failure';
import { SessionEnd } from './session/session-end';

const refusal = (error: object) => new RequestFailure({ status: 200, body: { error } });

describe('DialogProvider', () => {
  let shown: FakeDialogs;
  let dialogs: DialogProvider;
  const setRoot = vi.fn();

  beforeEach(() => {
    shown = new FakeDialogs();
    setRoot.mockReset().mockResolvedValue(undefined);
    TestBed.overrideProvider(Navigation, { useValue: { setRoot } });
    vi.spyOn(TestBed.inject(DeviceLocale), 'shortPattern').mockReturnValue('DD.MM.YY, HH:mm');
    dialogs = TestBed.inject(DialogProvider);
    const translate = TestBed.inject(TranslateService);
    translate.setTranslation('en', {
      SESSION_REPLACED: 'Replaced by {{manufacturer}} {{model}} at {{time}}',
      SESSION_EXPIRED: 'Expired',
      METHOD_NOT_ALLOWED: 'Not on your server.',
      NOT_FOUND: 'Not there',
      TWO_LINES: 'One<br>two',
    });
    translate.use('en');
  });

  const keys = { manufacturer: '<b>Maker</b>', model: 'M1', time: '2024-03-05 14:07:09' };

  it.each<[string, RequestFailure, string, string, boolean]>([
    [
      'a session replaced by another device',
      refusal({ code: 401, message: 'SESSION_EXPIRED', keys }),
      'ALERT',
      'Replaced by <b>Maker</b> M1 at 05.03.24, 14:07',
      true,
    ],
    ['an expired session', refusal({ code: '401', message: 'SESSION_EXPIRED' }), 'ALERT', 'Expired', true],
    ['a 401 without a body', new RequestFailure({ status: 401 }), 'ALERT', 'Expired', true],
    ['a 410', refusal({ code: 410, message: 'Gone' }), 'ALERT', 'Gone', false],
    [
      'a 405',
      refusal({ code: 405, message: 'SESSION_EXPIRED' }),
      'ERROR',
      'Not on your server. SESSION_EXPIRED',
      false,
    ],
    ['markup from the server', refusal({ code: 12, message: '<img onerror=x>' }), 'ERROR', '<img onerror=x>', false],
    ['a refusal without a code', refusal({ message: 'No' }), 'ERROR', 'No', false],
    [
      'HTTP 404, whatever its body says',
      new RequestFailure({ status: 404, body: { error: { code: 7, message: 'Other' } } }),
      'ERROR',
      'Not there',
      false,
    ],
    ['HTTP 500 with a body', new RequestFailure({ status: 500, body: { a: 1 } }), 'ERROR', '{"a":1}', false],
    ['HTTP 502 without one', new RequestFailure({ status: 502, statusText: 'Bad' }), 'ERROR', 'Bad', false],
    ['a time-out', new RequestFailure({ timedOut: true }), 'ERROR', 'NO_ANSWER_IN_TIME', false],
  ])('tells of %s', async (_, failure, header, message, endsSession) => {
    dialogs.handle_error(failure);
    await vi.waitFor(() => expect(shown.alerts).toMatchObject([{ header, message }]));
    await new Promise((resolve) => setTimeout(resolve));
    expect(setRoot.mock.calls).toEqual(endsSession ? [['LoginPage']] : []);
  });

  it('shows a toast when no answer came, and nothing when the session has ended', async () => {
    dialogs.handle_error(new RequestFailure({ ended: true }));
    dialogs.handle_error(new RequestFailure({ status: 0 }));
    await vi.waitFor(() => expect(shown.toasts).toHaveLength(1));
    expect(shown.toasts[0].message).toBe('NO_NETWORK');
    expect(shown.alerts).toEqual([]);
  });

  it('tells a toast again that the next one follows at once, but not the same twice', async () => {
    for (const text of ['Created', 'Uploaded', 'Uploaded']) await dialogs.presentToast(text);
    expect(shown.toasts.map(({ message }) => message)).toEqual(['Created', 'Created\nUploaded', 'Uploaded']);
  });

  it('shows an alert once, however often it is asked for, until it is closed', async () => {
    await Promise.all([1, 2].map(() => dialogs.stdAlert('REQUIRED', 'Gas in the air', 'CLOSE')));
    expect(shown.alerts).toHaveLength(1);
    await dialogs.stdAlert('REQUIRED', 'Gas in the air', 'CLOSE');
    expect(shown.alerts).toHaveLength(2);
  });

  it('tells only once that the session has expired, and stops what runs for the user at once', async () => {
    let close = () => undefined as void;
    shown.answer = () => new Promise((resolve) => (close = () => resolve({ role: 'backdrop' })));
    const stopped = vi.fn();
    TestBed.inject(SessionEnd).add(stopped);

    for (let i = 0; i < 3; i++) dialogs.handle_error(new RequestFailure({ status: 401 }));
    await vi.waitFor(() => expect(shown.alerts).toHaveLength(1));
    expect(stopped).toHaveBeenCalled();
    expect(setRoot).not.toHaveBeenCalled();
    close();
    await vi.waitFor(() => expect(setRoot).toHaveBeenCalledOnce());

    await new Promise((resolve) => setTimeout(resolve));
    dialogs.handle_error(new RequestFailure({ status: 401 }));
    await vi.waitFor(() => expect(shown.alerts).toHaveLength(2));
  });

  it('takes a tap beside a question for a no', async () => {
    expect(await dialogs.stdConfirm('CONFIRM', 'TWO_LINES', 'OK', 'CANCEL')).toBe(false);
    expect(await dialogs.stdPrompt('A', 'B', 'OK', 'CANCEL')).toBe(false);
    expect(await dialogs.stdAlert('A', 'B', 'CLOSE')).toBe(true);
    expect(shown.alerts[0].message).toBe('One\ntwo');
    shown.answer = async () => ({ role: 'ok', data: { values: { inputted_text: 'typed' } } });
    expect(await dialogs.stdConfirm('A', 'B', 'OK', 'CANCEL')).toBe(true);
    expect(await dialogs.stdPrompt('A', 'B', 'OK', 'CANCEL')).toEqual({ inputted_text: 'typed' });
  });
});
