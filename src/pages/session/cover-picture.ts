import { inject, Injectable } from '@angular/core';
import { DeviceFiles } from '../../platform/device-files';
import { DeviceStorage } from '../../providers/device-storage';
import { EamServer } from '../../providers/server/eam-server';

/** The customer's picture behind the login, kept on the device from one login to the next. */
@Injectable({ providedIn: 'root' })
export class CoverPicture {
  private readonly files = inject(DeviceFiles);
  private readonly server = inject(EamServer);
  private readonly storage = inject(DeviceStorage);

  /** Where to show it from, to be revoked after use; "" for none. */
  async getPathCoverPicture(): Promise<string> {
    const name = await this.storage.get<string>('cover');
    const file = name && (await this.files.read(pathOf(name)).catch(() => undefined));
    return file ? URL.createObjectURL(file) : '';
  }

  /** Takes what the server names at a login: another picture, none (""), or nothing new. */
  async update(name: string | undefined): Promise<void> {
    const stored = await this.storage.get<string>('cover');
    if (name === undefined || name === stored) return;
    await this.storage.remove('cover');
    if (stored) await this.files.remove(pathOf(stored));
    if (!name) return;
    try {
      await this.downloadCoverPicture(name);
      await this.storage.set('cover', name);
    } catch (failure) {
      console.debug('No cover picture', failure);
    }
  }

  private async downloadCoverPicture(name: string): Promise<void> {
    const path = pathOf(name);
    await this.files.write(
      path,
      await this.server.file('/tarvo/misc/covers/cover_get.php', { query: { cover: name } }),
    );
  }
}

function pathOf(name: string): string {
  if (/[/\\]|\.\./.test(name)) throw new Error(`Not the name of a file: ${name}`);
  return `downloads/${name}`;
}
