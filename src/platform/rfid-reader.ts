import { Injectable } from '@angular/core';
import { registerPlugin } from '@capacitor/core';
import { standIn } from './stand-in';
import { untilAborted } from './until-aborted';

interface UhfReaderPlugin {
  /** "success" when the reader is ready. */
  open(): Promise<{ answer: string }>;
  /** Waits for the first tag in reach. */
  inventory(): Promise<{ epc: string }>;
  stop(): Promise<void>;
}

/** The UHF reader in RFID handhelds. */
@Injectable({ providedIn: 'root' })
export class RfidReader {
  private readonly plugin = registerPlugin<UhfReaderPlugin>('UhfReader');

  /** Waits for a tag and gives its code; undefined when the wait is ended. */
  async read(signal: AbortSignal): Promise<string | undefined> {
    if (standIn.rfid) return untilAborted(standIn.rfid(), signal);
    await this.open();
    try {
      return (await untilAborted(this.plugin.inventory(), signal))?.epc;
    } finally {
      await this.plugin.stop();
    }
  }

  private async open(): Promise<void> {
    const answer = await this.plugin.open().catch((error: unknown) => {
      if ((error as { code?: string }).code === 'UNIMPLEMENTED') throw new Error('TAG_READER_UNAVAILABLE');
      throw error;
    });
    if (answer.answer !== 'success') throw new Error(answer.answer);
  }
}
