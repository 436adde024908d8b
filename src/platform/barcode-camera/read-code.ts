import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader';
import readerUrl from 'zxing-wasm/reader/zxing_reader.wasm' with { loader: 'file' };

/** The text of a code in the picture. */
type ReadCode = (picture: ImageData) => Promise<string | undefined>;

interface BrowserDetector {
  new (options: { formats: string[] }): { detect(picture: ImageData): Promise<{ rawValue: string }[]> };
  getSupportedFormats(): Promise<string[]>;
}

/** What is printed on the labels of a plant, by the browser's name: more kinds would only mean more misread stripes. */
const FORMATS = {
  qr_code: 'QRCode',
  data_matrix: 'DataMatrix',
  ean_13: 'EAN13',
  ean_8: 'EAN8',
  upc_a: 'UPCA',
  upc_e: 'UPCE',
  code_128: 'Code128',
  code_39: 'Code39',
} as const;

/** The browser's own reader where it knows all of them, else the one that the app brings along. */
export async function codeReader(): Promise<ReadCode> {
  return (await browserReader().catch(() => undefined)) ?? bundledReader();
}

async function browserReader(): Promise<ReadCode | undefined> {
  const { BarcodeDetector } = globalThis as { BarcodeDetector?: BrowserDetector };
  const formats = Object.keys(FORMATS);
  const known = (await BarcodeDetector?.getSupportedFormats()) ?? [];
  if (!BarcodeDetector || !formats.every((format) => known.includes(format))) return undefined;
  const detector = new BarcodeDetector({ formats });
  // Some phones only find out at the first picture that they lack the service behind it.
  await detector.detect(new ImageData(64, 64));
  return async (picture) => (await detector.detect(picture))[0]?.rawValue || undefined;
}

function bundledReader(): ReadCode {
  prepareZXingModule({ overrides: { locateFile: () => new URL(readerUrl, document.baseURI).href } });
  const options = { formats: Object.values(FORMATS), maxNumberOfSymbols: 1 };
  return async (picture) => (await readBarcodes(picture, options))[0]?.text || undefined;
}
