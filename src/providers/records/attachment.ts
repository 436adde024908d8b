import dayjs from 'dayjs';

/** A file that belongs to a record: on the server with an `id`, or captured and still on the device without one. */
export interface Attachment {
  id?: number;
  name: string;
  /** The extension without its point. */
  ext: string;
  /** Captured pictures only: 1 from the camera, 0 from the device's pictures. */
  source?: number;
  /** A small picture of it, where the server sends one. */
  base64?: string;
}

/** The kinds of record that files can be attached to. */
export type AttachmentPage = 'wo' | 'wo_task' | 'mr' | 'permit' | 'requisition' | 'asset' | 'sp' | 'calibration';

/** A captured file on its way to its record. */
export interface AttachmentUpload {
  /** Its name on the device. */
  file: string;
  page: AttachmentPage;
  target_id: number | string;
  /** 1 for a picture of the camera: the server puts a watermark on it. */
  source?: number;
  /** False shows no indicator. */
  loading?: boolean | 0;
}

export function extensionOf(name: string): string {
  return /\.([^.]+)$/.exec(name)?.[1].toLowerCase() ?? '';
}

/** The pictures that the image viewer shows. Capitals don't count: the server's `ext` is compared as it stands. */
export function isPicture({ ext }: Pick<Attachment, 'ext'>): boolean {
  return ['png', 'jpg', 'jpeg'].includes(ext);
}

/** The name of a captured file: when it was taken, and what it belongs to. */
export function captureName(suffix = ''): string {
  return [dayjs().format('YYYY-MM-DD HH mm ss'), suffix].filter(Boolean).join(' ');
}

/** A text that users or records give, as a file name that every system takes. */
export function fileNameOf(text: string): string {
  return text
    .replaceAll('#', ' ')
    .replace(/[/\\:*?"<>|\p{Cc}]/gu, '_')
    .replace(/^\.+/, '_')
    .slice(0, 80);
}
