/*
 * Plays one recorder through a successful recording and then a refused microphone, with a fake
 * attachment provider in place of the device. The page is built as a plain object in an injection
 * context, so no template is rendered and its methods are called by hand. Spies on the navigation
 * and the dialog show what the user would get.
 */
import { TestBed } from '@angular/core/testing';
import { AttachmentProvider } from '../../../providers/records/attachment-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { OpenPage } from '../../../providers/navigation/open-page';
import { ModalAudioRecordPage } from './modal-audio-record.page';

it('returns a recording, and nothing when the microphone is refused', async () => {
  const attCtrl = {
    startRecord: vi.fn<(record: { name: string }) => Promise<void>>().mockResolvedValue(),
    stopRecord: vi.fn(async () => 'Note.mp3'),
  };
  const page = new OpenPage('ModalAudioRecordPage', { suffix: 'Confirmation' }, false);
  TestBed.configureTestingModule({
    providers: [
      { provide: AttachmentProvider, useValue: attCtrl },
      { provide: OpenPage, useValue: page },
    ],
  });
  const recorder = TestBed.runInInjectionContext(() => new ModalAudioRecordPage());
  const close = vi.spyOn(TestBed.inject(Navigation), 'closePage').mockResolvedValue();
  const tell = vi.spyOn(TestBed.inject(DialogProvider), 'stdAlert').mockResolvedValue(true);

  await recorder.startRecording();
  // The time is written with spaces, and the suffix comes from the page's parameters.
  expect(attCtrl.startRecord.mock.calls[0][0].name).toMatch(/^\d{4}-\d\d-\d\d \d\d \d\d \d\d Confirmation\.mp3$/);
  expect(recorder.canLeave()).toBe(false);
  await recorder.stopRecording();
  expect(close).toHaveBeenLastCalledWith(recorder, { recordName: 'Note.mp3' });

  attCtrl.startRecord.mockRejectedValue(new DOMException('Denied', 'NotAllowedError'));
  await recorder.startRecording();
  expect(tell).toHaveBeenCalledOnce();
  expect(close).toHaveBeenLastCalledWith(recorder);
  // The refused start left isRecording false, so nothing holds the page.
  expect(recorder.canLeave()).toBe(true);
});
