import type { Asset } from '../plant/assets';
import { sample } from '../plant/world';
import { drawPicture } from './pictures';

export interface Attachment {
  id: number;
  name: string;
  ext: string;
  bytes: Buffer;
  /** The record that it belongs to: its kind, such as "wo", and its id. */
  page?: string;
  target?: number;
}

const TYPES: Record<string, string> = {
  png: 'image/png',
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  gif: 'image/gif',
  webp: 'image/webp',
  pdf: 'application/pdf',
  txt: 'text/plain; charset=utf-8',
  mp4: 'video/mp4',
  mov: 'video/quicktime',
  webm: 'video/webm',
  mp3: 'audio/mpeg',
  m4a: 'audio/mp4',
  wav: 'audio/wav',
};

export const contentType = (ext: string): string => TYPES[ext] ?? 'application/octet-stream';

export const extension = (name: string): string => /\.([^.]+)$/.exec(name)?.[1]?.toLowerCase() ?? '';

/** One page with one line of text; brackets and backslashes aren't expected in it. */
export function makePdf(text: string): Buffer {
  const content = `BT /F1 20 Tf 50 780 Td (${text}) Tj ET`;
  const objects = [
    '<</Type/Catalog/Pages 2 0 R>>',
    '<</Type/Pages/Kids[3 0 R]/Count 1>>',
    '<</Type/Page/Parent 2 0 R/MediaBox[0 0 595 842]/Contents 4 0 R/Resources<</Font<</F1 5 0 R>>>>>>',
    `<</Length ${content.length}>>stream\n${content}\nendstream`,
    '<</Type/Font/Subtype/Type1/BaseFont/Helvetica/Encoding/WinAnsiEncoding>>',
  ];
  let file = '%PDF-1.4\n';
  const places = objects.map((object, at) => {
    const place = file.length;
    file += `${at + 1} 0 obj${object}endobj\n`;
    return `${String(place).padStart(10, '0')} 00000 n \n`;
  });
  const end = file.length;
  file += `xref\n0 ${objects.length + 1}\n0000000000 65535 f \n${places.join('')}`;
  file += `trailer<</Size ${objects.length + 1}/Root 1 0 R>>\nstartxref\n${end}\n%%EOF\n`;
  return Buffer.from(file, 'latin1');
}

const ofAsset = (assets: Asset[], code: string) => ({
  page: 'asset',
  target: assets.find((asset) => asset.code === code)!.id,
});

/** Ready-made ones that records of all areas may refer to; uploads join them. */
export const attachments = sample(({ assets }): Attachment[] => [
  { id: 1, name: 'Leak at the flange', ext: 'png', bytes: drawPicture(1, 800, 600), page: 'wo', target: 4001 },
  { id: 2, name: 'Operating manual', ext: 'pdf', bytes: makePdf('Operating manual'), ...ofAsset(assets, 'TP-210') },
  {
    id: 3,
    name: 'Shift notes',
    ext: 'txt',
    bytes: Buffer.from('Pressure steady at 6.2 bar.\nFilter changed.\n'),
    page: 'wo',
    target: 4006,
  },
  { id: 4, name: 'Worn coupling', ext: 'png', bytes: drawPicture(4, 600, 800), page: 'wo', target: 4001 },
  { id: 5, name: 'Data sheet.pdf', ext: 'pdf', bytes: makePdf('Data sheet'), page: 'sp', target: 1 },
  { id: 6, name: 'Fitting position.png', ext: 'png', bytes: drawPicture(6, 800, 600), page: 'sp', target: 1 },
  { id: 7, name: 'Type plate', ext: 'png', bytes: drawPicture(5, 800, 600), ...ofAsset(assets, 'TP-210') },
]);
