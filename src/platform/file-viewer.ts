import { inject, Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { DeviceFiles } from './device-files';

/** What a browser shows in a tab of its own; it saves all the rest. */
const SHOWN = /^(image|video|audio)\/|\/pdf$/;

/** Hands a file to whatever the device shows its type with. */
@Injectable({ providedIn: 'root' })
export class FileViewer {
  private readonly files = inject(DeviceFiles);

  /** `type` is the MIME type. The next file with the same extension takes this one's place. */
  async open(file: Blob, name: string, ext: string, type: string): Promise<void> {
    if (!Capacitor.isNativePlatform()) return openInBrowser(new Blob([file], { type }), name);
    const path = `downloads/file.${/^\w+$/.test(ext) ? ext : 'bin'}`;
    await this.files.write(path, file).catch(() => {
      throw new Error('STORAGE_READ_ONLY');
    });
    const filePath = await this.files.uri(path);
    const { FileOpener } = await import('@capacitor-community/file-opener');
    await FileOpener.open({ filePath, contentType: type }).catch((error: unknown) => {
      console.debug('Not opened', error);
      throw new Error('FILE_NOT_OPENED');
    });
  }
}

function openInBrowser(file: Blob, name: string): void {
  const url = URL.createObjectURL(file);
  // A tab that opens long after the tap is taken for an advertisement and blocked.
  if (!SHOWN.test(file.type) || !open(url)) {
    const link = document.createElement('a');
    link.href = url;
    link.download = name;
    link.click();
  }
  setTimeout(() => URL.revokeObjectURL(url), 60_000);
}
