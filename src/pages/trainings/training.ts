import type { Attachment } from '../../providers/records/attachment';
import { API } from '../../providers/server/eam-server';

export function trainingPath(code: string): string {
  return `${API}/risks/trainings/${encodeURIComponent(code)}`;
}

/** A file as the risk records name it. */
export interface RiskAttachment {
  attachment_id: number;
  attachment_basename: string;
  attachment_extension: string;
}

export function attachmentsOf(files: RiskAttachment[]): Attachment[] {
  return files.map(({ attachment_id, attachment_basename, attachment_extension }) => ({
    id: attachment_id,
    name: attachment_basename,
    ext: attachment_extension,
  }));
}
