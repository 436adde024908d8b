import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';

/** Files reach a phone's disk in pieces; each is a multiple of 3 bytes, so that their base64 texts join. */
const PIECE = 3 * 512 * 1024;

/**
 * The app's own files, where the system leaves them alone: what was captured may wait for days for the network.
 * Paths are a folder and a name, "captures/pump.jpg".
 */
@Injectable({ providedIn: 'root' })
export class DeviceFiles {
  private readonly isNative = Capacitor.isNativePlatform();

  async write(path: string, file: Blob): Promise<void> {
    const { Filesystem, directory } = await storage();
    const place = { path, directory };
    if (!this.isNative) {
      await Filesystem.writeFile({ ...place, data: file, recursive: true });
      // It says so before the browser has found room for it.
      if (!(await this.has(path))) throw new DOMException('No room', 'QuotaExceededError');
      return;
    }
    await Filesystem.writeFile({ ...place, data: await base64(file.slice(0, PIECE)), recursive: true });
    for (let at = PIECE; at < file.size; at += PIECE) {
      await Filesystem.appendFile({ ...place, data: await base64(file.slice(at, at + PIECE)) });
    }
  }

  /** Fails when there is no such file. */
  async read(path: string): Promise<Blob> {
    const { Filesystem, directory } = await storage();
    try {
      if (!this.isNative) return (await Filesystem.readFile({ path, directory })).data as Blob;
      const response = await fetch(Capacitor.convertFileSrc(await this.uri(path)));
      if (response.ok) return await response.blob();
    } catch (error) {
      console.debug(path, error);
    }
    throw new Error('NOT_FOUND');
  }

  async has(path: string): Promise<boolean> {
    const { Filesystem, directory } = await storage();
    return Filesystem.stat({ path, directory }).then(
      () => true,
      () => false,
    );
  }

  /** The files of a folder, with the times in milliseconds at which they were written. */
  async list(folder: string): Promise<{ name: string; time: number }[]> {
    const { Filesystem, directory } = await storage();
    const none = { files: [] };
    const { files } = await Filesystem.readdir({ path: folder, directory }).catch(() => none);
    return files.map(({ name, mtime }) => ({ name, time: mtime }));
  }

  /** Does nothing when there is no such file. */
  async remove(path: string): Promise<void> {
    const { Filesystem, directory } = await storage();
    await Filesystem.deleteFile({ path, directory }).catch(() => undefined);
  }

  /** The file's address for other apps of the phone. */
  async uri(path: string): Promise<string> {
    const { Filesystem, directory } = await storage();
    return (await Filesystem.getUri({ path, directory })).uri;
  }
}

/** An iPhone's `Data` goes into the backup, which would send old work again, and the user can delete files there. */
async function storage() {
  const { Filesystem, Directory } = await import('@capacitor/filesystem');
  return { Filesystem, directory: Capacitor.getPlatform() === 'ios' ? Directory.LibraryNoCloud : Directory.Data };
}

function base64(piece: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(String(reader.result).replace(/^.*,/, ''));
    reader.onerror = () => reject(reader.error ?? new Error('The file could not be read'));
    reader.readAsDataURL(piece);
  });
}
