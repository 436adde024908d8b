import { TestBed } from '@angular/core/testing';
import { Attachment } from '../../providers/records/attachment';
import { AttachmentProvider } from '../../providers/records/attachment-provider';
import { DialogProvider } from '../../providers/dialog-provider';
import { LoadedRecord } from '../load-state/loaded-record';
import { CaptureBar } from './capture-bar';

describe('CaptureBar', () => {
  const attCtrl = {
    takePicture: vi.fn(async ({ name }: { name: string }): Promise<string | undefined> => `${name}.jpg`),
    uploadAttachment: vi.fn<AttachmentProvider['uploadAttachment']>(async () => ({
      ...{ id: 7, name: 'Pump.jpg', ext: 'jpg' },
    })),
  };

  function show(inputs: Record<string, unknown>) {
    const attachments: Attachment[] = [];
    const bar = TestBed.createComponent(CaptureBar);
    for (const [name, value] of Object.entries({ attachments, ...inputs })) bar.componentRef.setInput(name, value);
    return { attachments, bar: bar.componentInstance, close: () => bar.destroy() };
  }

  beforeEach(() => {
    vi.clearAllMocks();
    vi.useFakeTimers({ now: new Date(2024, 4, 6, 14, 3, 22), toFake: ['Date'] });
    TestBed.configureTestingModule({ providers: [{ provide: AttachmentProvider, useValue: attCtrl }] });
  });

  it('keeps the files of a record that is only being made', async () => {
    const { attachments, bar } = show({ suffix: 'Request' });
    await bar.takePicture(1);
    attCtrl.takePicture.mockResolvedValueOnce(undefined);
    await bar.takePicture(1);
    expect(attachments).toEqual([{ name: '2024-05-06 14 03 22 Request.jpg', ext: 'jpg', source: 1 }]);
  });

  it('adds an uploaded file to the list in which it was taken, also when its screen is closed by then', async () => {
    const { attachments, bar, close } = show({ target: { page: 'wo', id: 5 } });
    const added = vi.fn();
    bar.added.subscribe(added);
    const taking = bar.takePicture(0);
    close();
    await taking;
    const file = '2024-05-06 14 03 22.jpg';
    expect(attCtrl.uploadAttachment.mock.calls.map(([upload]) => upload)).toEqual([
      { file, page: 'wo', target_id: 5, source: 0 },
    ]);
    expect(attachments).toEqual([{ id: 7, name: 'Pump.jpg', ext: 'jpg' }]);
    expect(added).not.toHaveBeenCalled();

    attCtrl.uploadAttachment.mockResolvedValueOnce(false);
    await bar.takePicture(0);
    expect(attachments).toHaveLength(1);
  });

  it('tells by which files an upload is known again whose answer was lost, and shows the record as it is then', async () => {
    const stored: Attachment[] = [{ id: 1, name: 'Pump.jpg', ext: 'jpg' }];
    const record = TestBed.runInInjectionContext(() => new LoadedRecord(async () => ({ attachments: [...stored] })));
    await record.load();
    const { bar } = show({ target: { page: 'asset', id: 5, record }, named: true });
    vi.spyOn(TestBed.inject(DialogProvider), 'stdPrompt').mockResolvedValue({ inputted_text: 'Pump' });
    attCtrl.uploadAttachment.mockImplementationOnce(async (_, files) => {
      stored.push({ id: 2, name: 'Pump', ext: 'jpg' });
      return (await files!())[1];
    });
    await bar.takePicture(1);
    expect(record.value?.attachments.map(({ id }) => id)).toEqual([1, 2]);
  });

  it('hands a file to the record for which it was taken, whatever shows by then', async () => {
    const keep = vi.fn();
    const { bar, close } = show({ keep });
    const taking = bar.takePicture(1);
    close();
    await taking;
    expect(keep).toHaveBeenCalledExactlyOnceWith({ name: '2024-05-06 14 03 22.jpg', ext: 'jpg', source: 1 });
  });

  it('lets the user name a file, which then gets no watermark', async () => {
    const { attachments, bar } = show({ target: { page: 'asset', id: 5 }, named: true });
    const ask = vi.spyOn(TestBed.inject(DialogProvider), 'stdPrompt').mockResolvedValue({ inputted_text: ' ' });
    await bar.takePicture(1);
    expect(attCtrl.takePicture).not.toHaveBeenCalled();

    ask.mockResolvedValue({ inputted_text: 'Pump' });
    await bar.takePicture(1);
    expect(attCtrl.uploadAttachment).toHaveBeenCalledWith(
      expect.objectContaining({ file: 'Pump.jpg', source: undefined }),
      undefined,
    );
    expect(attachments).toEqual([{ id: 7, name: 'Pump.jpg', ext: 'jpg' }]);
  });
});
