const ICONS: Record<string, string> = {
  png: 'camera',
  jpg: 'camera',
  jpeg: 'camera',
  mp4: 'videocam',
  mp3: 'mic',
  m4a: 'mic',
  pdf: 'document-text',
  doc: 'reader',
  docx: 'reader',
  xls: 'grid',
  xlsx: 'grid',
  ppt: 'easel',
  pptx: 'easel',
};

/** The icon of a file by its extension, for attachments and documents. */
export function iconAttachment(ext: string): string {
  return ICONS[ext] ?? 'document';
}
