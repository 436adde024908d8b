import { Injectable } from '@angular/core';
import { registerPlugin } from '@capacitor/core';
import { standIn } from './stand-in';

interface SpeedataPlugin {
  start(): Promise<void>;
  read(): Promise<{ text: string }>;
}

interface IDataPlugin {
  start(): Promise<void>;
  stop(): Promise<void>;
}

/** The scanner in Speedata handhelds. */
@Injectable({ providedIn: 'root' })
export class SpeedataScanner {
  private readonly plugin = registerPlugin<SpeedataPlugin>('SpeedataScanner');

  /** Fails on a device without this scanner. */
  async start(): Promise<void> {
    if (!standIn.scanner) await this.plugin.start();
  }

  async read(): Promise<string> {
    if (standIn.scanner) return (await standIn.scanner()) ?? '';
    return (await this.plugin.read()).text;
  }
}

/** The scanner in iData T1 handhelds. */
@Injectable({ providedIn: 'root' })
export class IDataScanner {
  private readonly plugin = registerPlugin<IDataPlugin>('IDataScanner');
  private waiting = new AbortController();

  /**
   * Starts a scan and waits for its code, however long that takes; null when a later scan takes its place. Fails on a
   * device without this scanner.
   */
  async read(): Promise<string | null> {
    this.waiting.abort();
    const { signal } = (this.waiting = new AbortController());
    if (standIn.scanner) return standIn.scanner();
    const code = new Promise<string | null>((resolve) => {
      const take = (event: Event) => resolve((event as Event & { data: string }).data);
      addEventListener('getqrdata', take, { once: true, signal });
      signal.addEventListener('abort', () => resolve(null));
    });
    await this.plugin.start();
    const text = await code;
    if (text !== null) await this.plugin.stop();
    return text;
  }
}
