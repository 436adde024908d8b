import { ComponentFixture, TestBed } from '@angular/core/testing';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { FakeServer, SeenRequest } from '../../../testing/fake-server';
import { renderPage, tap, textOf } from '../../../testing/render-page';
import { WoPermitsPage } from './wo-permits.page';

const line = (line_permit_id: number, line_type: string, line_result: unknown, level = 1) => ({
  ...{ line_permit_id, line_type, line_result, line_sequence: level, line_name: `Check ${line_permit_id}` },
  line_options: [{ line_option_id: 5, line_option_name: 'Valve' }],
  line_is_required: 1,
});
const signer = (validator_sequence: number, code = 'E1') => ({
  id: validator_sequence,
  code,
  name: '',
  validator_sequence,
});
const item = { permit_id: 7, permit_wp_name: 'Gas', permit_creator_id: 1, wp_level: 2, permit_wp_next_sequence: '1' };

describe('WoPermitsPage', () => {
  let server: FakeServer;
  let openModal: ReturnType<typeof vi.spyOn>;
  let ask: ReturnType<typeof vi.spyOn>;
  let alert: ReturnType<typeof vi.spyOn>;
  let handle_error: ReturnType<typeof vi.spyOn>;

  beforeEach(() => {
    server = new FakeServer();
    const dialogCtrl = TestBed.inject(DialogProvider);
    openModal = vi.spyOn(TestBed.inject(Navigation), 'openModal');
    ask = vi.spyOn(dialogCtrl, 'stdConfirm').mockResolvedValue(true);
    alert = vi.spyOn(dialogCtrl, 'stdAlert').mockResolvedValue(true);
    handle_error = vi.spyOn(dialogCtrl, 'handle_error').mockReturnValue();
    vi.spyOn(dialogCtrl, 'presentToast').mockResolvedValue();
    vi.spyOn(TestBed.inject(BasicDataProvider), 'config').mockImplementation((id) => (id === 68 ? '1' : ''));
    Object.assign(TestBed.inject(AuthProvider).preferences.user, { id: 1, code: 'E1' });
  });

  /** The answers to what is sent change what the server holds. */
  async function open(permit_status: number, more: object) {
    const bundle = { item: { ...item, permit_status }, validators: [signer(1), signer(2)], ...more };
    const stored = { signatures: [] as object[], lines: [] as ReturnType<typeof line>[], ...bundle };
    server.on('GET /tarvo/mobile/api/v1/maintenance/permits/7', () => ({ data: stored }));
    const fixture = renderPage(WoPermitsPage, { permit_id: 7 });
    fixture.componentInstance.ionViewWillEnter();
    await vi.waitFor(() => expect(textOf(fixture)).toContain('AUTHORIZATION #1'));
    return { fixture, stored };
  }

  const settled = (fixture: ComponentFixture<WoPermitsPage>) =>
    vi.waitFor(() => expect(fixture.componentInstance['permit'].record.isChanging).toBe(false));

  it('is signed by hand once all is answered, and goes on to the next level', async () => {
    const { fixture, stored } = await open(5, { lines: [line(1, 'checkbox', [])] });
    tap(fixture, 'SIGN', 'permit-decision ion-button');
    await vi.waitFor(() => expect(alert).toHaveBeenCalledWith('REQUIRED', 'Check 1', 'CLOSE'));
    expect(openModal).not.toHaveBeenCalled();
    await settled(fixture);

    server.on('PATCH', { error: { code: 500, message: 'No' } });
    openModal.mockResolvedValue([5]);
    tap(fixture, 'Check 1');
    await vi.waitFor(() => expect(handle_error).toHaveBeenCalledTimes(1));
    expect(textOf(fixture)).not.toContain('Valve');
    await settled(fixture);
    server.on('PATCH', () => ({ data: (stored.lines[0].line_result = [5]) }));
    tap(fixture, 'Check 1');
    await vi.waitFor(() => expect(textOf(fixture)).toContain('Valve'));
    expect(openModal.mock.lastCall?.[1]).toMatchObject({ line_result: [5] });
    expect(server.seen('PATCH /permits/7/lines/1').at(-1)?.body).toEqual({ field: 'line_result', value: [5] });
    await settled(fixture);

    server.on('POST', () => {
      const signature = { signature_sequence: 1, signature_done_by: 'Jonas', signature_time: '2026-01-02 03:04:05' };
      stored.signatures.push({ ...signature, signature_remarks: '', signature_result: 6 });
      stored.item.permit_wp_next_sequence = '2';
      return { data: {} };
    });
    openModal.mockResolvedValue({ base64: 'drawn' });
    ask.mockResolvedValueOnce(false);
    tap(fixture, 'SIGN', 'permit-decision ion-button');
    await vi.waitFor(() => expect(ask).toHaveBeenCalledTimes(1));
    await settled(fixture);
    expect(server.seen('POST /signatures')).toEqual([]);
    tap(fixture, 'SIGN', 'permit-decision ion-button');
    await vi.waitFor(() => expect(textOf(fixture)).toContain('ACCEPTED'));
    expect(server.seen('POST /signatures')[0].body).toEqual({ sequence: 1, result: 6, remarks: '', data_URI: 'drawn' });
    await settled(fixture);

    const levels = [...(fixture.nativeElement as HTMLElement).querySelectorAll('permit-level')];
    expect(levels.map((level) => !!level.querySelector('.decision'))).toEqual([false, true]);
    tap(fixture, 'DECLINE', 'permit-decision ion-button');
    await vi.waitFor(() => expect(alert).toHaveBeenCalledWith('ALERT', 'SORRY_NO_REASON', 'CLOSE'));
    expect(server.seen('POST /signatures')).toHaveLength(1);
  });

  it('takes the next answer while the last one is being saved, and shows what a colleague has answered instead', async () => {
    const { fixture, stored } = await open(5, { lines: [1, 2, 3].map((id) => line(id, 'text', '')) });
    const required = () => textOf(fixture).split('REQUIRED').length - 1;
    let letGo!: () => void;
    const held = new Promise<void>((resolve) => (letGo = resolve));
    server.on('PATCH', async ({ path, body }: SeenRequest) => {
      await held;
      const answered = stored.lines.find(({ line_permit_id }) => path.endsWith(`/${line_permit_id}`))!;
      answered.line_result = (body as { value: string }).value;
      return { data: {} };
    });
    for (const id of [1, 2, 3]) {
      openModal.mockResolvedValueOnce(`Mine ${id}`);
      tap(fixture, `Check ${id}`);
      await vi.waitFor(() => expect(textOf(fixture)).toContain(`Mine ${id}`));
      expect(required()).toBe(3 - id);
    }
    stored.lines[1].line_result = 'Theirs';
    letGo();
    await vi.waitFor(() => expect(alert).toHaveBeenCalledWith('ALERT', 'CHANGED_MEANWHILE', 'CLOSE'));
    await settled(fixture);
    expect(stored.lines.map(({ line_result }) => line_result)).toEqual(['Mine 1', 'Theirs', 'Mine 3']);
    expect(textOf(fixture)).toContain('Theirs');
    expect(textOf(fixture)).not.toContain('Mine 2');
  });

  it.each([
    ['is signed once the last answer has arrived', { data: {} }, true],
    ['is not signed when the last answer has failed', { error: { code: 500, message: 'No' } }, false],
  ])('%s', async (_, reply, isSigned) => {
    const { fixture } = await open(5, { lines: [line(1, 'text', 'Old')] });
    let letGo!: () => void;
    const held = new Promise<void>((resolve) => (letGo = resolve));
    server.on('PATCH', () => held.then(() => reply));
    server.on('POST', { data: {} });
    openModal.mockResolvedValueOnce('New').mockResolvedValue({ base64: 'drawn' });
    tap(fixture, 'Check 1');
    await vi.waitFor(() => expect(textOf(fixture)).toContain('New'));
    tap(fixture, 'SIGN', 'permit-decision ion-button');
    letGo();
    await vi.waitFor(() => expect(fixture.componentInstance['permit'].deciding.busy).toBe(false));
    expect(server.seen('POST /signatures')).toHaveLength(isSigned ? 1 : 0);
    expect(alert.mock.calls).toEqual(isSigned ? [] : [['CHAT_P.NOT_SENT', 'Check 1', 'CLOSE']]);
  });

  it('is confirmed by its creator when every level has a validator', async () => {
    const { fixture, stored } = await open(2, { validators: [signer(1, 'E2')], lines: [line(9, 'text', '', 99)] });
    tap(fixture, 'CONFIRM', 'ion-footer ion-button');
    await vi.waitFor(() => expect(alert).toHaveBeenCalledWith('ALERT', 'NO_AUTHORIZER_LEVEL', 'OK'));
    expect(ask).not.toHaveBeenCalled();
    await settled(fixture);

    stored.validators.push(signer(2, 'E3'));
    await fixture.componentInstance['permit'].record.load();
    server.on('PATCH', { error: { code: 403, message: 'No' } });
    tap(fixture, 'CONFIRM', 'ion-footer ion-button');
    await vi.waitFor(() => expect(handle_error).toHaveBeenCalledTimes(1));
    await settled(fixture);
    stored.validators[1] = signer(2, 'E4');
    tap(fixture, 'CONFIRM', 'ion-footer ion-button');
    await vi.waitFor(() => expect(alert).toHaveBeenCalledWith('ALERT', 'CHANGED_MEANWHILE', 'CLOSE'));
    await settled(fixture);
    server.on('PATCH', () => ({ data: (stored.item.permit_status = 5) }));
    tap(fixture, 'CONFIRM', 'ion-footer ion-button');
    await vi.waitFor(() => expect(textOf(fixture)).toContain('5. PERMIT.STATUS.ON_GOING'));
    expect(textOf(fixture)).not.toContain('CONFIRM');
    expect(server.seen('PATCH /permits/7')).toHaveLength(2);
  });

  it('has a validator once when the answer is lost', async () => {
    vi.spyOn(TestBed.inject(AuthProvider), 'getUserRight').mockReturnValue(2);
    const { fixture, stored } = await open(0, { validators: [] });
    openModal.mockResolvedValue({ id: 31, code: 'E3', name: 'Ada', seq: 1 });
    server.on('POST', () => {
      stored.validators.push(signer(1, 'E3'));
      throw new TypeError('Failed to fetch');
    });
    tap(fixture, '', 'permit-level h3 ion-button');
    await vi.waitFor(() => expect(textOf(fixture)).toContain('E3'));
    await settled(fixture);
    expect([server.seen('POST /validators').length, handle_error.mock.calls.length]).toEqual([1, 0]);
  });
});
