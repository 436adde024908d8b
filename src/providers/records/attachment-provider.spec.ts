import { TestBed } from '@angular/core/testing';
import { Camera, PictureOptions } from '../../platform/camera/camera';
import { DeviceFiles } from '../../platform/device-files';
import { FileViewer } from '../../platform/file-viewer';
import { FakeServer } from '../../testing/fake-server';
import { extensionOf, fileNameOf } from './attachment';
import { AttachmentProvider } from './attachment-provider';
import { AuthProvider } from '../session/auth-provider';
import { DialogProvider } from '../dialog-provider';
import { Outbox } from '../offline/outbox';
import { RequestFailure } from '../server/request-failure';

const UPLOAD = 'POST /tarvo/mobile/api/v1/files/attachments';
const accepted = { data: { id: 7, file_name: 'Pump 1_2.jpg', ext: 'jpg' } };
const upload = { file: 'Pump 1_2.jpg', page: 'asset', target_id: 3 } as const;

describe('AttachmentProvider', () => {
  let fake: FakeServer;
  let attCtrl: AttachmentProvider;
  let dialogs: DialogProvider;
  let disk: Map<string, Blob>;
  const takePicture = vi.fn<(options: PictureOptions) => Promise<Blob | undefined>>();
  const open = vi.fn();

  beforeEach(() => {
    disk = new Map();
    takePicture.mockReset().mockImplementation(async () => new Blob(['picture'], { type: 'image/jpeg' }));
    open.mockReset();
    TestBed.configureTestingModule({
      providers: [
        { provide: Camera, useValue: { takePicture, takeVideo: async () => new Blob(['video']) } },
        { provide: FileViewer, useValue: { open } },
        {
          provide: DeviceFiles,
          useValue: {
            write: async (path: string, file: Blob) => void disk.set(path, file),
            read: async (path: string) => disk.get(path) ?? Promise.reject(new Error('NOT_FOUND')),
            has: async (path: string) => disk.has(path),
            list: async () => [...disk.keys()].map((path) => ({ name: path.slice('captures/'.length), time: 0 })),
            remove: async (path: string) => void disk.delete(path),
          },
        },
      ],
    });
    fake = new FakeServer();
    attCtrl = TestBed.inject(AttachmentProvider);
    dialogs = TestBed.inject(DialogProvider);
    vi.spyOn(dialogs, 'presentToast').mockResolvedValue();
    vi.spyOn(dialogs, 'stdAlert').mockResolvedValue(true);
    vi.spyOn(dialogs, 'handle_error').mockReturnValue();
  });

  it('keeps a picture under a name that every system takes, and never over another that waits', async () => {
    const name = 'Pump 1/2 #3';
    expect(await attCtrl.takePicture({ name })).toBe('Pump 1_2  3.jpg');
    expect(await attCtrl.takePicture({ name })).toBe('Pump 1_2  3 (2).jpg');
    expect([...disk.keys()]).toEqual(['captures/Pump 1_2  3.jpg', 'captures/Pump 1_2  3 (2).jpg']);
    expect(await attCtrl.takeVideo({ name: 'Test.mp4' })).toBe('Test.mp4');

    takePicture.mockResolvedValueOnce(undefined);
    expect(await attCtrl.takePicture()).toBeUndefined();
    expect(disk.size).toBe(3);
  });

  it('tells when the device has no room for a picture, and leaves no part of it there', async () => {
    TestBed.inject(DeviceFiles).write = async (path, file) => {
      disk.set(path, file.slice(0, 3));
      throw new DOMException('No room', 'QuotaExceededError');
    };
    await expect(attCtrl.takePicture()).rejects.toThrow('FILE_NOT_KEPT');
    expect(disk.size).toBe(0);
  });

  it('takes larger pictures at the one site that reads them', async () => {
    await attCtrl.takePicture();
    TestBed.inject(AuthProvider).preferences.user.site_id = '00052';
    await attCtrl.takePicture({ quality: 90, source: 0 });
    expect(takePicture.mock.calls).toEqual([
      [{ source: 1, quality: 70, size: 1200 }],
      [{ source: 0, quality: 90, size: 3000 }],
    ]);
  });

  it('uploads a file to its record and clears it away; only pictures of the camera get a watermark', async () => {
    fake.on(UPLOAD, accepted);
    for (const source of [1, 0, undefined]) {
      disk.set('captures/Pump 1_2.jpg', new Blob(['picture']));
      expect(await attCtrl.uploadAttachment({ ...upload, source })).toEqual({
        id: 7,
        name: 'Pump 1_2.jpg',
        ext: 'jpg',
      });
      expect(disk.size).toBe(0);
    }
    const forms = fake.requests.map(({ body }) => body as FormData);
    expect(forms.map((form) => form.get('watermark'))).toEqual(['true', null, null]);
    expect([forms[0].get('page'), forms[0].get('id'), (forms[0].get('file') as File).name]).toEqual([
      'asset',
      '3',
      'Pump 1_2.jpg',
    ]);
  });

  it.each<[string, () => unknown, Partial<RequestFailure>]>([
    ['a refusal with status 200', () => ({ error: { code: 507, message: 'Full' } }), { code: 507, message: 'Full' }],
    ['an expired session', () => ({ error: { code: 401, message: 'SESSION_EXPIRED' } }), { code: 401 }],
    ['an HTTP error', () => new Response('<html>', { status: 500 }), { status: 500 }],
    ['no network', () => Promise.reject(new TypeError('Failed to fetch')), { status: 0 }],
  ])('keeps the file for its queue after %s', async (_, answer, failure) => {
    fake.on(UPLOAD, answer);
    disk.set('captures/Pump 1_2.jpg', new Blob(['picture']));
    await expect(attCtrl.uploadAttachmentNew(upload)).rejects.toMatchObject(failure);
    expect(disk.size).toBe(1);
    expect(dialogs.presentToast).not.toHaveBeenCalled();
  });

  it('says why a file was not taken, and tries again until it is or the user gives it up', async () => {
    const answers = [{ error: { code: 507, message: 'Full' } }, Promise.reject(new TypeError('offline')), accepted];
    fake.on(UPLOAD, () => answers.shift());
    disk.set('captures/Pump 1_2.jpg', new Blob(['picture']));
    const ask = vi.spyOn(dialogs, 'stdConfirm').mockResolvedValue(true);
    expect(await attCtrl.uploadAttachment(upload)).toMatchObject({ id: 7 });
    expect(ask.mock.calls.map(([, text]) => text.split('\n')[0])).toEqual(['Full', 'NO_NETWORK']);
    expect(disk.size).toBe(0);

    fake.on(UPLOAD, { error: { code: 507, message: 'Full' } });
    disk.set('captures/Pump 1_2.jpg', new Blob(['picture']));
    ask.mockResolvedValue(false);
    expect(await attCtrl.uploadAttachment(upload)).toBe(false);
    expect(ask).toHaveBeenCalledTimes(3);
  });

  it('does not store a file twice when only the answer was lost', async () => {
    const stored = { id: 9, name: 'Pump 1_2', ext: 'jpg' };
    fake.on(UPLOAD, () => Promise.reject(new TypeError('offline')));
    disk.set('captures/Pump 1_2.jpg', new Blob(['picture']));
    const ask = vi.spyOn(dialogs, 'stdConfirm').mockResolvedValue(true);
    // Another one of that name was there before, and at first nobody can tell.
    const before = { ...stored, id: 8 };
    const files = vi.fn(async () => [before, stored]);
    files.mockResolvedValueOnce([before]).mockRejectedValueOnce(new RequestFailure({ status: 0 }));
    expect(await attCtrl.uploadAttachment(upload, files)).toEqual(stored);
    expect([ask.mock.calls.length, fake.requests.length, disk.size]).toEqual([1, 1, 0]);
  });

  it('keeps a file whose session has ended for the next one', async () => {
    fake.on(UPLOAD, { error: { code: 401, message: 'SESSION_EXPIRED' } });
    disk.set('captures/Pump 1_2.jpg', new Blob(['picture']));
    expect(await attCtrl.uploadAttachment(upload)).toBe(false);
    expect(dialogs.handle_error).toHaveBeenCalledOnce();
    // It waits for the next session, and isn't cleared away with what old forms have left.
    expect(TestBed.inject(Outbox).of('sync_attachment')).toMatchObject([upload]);
    await attCtrl.clearLeftovers();
    expect([...disk.keys()]).toEqual(['captures/Pump 1_2.jpg']);
  });

  it('opens a file by the type that its kind and extension have', async () => {
    fake.on('GET /tarvo', new Response('bytes'));
    await attCtrl.downloadAttachment({ id: 1, name: 'List.xlsx', ext: 'xlsx' });
    fake.on('GET /tarvo', new Response('bytes'));
    await attCtrl.downloadDocument({ code: 'A/1', ext: 'xlsx' });
    disk.set('captures/Note.m4a', new Blob(['sound']));
    await attCtrl.openAttachement({ name: 'Note.m4a', ext: 'm4a' });
    expect(open.mock.calls.map(([, name, , type]) => [name, type])).toEqual([
      ['List.xlsx', 'application/vnd.ms-excel'],
      ['A/1.xlsx', 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet'],
      ['Note.m4a', ''],
    ]);
    expect(fake.requests[1].path).toBe('/tarvo/mobile/api/v1/engineering/documents/A%2F1');

    fake.on('GET /tarvo', { error: { code: 401, message: 'SESSION_EXPIRED' } });
    await attCtrl.downloadPicture(3, 'sp');
    expect(open).toHaveBeenCalledTimes(3);
    expect(dialogs.handle_error).toHaveBeenCalledWith(expect.objectContaining({ code: 401 }));
  });

  it('says so when a file is broken', async () => {
    for (const [body, ext] of [
      ['', 'png'],
      ['<html>Not found</html>', 'pdf'],
    ]) {
      fake.on('GET /tarvo', new Response(body));
      await attCtrl.downloadDocument({ code: 'A/1', ext });
      expect(dialogs.stdAlert).toHaveBeenLastCalledWith('ERROR', 'FILE_DAMAGED', 'CLOSE');
    }
    expect([vi.mocked(dialogs.stdAlert).mock.calls.length, open.mock.calls.length]).toEqual([2, 0]);
  });

  it('leaves the user free while a file comes, and lets them give it up', async () => {
    let stop = (): void => undefined;
    const notice = { update: vi.fn(), close: vi.fn() };
    vi.spyOn(dialogs, 'presentProgress').mockImplementation((_, given) => ((stop = given), notice));
    let cut = (): void => undefined;
    const start = (stream: ReadableStreamDefaultController) => (cut = () => stream.error(new Error('aborted')));
    fake.on('GET /tarvo', () => new Response(new ReadableStream({ start })));
    const download = attCtrl.downloadDocument({ code: 'A/1', ext: 'pdf' });
    void attCtrl.downloadDocument({ code: 'A/1', ext: 'pdf' });
    await vi.waitFor(() => expect(fake.requests).toHaveLength(1));
    stop();
    cut();
    await download;
    expect(notice.close).toHaveBeenCalled();
    expect(dialogs.handle_error).toHaveBeenCalledWith(expect.objectContaining({ ended: true }));
    expect(open).not.toHaveBeenCalled();
  });
});

it('reads extensions and makes file names', () => {
  expect(['a.b.JPEG', 'photo.jpg', 'none', '.mp4'].map(extensionOf)).toEqual(['jpeg', 'jpg', '', 'mp4']);
  expect(['../../x', 'a:b\\c?', 'Pumpe #1'].map(fileNameOf)).toEqual(['__.._x', 'a_b_c_', 'Pumpe  1']);
});
