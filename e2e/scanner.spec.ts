/*
 * Shows the browser a QR code through a fake camera and checks that scanning it fills in the user
 * name. film() draws the code into a raw video file, and the worker fixture hands that file to
 * Chromium through launch flags, so it has to be written before the browser starts. The encoded
 * text has a space at either end, and the field must receive it trimmed: ' E112 ' becomes E112.
 */
import { readFileSync } from 'node:fs';
import { mkdir, writeFile } from 'node:fs/promises';
import { createRequire } from 'node:module';
import { join } from 'node:path';
import { prepareZXingModule, writeBarcode } from 'zxing-wasm/writer';
import { expect, signIn, test as base } from './support';

/** A film of a badge, as the browser's fake camera plays it. */
async function film(path: string, text: string): Promise<void> {
  const writer = createRequire(import.meta.url).resolve('zxing-wasm/writer/zxing_writer.wasm');
  // The WebAssembly binary is read from the installed package and handed over, so the library need
  // not fetch it over the network.
  const wasmBinary = new Uint8Array(readFileSync(writer)).buffer;
  prepareZXingModule({ overrides: { wasmBinary } });
  const { symbol } = await writeBarcode(text, { format: 'QRCode' });

  const [width, height, dot] = [640, 480, 5];
  // Centres the symbol. One of 21 dots would be 21 * 5 = 105 pixels wide, so left would be (640 -
  // 105) / 2 = 267.5; Math.floor below absorbs the half pixel.
  const [left, top] = [(width - symbol.width * dot) / 2, (height - symbol.height * dot) / 2];
  // Format 4:2:0 takes one brightness byte for each pixel plus two colour planes of a quarter
  // each: 640 * 480 * 1.5 = 460800 bytes. The loop overwrites the brightness only; the colour
  // bytes stay at 128, which is neutral, so the picture is grey.
  const picture = Buffer.alloc(width * height * 1.5, 128);
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      const [column, row] = [Math.floor((x - left) / dot), Math.floor((y - top) / dot)];
      const isInside = column >= 0 && column < symbol.width && row >= 0 && row < symbol.height;
      picture[y * width + x] = isInside ? symbol.data[row * symbol.width + column]! : 255;
    }
  }
  const frame = Buffer.concat([Buffer.from('FRAME\n'), picture]);
  const header = Buffer.from(`YUV4MPEG2 W${width} H${height} F10:1 Ip A1:1 C420jpeg\n`);
  await writeFile(path, Buffer.concat([header, frame, frame]));
}

const test = base.extend({
  launchOptions: [
    async ({ launchOptions }, use, { workerIndex }) => {
      const folder = 'test-results/films';
      await mkdir(folder, { recursive: true });
      // Workers run in parallel, and the index keeps them from writing the same file.
      const path = join(folder, `badge-${workerIndex}.y4m`);
      await film(path, ' E112 ');
      const camera = ['--use-fake-device-for-media-stream', `--use-file-for-fake-video-capture=${path}`];
      await use({ ...launchOptions, args: [...(launchOptions.args ?? []), ...camera] });
    },
    { scope: 'worker' },
  ],
});

test('a badge held to the camera fills in the user name, on a device with several accounts', async ({
  page,
  context,
}) => {
  await context.grantPermissions(['camera']);
  const scan = page.getByRole('button', { name: "scan an employee's QR code" });
  await signIn(page, 'E101');
  await page.getByRole('button', { name: 'Log out' }).click();
  await expect(page.locator('input[name=user_email]')).toHaveValue('E101');
  // With a single account known to the device, its name is filled in and scanning is not offered.
  // The second sign-in changes that.
  await expect(scan).toBeHidden();

  await signIn(page, 'E104');
  await page.getByRole('button', { name: 'Log out' }).click();
  await scan.click();
  await expect(page.locator('input[name=user_email]')).toHaveValue('E112');
  await expect(page.getByRole('dialog')).toBeHidden();
});
