import type { FastifyRequest } from 'fastify';
import { crc32, deflateSync } from 'node:zlib';
import { found } from '../core/api';

function chunk(type: string, data: Buffer): Buffer {
  const body = Buffer.concat([Buffer.from(type, 'latin1'), data]);
  const framed = Buffer.alloc(body.length + 8);
  framed.writeUInt32BE(data.length, 0);
  body.copy(framed, 4);
  framed.writeUInt32BE(crc32(body), body.length + 4);
  return framed;
}

const drawn = new Map<string, Buffer>();

/** A PNG of dark hills under a sky; the number chooses its colour and shape. */
export function drawPicture(seed: number, width = 320, height = 240): Buffer {
  const key = `${seed} ${width} ${height}`;
  const picture = drawn.get(key) ?? draw(seed, width, height);
  drawn.set(key, picture);
  return picture;
}

function draw(seed: number, width: number, height: number): Buffer {
  const tint = [70 + ((seed * 47) % 110), 90 + ((seed * 71) % 90), 110 + ((seed * 29) % 110)];
  const rows = Buffer.alloc((width * 3 + 1) * height);
  let at = 0;
  for (let y = 0; y < height; y++) {
    at++;
    for (let x = 0; x < width; x++) {
      const across = x / width;
      const hills = [0.45, 0.62, 0.8].filter(
        (top, hill) => y / height > top + 0.07 * Math.sin(across * (5 + hill * 2) + seed + hill * 2),
      ).length;
      const light = hills ? 0.85 - hills * 0.2 : 1.1 - (0.3 * y) / height;
      for (const colour of tint) rows[at++] = Math.min(255, colour * light);
    }
  }
  const header = Buffer.alloc(13);
  header.writeUInt32BE(width, 0);
  header.writeUInt32BE(height, 4);
  header.set([8, 2, 0, 0, 0], 8);
  return Buffer.concat([
    Buffer.from('\x89PNG\r\n\x1a\n', 'latin1'),
    chunk('IHDR', header),
    chunk('IDAT', deflateSync(rows)),
    chunk('IEND', Buffer.alloc(0)),
  ]);
}

/** For the `base64` member of list rows. */
export const pictureUrl = (seed: number, width = 80, height = 80): string =>
  `data:image/png;base64,${drawPicture(seed, width, height).toString('base64')}`;

/** A new picture as the app sends it, for a `base64` member. */
export async function uploadedPicture(request: FastifyRequest): Promise<string> {
  const file = found(await request.file());
  return `data:image/jpeg;base64,${(await file.toBuffer()).toString('base64')}`;
}
