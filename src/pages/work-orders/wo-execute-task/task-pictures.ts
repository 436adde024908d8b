import { inject, Injectable } from '@angular/core';
import { DeviceFiles } from '../../../platform/device-files';
import { fileNameOf } from '../../../providers/records/attachment';
import { EamServer, MOBILE } from '../../../providers/server/eam-server';
import { ServiceUrlProvider } from '../../../providers/server/service-url-provider';

/** The reference pictures of tasks. Once seen, a picture is there without network. */
@Injectable({ providedIn: 'root' })
export class TaskPictures {
  private readonly server = inject(EamServer);
  private readonly files = inject(DeviceFiles);
  private readonly serviceURL = inject(ServiceUrlProvider);

  /** The name under which the device keeps a picture: another server may have another one of the same name. */
  fileOf(name: string): string {
    return `task-${this.serviceURL.purl.replace(/\W+/g, '-')}-${fileNameOf(name)}`;
  }

  /** Undefined when the task has none, or it can't be fetched. */
  async find(name: string): Promise<Blob | undefined> {
    if (!name) return undefined;
    const path = `downloads/${this.fileOf(name)}`;
    try {
      return await this.files.read(path);
    } catch {
      return this.download(name, path);
    }
  }

  private async download(name: string, path: string): Promise<Blob | undefined> {
    try {
      const picture = await this.server.file(`${MOBILE}/files/tasks/${encodeURIComponent(name)}`);
      await this.files.write(path, picture);
      return picture;
    } catch (failure) {
      console.debug('No picture', failure);
      return undefined;
    }
  }
}
