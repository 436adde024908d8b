import { readFile, readdir, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress, gzip } from 'node:zlib';

const packers = { br: promisify(brotliCompress), gz: promisify(gzip) };

/** Puts a .br and a .gz beside every text file, so that the server needn't compress at each request. */
export async function compress(folder) {
  const names = await readdir(folder, { recursive: true });
  const texts = names.filter((name) => /\.(js|css|html|json|svg)$/.test(name)).map((name) => join(folder, name));
  await Promise.all(
    texts.map(async (path) => {
      const content = await readFile(path);
      for (const [suffix, pack] of Object.entries(packers)) await writeFile(`${path}.${suffix}`, await pack(content));
    }),
  );
}
