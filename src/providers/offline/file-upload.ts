import { InjectionToken } from '@angular/core';

export interface FileToUpload {
  file: string;
  page: string;
  target_id: number | string;
  source?: number;
  /** Whether the upload covers the screen while it starts. */
  loading?: boolean;
}

export interface TransferResult {
  responseCode: 200;
  /** The reply's text. */
  response: string;
}

export interface TransferError {
  /** 1 when the file wasn't found. */
  code?: number;
  /** Absent when no answer came. */
  http_status?: number;
  /** The reply's text. */
  body?: string;
}

/** What the queues need of the attachments. */
export interface FileUpload {
  /** Reports a failure to the user, and gives false for it. */
  uploadAttachment(file: FileToUpload): Promise<TransferResult | false>;
  /** Says nothing of a failure, and gives it back. */
  uploadAttachmentNew(file: FileToUpload): Promise<TransferResult | TransferError>;
}

/** The reply in a transfer's text; undefined when something else than the server wrote it. */
export function replyIn(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

export const FILE_UPLOAD = new InjectionToken<FileUpload>('FILE_UPLOAD', {
  providedIn: 'root',
  factory: () => ({ uploadAttachment: async () => false, uploadAttachmentNew: async () => ({ code: 1 }) }),
});
