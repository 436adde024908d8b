const MEDIA: Record<string, string> = {
  png: 'image/png',
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  jpe: 'image/jpeg',
  mp4: 'video/mp4',
  mp3: 'audio/mpeg',
  pdf: 'application/pdf',
};

const OFFICE: Record<string, string> = {
  docx: 'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  xls: 'application/vnd.ms-excel',
  ppt: 'application/vnd.ms-powerpoint',
  pptx: 'application/vnd.openxmlformats-officedocument.presentationml.presentation',
  dwg: 'application/acad',
};

/** By which type a file is opened: the phone's viewers are registered for these very ones. */
const TYPES = {
  attachment: {
    ...MEDIA,
    ...OFFICE,
    m4a: 'audio/mpeg',
    doc: 'application/vnd.ms-word',
    xlsx: 'application/vnd.ms-excel',
  },
  document: {
    ...MEDIA,
    ...OFFICE,
    doc: 'application/msword',
    xlsx: 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
  },
  capture: MEDIA,
} satisfies Record<string, Record<string, string>>;

export function mimeType(kind: keyof typeof TYPES, ext: string): string {
  const types: Record<string, string> = TYPES[kind];
  return types[ext] ?? (kind === 'capture' ? '' : 'application/octet-stream');
}
