import { inject, Injectable } from '@angular/core';
import { SecureStore } from '../../platform/secure-store';
import { DeviceStorage } from '../../providers/device-storage';
import { sameValue } from '../../providers/same-value';
import type { LoginUser, StoredAccount, StoredLogin } from '../../providers/session/login';

/** The login that the device remembers, and the accounts that have signed in on it. */
@Injectable({ providedIn: 'root' })
export class LoginMemory {
  private readonly storage = inject(DeviceStorage);
  private readonly secrets = inject(SecureStore);

  /** With its password, when that is remembered; null on a fresh device. */
  async read(): Promise<StoredLogin | null> {
    const login = await this.storage.get<StoredLogin>('login');
    if (!login || login.password || !login.remember_me) return login;
    return { ...login, password: await this.secrets.get(login.username).catch(() => '') };
  }

  async write({ username, password, remember_me }: StoredLogin): Promise<void> {
    const former = await this.storage.get<StoredLogin>('login');
    // The name is remembered even where the phone keeps no secrets.
    await this.storage.set('login', { username, password: '', remember_me });
    if (former && (former.username !== username || !remember_me)) await this.secrets.remove(former.username);
    if (remember_me) await this.secrets.set(username, password);
  }

  /** A remembered login goes on with the user's new password. */
  async changePassword(password: string): Promise<void> {
    const login = await this.storage.get<StoredLogin>('login');
    if (login?.remember_me) await this.write({ ...login, password });
  }

  async accounts(): Promise<StoredAccount[]> {
    return (await this.storage.get<StoredAccount[]>('user_accounts')) ?? [];
  }

  async keepAccounts(accounts: StoredAccount[]): Promise<void> {
    await this.storage.set('user_accounts', accounts);
  }

  /** Adds the account of a user who has signed in, or brings it up to date. */
  async checkStoredAccount({ id, code, name, user_email, user_phone }: LoginUser): Promise<void> {
    const account = { id, code, name, mail: user_email, phone: user_phone };
    const accounts = await this.accounts();
    const index = accounts.findIndex((stored) => sameValue(stored.id, id));
    accounts.splice(index < 0 ? accounts.length : index, 1, account);
    await this.keepAccounts(accounts);
  }
}
