import { inject, Injectable } from '@angular/core';
import { Camera } from '../../platform/camera/camera';
import { DeviceFiles } from '../../platform/device-files';
import { DeviceInfo } from '../../platform/device-info';
import { FileViewer } from '../../platform/file-viewer';
import { Microphone } from '../../platform/microphone';
import { Attachment, AttachmentUpload, extensionOf, fileNameOf } from './attachment';
import { AuthProvider } from '../session/auth-provider';
import { DialogProvider } from '../dialog-provider';
import { Data, EamServer, MOBILE } from '../server/eam-server';
import { mimeType } from './mime-types';
import { Arrivals } from '../offline/arrivals';
import { AttachmentEntry, attachmentEntry, Queued } from '../offline/entries';
import { Outbox } from '../offline/outbox';
import { endsSession } from '../offline/refusal';
import { isOffline } from '../server/request-failure';

/** This site reads the type plates off its pictures. */
const LARGE_PICTURES_SITE = '00052';

const PICTURE_PATHS = { asset: 'assets/register', sp: 'stock/spare_parts', article: 'stock/articles' };

/** A captured file that nothing refers to may still belong to a form; after this time it can't. */
const LONGEST_FORM = 7 * 24 * 3_600_000;

/** Without an answer an upload ends, the later the larger the file: in milliseconds, and bytes per millisecond. */
const [TIMEOUT, SLOWEST] = [30_000, 20];

/** An upload covers the screen no longer than this; its outcome is told whenever it comes. */
const LONGEST_INDICATOR = 3_000;

/** A download of which nothing more comes has failed. */
const LONGEST_SILENCE = 30_000;

/**
 * Captures files, keeps them on the device until the server has them, and brings files from the server to the
 * device's viewers. A captured file goes by its name.
 */
@Injectable({ providedIn: 'root' })
export class AttachmentProvider {
  private readonly auth = inject(AuthProvider);
  private readonly camera = inject(Camera);
  private readonly device = inject(DeviceInfo);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly files = inject(DeviceFiles);
  private readonly microphone = inject(Microphone);
  private readonly server = inject(EamServer);
  private readonly viewer = inject(FileViewer);
  private readonly outbox = inject(Outbox);
  private readonly arrivals = inject(Arrivals);
  private recordName = '';
  /** The files that are on their way from the server. */
  private readonly downloads = new Set<string>();

  /** Takes a picture, or picks one. Gives the file's name, or undefined when the user backs out. */
  async takePicture({ name = 'my file', source = 1, quality = 70 } = {}): Promise<string | undefined> {
    const size = this.auth.preferences.user.site_id === LARGE_PICTURES_SITE ? 3000 : 1200;
    const picture = await this.camera.takePicture({ source, quality: quality || 70, size });
    return picture && this.keep(name, pictureExtension(picture), picture);
  }

  /** Quality 0 records for long, and as well as the camera can. `name` ends in ".mp4". Undefined: the user has been told. */
  async takeVideo({ name, quality = 1 }: { name: string; quality?: number }): Promise<string | undefined> {
    const seconds = this.device.isAndroid && quality === 0 ? 300 : 15;
    try {
      const video = await this.camera.takeVideo({ seconds, compressed: quality !== 0 });
      if (video) return await this.keep(name.slice(0, -4), 'mp4', video);
    } catch (error) {
      console.debug('No video', error);
    }
    void this.dialogCtrl.stdAlert('ERROR', 'VIDEO_NOT_COMPRESSED', 'OK');
    return undefined;
  }

  /** Settles when it records; fails when the device has no microphone for the app. */
  async startRecord({ name }: { name: string }): Promise<void> {
    await this.microphone.start();
    this.recordName = name;
  }

  /** Gives the recording's file name, or undefined when nothing was recorded. */
  async stopRecord(): Promise<string | undefined> {
    const sound = await this.microphone.stop();
    const ext = extensionOf(this.recordName);
    return sound && this.keep(this.recordName.slice(0, -ext.length - 1), ext, sound);
  }

