import { Component, DestroyRef, inject, input, output } from '@angular/core';
import { Action } from '../../providers/action';
import { Attachment, captureName, extensionOf } from '../../providers/records/attachment';
import { AttachmentProvider } from '../../providers/records/attachment-provider';
import { DialogProvider } from '../../providers/dialog-provider';
import { Navigation } from '../../providers/navigation/navigation';
import { OpenPage } from '../../providers/navigation/open-page';
import { RunningSaves } from '../../providers/running-saves';
import { SCREEN_PARTS } from '../screen-parts';
import type { FilesOf } from './attachment-edits';

export type CaptureKind = 'camera' | 'library' | 'video' | 'audio';

/**
 * The buttons that add files to a record: pictures, videos, sound. A file goes to the server at once, or stays on the
 * device while its record isn't there yet. Either way it joins `attachments`.
 */
@Component({
  selector: 'capture-bar',
  imports: [SCREEN_PARTS],
  templateUrl: './capture-bar.html',
  styleUrl: './capture-bar.css',
})
export class CaptureBar {
  private readonly attCtrl = inject(AttachmentProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly saves = inject(RunningSaves);
  private readonly destroyRef = inject(DestroyRef);
  private readonly openPage = inject(OpenPage, { optional: true });

  /** The record's list, to which each new file is added. */
  readonly attachments = input<Attachment[]>([]);
  /** Takes each new file in the list's place, whatever the screen shows by then. */
  readonly keep = input<(file: Attachment) => void>();
  /**
   * The stored record; none while it is only being made. Given with its `LoadedRecord`, that is read again in the list's
   * place.
   */
  readonly target = input<Omit<FilesOf, 'record'> & Partial<Pick<FilesOf, 'record'>>>();
  readonly kinds = input<readonly CaptureKind[]>(['camera', 'library', 'video', 'audio']);
  /** What the file belongs to, after the time in its name. */
  readonly suffix = input('');
  /** Of pictures, in percent. */
  readonly quality = input(70);
  /** The user names each file, which then gets no watermark. */
  readonly named = input(false);
  /** Asks for a video's quality; undefined when the user backs out. */
  readonly videoQuality = input<() => Promise<number | undefined>>(async () => 1);

  /** A new file is in the list. Says nothing once the screen is closed. */
  readonly added = output<Attachment>();

  protected readonly capturing = new Action();

  takePicture(source: 0 | 1): Promise<Attachment | undefined> {
    const quality = this.quality();
    return this.capture((name) => this.attCtrl.takePicture({ name, source, quality }), source);
  }

  takeVideo(): Promise<Attachment | undefined> {
    return this.capture(async (name) => {
      const quality = await this.videoQuality()();
      return quality === undefined ? undefined : this.attCtrl.takeVideo({ name: `${name}.mp4`, quality });
    });
  }

  takeAudio(): Promise<Attachment | undefined> {
    return this.capture(async () => {
      const suffix = this.suffix();
      const result = await this.navigation.openModal('ModalAudioRecordPage', { suffix });
      return result?.recordName;
    });
  }

  private async capture(
    take: (name: string) => Promise<string | undefined>,
    pictureSource?: number,
  ): Promise<Attachment | undefined> {
    // The screen may show another record, or be closed, by the time the upload ends.
    const attachments = this.attachments();
    const target = this.target();
    const keep = this.keep();
    const source = this.named() ? undefined : pictureSource;

    const file = await this.capturing.run(async () => {
      const name = this.named() ? await this.askName() : captureName(this.suffix());
      return name ? take(name) : undefined;
    });
    if (!file) return undefined;
    const local: Attachment = { name: file, ext: extensionOf(file), source };
    if (keep) {
      keep(local);
      return local;
    }
    const attachment = target ? await this.upload(file, source, target) : local;
    if (!attachment) return undefined;
    if (target?.record) await target.record.load();
    else attachments.push(attachment);
    if (!this.destroyRef.destroyed) this.added.emit(attachment);
    return attachment;
  }

  private async upload(
    file: string,
    source: number | undefined,
    { page, id, record }: NonNullable<ReturnType<typeof this.target>>,
  ): Promise<Attachment | false> {
    const files = record && (async () => (await record.look()).attachments ?? []);
    const uploading = this.attCtrl.uploadAttachment({ file, source, page, target_id: id }, files);
    this.openPage?.track(uploading);
    return this.saves.run(`${page} ${id}`, uploading);
  }

  private async askName(): Promise<string> {
    const answer = await this.dialogCtrl.stdPrompt('NEW_ATTACHMENT', '', 'OK', 'CANCEL', 'FILENAME');
    return answer ? answer.inputted_text.trim() : '';
  }
}
