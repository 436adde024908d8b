import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { standIn } from './stand-in';
import { untilAborted } from './until-aborted';

/** A text record begins with its length of language and a language of two letters. */
const RECORD_HEAD = 3;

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

async function readNative(signal: AbortSignal): Promise<string | undefined> {
  const { CapacitorNfc } = await import('@capgo/capacitor-nfc');
  const { status } = await CapacitorNfc.getStatus();
  if (status === 'NFC_DISABLED') throw new Error('NFC_IS_NOT_ACTIVATED');
  if (status === 'NO_NFC') throw new Error('TAG_READER_UNAVAILABLE');

  let take: (text: string) => void;
  const text = new Promise<string>((resolve) => (take = resolve));
  const listener = await CapacitorNfc.addListener('nfcEvent', ({ tag }) => {
    const payload = tag.ndefMessage?.[0]?.payload ?? [];
    take(new TextDecoder().decode(Uint8Array.from(payload).subarray(RECORD_HEAD)));
  });
  try {
    await CapacitorNfc.startScanning({ invalidateAfterFirstRead: true });
    return await untilAborted(text, signal);
  } finally {
    await listener.remove();
    await CapacitorNfc.stopScanning().catch(() => undefined);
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