  /**
   * Uploads a captured file, and asks to try again until the server has it or the user gives it up (false). When the
   * session or the app ends before that, it waits for the next one. `files` reads those of its record.
   */
  async uploadAttachment(upload: AttachmentUpload, files?: () => Promise<Attachment[]>): Promise<Attachment | false> {
    const { file, page, target_id, source } = upload;
    const local = { name: file, ext: extensionOf(file), source };
    const kept = this.keepForUpload([attachmentEntry(local, page, target_id)]);
    const attachment = await this.persist(file, () => this.uploadKept(kept[0], upload, files));
    if (attachment === null) {
      this.outbox.release(kept);
      return false;
    }
    await this.outbox.remove(kept);
    await this.discard(file);
    return attachment ?? false;
  }

  /**
   * For screens that upload captured files themselves: what is still in the outbox when the session or the app ends
   * waits for the next one.
   */
  keepForUpload(files: AttachmentEntry[]): Queued<AttachmentEntry>[] {
    const kept = this.outbox.add('sync_attachment', files);
    this.outbox.hold(kept);
    void this.outbox.save('sync_attachment');
    return kept;
  }

  /** One try for a file of `keepForUpload`. When the answer is lost, the record's files tell, at the next try too. */
  async uploadKept(
    kept: Queued<AttachmentEntry>,
    upload: AttachmentUpload = kept,
    files?: () => Promise<Attachment[]>,
  ): Promise<Attachment> {
    const send = (request: () => Promise<Attachment>) => this.arrivals.send([kept], request, files);
    return send(() => this.uploadAttachmentNew(upload)).catch((failure: unknown) => {
      if (!isOffline(failure)) throw failure;
      return send(() => Promise.reject(failure as Error));
    });
  }

  /**
   * One try, for a queue: a failure is the caller's to judge, and so is the moment to discard the file, which has to
   * outlive its place in the queue.
   */
  async uploadAttachmentNew({ file, page, target_id, source, loading }: AttachmentUpload): Promise<Attachment> {
    const sending = this.send(file, { page, id: target_id, ...(source === 1 && { watermark: true }) });
    if (loading !== false && loading !== 0) {
      const done = sending.catch(() => undefined);
      const longest = new Promise((resolve) => setTimeout(resolve, LONGEST_INDICATOR));
      void this.dialogCtrl.whileLoading(Promise.race([done, longest]), `${this.dialogCtrl.text('UPLOADING')} ${file}`);
    }
    const attachment = await sending;
    void this.dialogCtrl.presentToast(`${file} ${this.dialogCtrl.text('SUCCESSFULLY_UPLOADED')}`);
    return attachment;
  }

  /**
   * Takes the one picture that a record itself has and uploads it to the record's picture resource; `key` holds the
   * record's id. Gives the server's two small ones, or undefined when there is no new picture.
   */
  async uploadRecordPicture(
    path: string,
    key: Record<string, number | string>,
  ): Promise<{ base64_pic: string; base64_bn: string } | undefined> {
    const picture = await this.camera.takePicture({ source: 1, quality: 70, size: 1000 });
    if (!picture) return undefined;
    const name = 'picture.jpg';
    type Pictures = { base64_pic: string; base64_bn: string };
    const reply = await this.persist(name, () =>
      this.dialogCtrl.whileLoading(this.server.post<Data<Pictures>>(path, formOf(key, picture, name)), 'UPLOADING'),
    );
    if (reply) void this.dialogCtrl.presentToast('SUCCESSFULLY_UPLOADED');
    return reply?.data;
  }

  /** A captured file that nothing refers to any more. */
  discard(file: string): Promise<void> {
    return this.files.remove(captured(file));
  }

  /** Forms that were never sent leave files behind when the app ends. */
  async clearLeftovers(): Promise<void> {
    await this.outbox.ready;
    for (const { name, time } of await this.files.list(CAPTURES)) {
      if (time < Date.now() - LONGEST_FORM && !this.outbox.namesFile(name)) await this.discard(name);
    }
  }

  /** An address to show a captured picture from, to be revoked after use; "" for none. */
  async pathForImage(name: string | null): Promise<string> {
    return name ? URL.createObjectURL(await this.files.read(captured(name))) : '';
  }

  async downloadAttachment({ id, name, ext }: Attachment): Promise<void> {
    await this.openFromServer(`files/attachments/${id}`, name, ext, mimeType('attachment', ext));
  }

  async downloadDocument({ code, ext }: { code: string; ext: string }): Promise<void> {
    const path = `engineering/documents/${encodeURIComponent(code)}`;
    await this.openFromServer(path, `${code}.${ext}`, ext, mimeType('document', ext));
  }

