import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';

/** Keeps secrets in the phone's credential store. A browser has none: there they last as long as the page. */
@Injectable({ providedIn: 'root' })
export class SecureStore {
  private readonly memory = new Map<string, string>();

  async get(key: string): Promise<string> {
    const native = await this.native();
    return (native ? await native.SecureStorage.getItem(key) : this.memory.get(key)) ?? '';
  }

  async set(key: string, value: string): Promise<void> {
    const native = await this.native();
    if (native) await native.SecureStorage.setItem(key, value);
    else this.memory.set(key, value);
  }

  async remove(key: string): Promise<void> {
    const native = await this.native();
    if (native) await native.SecureStorage.removeItem(key);
    else this.memory.delete(key);
  }

  /** The plugin's module, not the plugin: awaiting a plugin would call its `then`. */
  private async native() {
    return Capacitor.isNativePlatform() ? import('@aparajita/capacitor-secure-storage') : undefined;
  }
}
