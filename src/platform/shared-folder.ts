import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';

/**
 * The folder "Tarvo" on the device's shared storage. Who prepares many devices copies files there that a fresh
 * install picks up. Browsers have no such place.
 */
@Injectable({ providedIn: 'root' })
export class SharedFolder {
  async read(name: string): Promise<string> {
    if (!Capacitor.isNativePlatform()) throw new Error('No shared storage');
    const { Filesystem, Encoding } = await import('@capacitor/filesystem');
    const { data } = await Filesystem.readFile({ ...(await at(name)), encoding: Encoding.UTF8 });
    return data as string;
  }

  async write(name: string, text: string): Promise<void> {
    if (!Capacitor.isNativePlatform()) return;
    const { Filesystem, Encoding } = await import('@capacitor/filesystem');
    await Filesystem.writeFile({ ...(await at(name)), data: text, encoding: Encoding.UTF8, recursive: true });
  }
}

async function at(name: string) {
  const { Directory } = await import('@capacitor/filesystem');
  const directory = Capacitor.getPlatform() === 'ios' ? Directory.Documents : Directory.ExternalStorage;
  return { directory, path: `Tarvo/${name}` };
}
