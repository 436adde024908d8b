import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { standIn } from './stand-in';
import { untilAborted } from './until-aborted';

/** A text record begins with its length of language and a language of two letters. */
const RECORD_HEAD = 3;

/** Types A, B, F and V. Without flags the plugin has Android skip the look at a tag's text, and most seem empty. */
const ANDROID_FLAGS = 0x0f;

/** The browser's own reader, which only some have. */
interface WebReader {
  scan(options: { signal: AbortSignal }): Promise<void>;
  onreading: (event: { message: { records: readonly { data?: DataView }[] } }) => void;
}
type WebReaderClass = new () => WebReader;

/** Reads NFC tags that are held to the phone. */
@Injectable({ providedIn: 'root' })
export class NfcReader {
  /** Waits for a tag and gives the text in it, "" when it holds none; undefined when the wait is ended. */
  async read(signal: AbortSignal): Promise<string | undefined> {
    if (standIn.nfc) return untilAborted(standIn.nfc(), signal);
    return Capacitor.isNativePlatform() ? readNative(signal) : readInBrowser(signal);
  }
}

/** The wait that is on. */
let take: (text: string | undefined) => void = () => undefined;
let listening: Promise<void> | undefined;
/** An iPhone tells late that a sheet has closed, and a wait that began before would end with it. */
let closed: Promise<unknown> | undefined;

/** Once, for the app's life: what nobody hears the plugin keeps for the next listener, an old tag or end, too. */
async function listen(): Promise<void> {
  const { CapacitorNfc } = await import('@capgo/capacitor-nfc');
  await CapacitorNfc.addListener('nfcEvent', ({ tag }) => {
    const payload = tag.ndefMessage?.[0]?.payload ?? [];
    take(new TextDecoder().decode(Uint8Array.from(payload).subarray(RECORD_HEAD)));
  });
  // An iPhone shows a sheet of its own, which the user may close and which gives up after a minute.
  if (Capacitor.getPlatform() === 'ios') await CapacitorNfc.addListener('nfcStateChange', () => take(undefined));
}

async function readNative(signal: AbortSignal): Promise<string | undefined> {
  const { CapacitorNfc } = await import('@capgo/capacitor-nfc');
  const { status } = await CapacitorNfc.getStatus();
  if (status === 'NFC_DISABLED') throw new Error('NFC_IS_NOT_ACTIVATED');
  if (status === 'NO_NFC') throw new Error('TAG_READER_UNAVAILABLE');

  await (listening ??= listen());
  await closed;
  const text = new Promise<string | undefined>((resolve) => (take = resolve));
  try {
    await CapacitorNfc.startScanning({ invalidateAfterFirstRead: true, androidReaderModeFlags: ANDROID_FLAGS });
    return await untilAborted(text, signal);
  } finally {
    take = () => undefined;
    await CapacitorNfc.stopScanning().catch(() => undefined);
    if (Capacitor.getPlatform() === 'ios') closed = new Promise((resolve) => setTimeout(resolve, 1000));
  }
}

async function readInBrowser(signal: AbortSignal): Promise<string | undefined> {
  const Reader = (globalThis as { NDEFReader?: WebReaderClass }).NDEFReader;
  if (!Reader) throw new Error('TAG_READER_UNAVAILABLE');
  const reader = new Reader();
  const listening = new AbortController();
  const text = new Promise<string>((resolve) => {
    reader.onreading = ({ message }) => resolve(new TextDecoder().decode(message.records[0]?.data));
  });
  try {
    await reader.scan({ signal: listening.signal });
    return await untilAborted(text, signal);
  } finally {
    listening.abort();
  }
}