  async downloadPicture(id: number, kind: keyof typeof PICTURE_PATHS): Promise<void> {
    await this.openFromServer(`${PICTURE_PATHS[kind]}/${id}/picture`, 'picture.jpg', 'jpg', 'image/jpeg');
  }

  /** Opens a captured file that the server doesn't have yet. */
  async openAttachement({ name, ext }: Pick<Attachment, 'name' | 'ext'>): Promise<void> {
    try {
      await this.viewer.open(await this.files.read(captured(name)), name, ext, mimeType('capture', ext));
    } catch (failure) {
      this.dialogCtrl.handle_error(failure);
    }
  }

  /** The user may go on meanwhile, or give the file up. */
  private async openFromServer(path: string, name: string, ext: string, type: string): Promise<void> {
    if (this.downloads.has(path)) return;
    this.downloads.add(path);
    const stop = new AbortController();
    const text = `${this.dialogCtrl.text('DOWNLOADING')}: ${name}`;
    const notice = this.dialogCtrl.presentProgress(text, () => stop.abort());
    try {
      const file = await this.server.file(`${MOBILE}/${path}`, {
        timeout: LONGEST_SILENCE,
        signal: stop.signal,
        progress: (part) => notice.update(part === undefined ? text : `${text} ${Math.floor(part * 100)}%`),
      });
      notice.close();
      if (await isDamaged(file, ext)) await this.dialogCtrl.stdAlert('ERROR', 'FILE_DAMAGED', 'CLOSE');
      else await this.viewer.open(file, name, ext, type);
    } catch (failure) {
      this.dialogCtrl.handle_error(failure);
    } finally {
      notice.close();
      this.downloads.delete(path);
    }
  }

  /** Undefined when the user gives up, null when the session has ended. */
  private async persist<Result>(name: string, send: () => Promise<Result>): Promise<Result | undefined | null> {
    for (;;) {
      try {
        return await send();
      } catch (failure) {
        if (endsSession(failure)) {
          this.dialogCtrl.handle_error(failure);
          return null;
        }
        const reason = isOffline(failure) ? 'NO_NETWORK' : failure instanceof Error ? failure.message : 'ERROR';
        const text = `${this.dialogCtrl.text(reason)}\n\n${this.dialogCtrl.text('NOT_UPLOADED', { name })}`;
        if (!(await this.dialogCtrl.stdConfirm('ERROR', text, 'RETRY', 'CANCEL'))) return undefined;
      }
    }
  }

  private async send(file: string, fields: Record<string, string | number | boolean>): Promise<Attachment> {
    const content = await this.files.read(captured(file));
    const form = formOf(fields, content, file);
    type Stored = { id: number; file_name: string; ext: string };
    const { data } = await this.server.post<Data<Stored>>(`${MOBILE}/files/attachments`, form, {
      timeout: TIMEOUT + content.size / SLOWEST,
    });
    return { id: data.id, name: data.file_name, ext: data.ext };
  }

  /** Under the given name, or a numbered one when another file that still waits has it. */
  private async keep(name: string, ext: string, file: Blob): Promise<string> {
    const base = fileNameOf(name);
    let free = `${base}.${ext}`;
    for (let number = 2; await this.files.has(captured(free)); number++) free = `${base} (${number}).${ext}`;
    try {
      await this.files.write(captured(free), file);
    } catch (error) {
      console.debug(free, error);
      // A part of it may have found room.
      await this.discard(free);
      throw new Error('FILE_NOT_KEPT');
    }
    return free;
  }
}

const CAPTURES = 'captures';
const captured = (name: string): string => `${CAPTURES}/${name}`;

/** Viewers say little or nothing of a file that came empty or as something else. */
async function isDamaged(file: Blob, ext: string): Promise<boolean> {
  return !file.size || (ext === 'pdf' && !(await file.slice(0, 1024).text()).includes('%PDF'));
}

function pictureExtension({ type }: Blob): string {
  const subtype = type.split('/')[1];
  return !subtype || subtype === 'jpeg' ? 'jpg' : subtype;
}

function formOf(fields: Record<string, string | number | boolean>, file: Blob, name: string): FormData {
  const form = new FormData();
  for (const [field, value] of Object.entries(fields)) form.append(field, String(value));
  form.append('file', file, name);
  return form;
}
