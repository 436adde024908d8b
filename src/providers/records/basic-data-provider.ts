import { inject, Injectable } from '@angular/core';
import { version } from '../../../package.json';
import { DialogProvider } from '../dialog-provider';
import { endsSession } from '../offline/refusal';
import { DeviceStorage } from '../device-storage';
import { Data, EamServer, MOBILE } from '../server/eam-server';
import type { BasicData, Freefield, FreefieldSelect, Freetable } from './basic-data';
import { RequestFailure } from '../server/request-failure';
import { sameValue } from '../same-value';

/** As the user and the server are told it. */
export const APP_VERSION = version;

/** Nobody waits for the record any longer. It may still come. */
export const LONGEST_WAIT = 8_000;

/** Keeps the server's reference data on the device: configuration, types, priorities, catalogues, free fields. */
@Injectable({ providedIn: 'root' })
export class BasicDataProvider {
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly server = inject(EamServer);
  private readonly storage = inject(DeviceStorage);

  /** Unset until a download or a restore. */
  basic_data?: BasicData;

  getVersion(): string {
    return APP_VERSION;
  }

  /** Downloads the record: true, or the failure. */
  async setBasicData(): Promise<true | RequestFailure> {
    try {
      // Large, and on a slow line long on its way: given up only when nothing comes any more.
      const file = await this.server.file(`${MOBILE}/admin/basic_data`, { timeout: 60_000 });
      const { data } = JSON.parse(await file.text()) as Data<BasicData>;
      // A reply without a record fails here, before it replaces anything.
      const { last_update } = data;
      this.basic_data = data;
      // The time comes last: stopped in between, the next login downloads again.
      void this.storage.set('basic_data', data);
      void this.storage.set('basic_data_update', last_update);
      return true;
    } catch (failure) {
      // Something else answers in the server's place.
      if (failure instanceof SyntaxError) return new RequestFailure({ status: 0 });
      if (failure instanceof RequestFailure) return failure;
      throw failure;
    }
  }

  /** Downloads the record for a form that needs it now. */
  async ensure(): Promise<void> {
    if (this.basic_data) return;
    const longest = new Promise((resolve) => setTimeout(resolve, LONGEST_WAIT));
    const download = this.setBasicData().catch(console.debug);
    const result = await this.dialogCtrl.whileLoading(Promise.race([download, longest]));
    if (endsSession(result)) this.dialogCtrl.handle_error(result);
    else await this.tellMissing();
  }

  /** Forms lack their choices as long as the device holds no record: the user may have it downloaded again. */
  async tellMissing(): Promise<void> {
    if (this.basic_data) return;
    if (await this.dialogCtrl.stdConfirm('ALERT', 'NO_BASIC_DATA', 'RETRY', 'CANCEL')) await this.ensure();
  }

  getBasicData(): Promise<BasicData | null> {
    return this.storage.get<BasicData>('basic_data');
  }

  /** Takes what the device holds of the chosen server, which is nothing before its first download. */
  async recoverBasicData(): Promise<true> {
    this.basic_data = (await this.getBasicData()) ?? undefined;
    return true;
  }

  /** The value of a configuration (see `CONFIG`); "" when the server set none. */
  config(number: number): string {
    return String(this.basic_data?.config?.findLast(({ id }) => sameValue(id, number))?.value ?? '');
  }

  getFreefields(module: string): Freefield[] {
    return this.basic_data?.freefields?.filter((field) => field.module === module) ?? [];
  }

  getFreetables(module: string): Freetable[] {
    return this.basic_data?.freetables?.filter((table) => table.module === module) ?? [];
  }

  getSelects(field: string): FreefieldSelect[] {
    return this.basic_data?.selects?.filter((option) => option.field === field) ?? [];
  }
}
