import { inject, Injectable } from '@angular/core';
import { WebBrowser } from '../../platform/web-browser';
import { settings } from '../../settings';
import { Action } from '../action';
import { DialogProvider } from '../dialog-provider';
import { API, Data, EamServer } from '../server/eam-server';

const ACCOUNT = `${API}/collaboration/community_account`;

interface CommunityAccount {
  community_account: string;
  /** 0 when the user was a member before. */
  just_created: number;
}

interface SignOn {
  name: string;
  email: string;
  phone: string;
}

/** Signs the user on to the maker's community site. */
@Injectable({ providedIn: 'root' })
export class CommunityProvider {
  private readonly server = inject(EamServer);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly browser = inject(WebBrowser);

  readonly connecting = new Action();

  async openCommunity(): Promise<void> {
    await this.connecting.run(async () => {
      const { data } = await this.server.get<Data<CommunityAccount>>(ACCOUNT);
      const { community_account, just_created } = data;
      const name = Number(just_created) === 0 ? community_account : await this.askNickname();
      if (name === undefined) await this.deleteAccount(community_account);
      else {
        const email = `${community_account}@${settings.community_mail_domain}`;
        await this.connectCommunity({ name, email, phone: '' });
      }
    });
  }

  async deleteAccount(account: string): Promise<void> {
    await this.server.delete(`${ACCOUNT}/${encodeURIComponent(account)}`);
  }

  async connectCommunity({ name, email, phone }: SignOn): Promise<void> {
    const key = String(Date.now()).slice(0, 6) + settings.community_key_suffix;
    const record = await encrypt(JSON.stringify({ name, email, phone }), key);
    await this.browser.open(`${settings.community_url}/spa/?k=${record}`);
  }

  private async askNickname(): Promise<string | undefined> {
    const answer = await this.dialogCtrl.stdPrompt(
      'COMMUNITY_P.WELCOME',
      'COMMUNITY_P.PLEASE_INPUT_NICKNAME',
      'COMMUNITY_P.GO_TO_COMMUNITY',
      'COMMUNITY_P.LATER',
      'COMMUNITY_P.EXAMPLE_NICKNAME',
    );
    return answer ? answer.inputted_text : undefined;
  }
}

/**
 * Enciphers a value as the community site reads it: AES-128-CBC over the Base64 text of its JSON, padded with zero
 * bytes, the key being the initialisation vector too.
 */
export async function encrypt(value: unknown, key: string): Promise<string> {
  const secret = new TextEncoder().encode(key);
  const text = base64(new TextEncoder().encode(JSON.stringify(value)));
  const padded = new TextEncoder().encode(text.padEnd(Math.ceil(text.length / 16) * 16, '\0'));
  const aes = await crypto.subtle.importKey('raw', secret, 'AES-CBC', false, ['encrypt']);
  const cipher = await crypto.subtle.encrypt({ name: 'AES-CBC', iv: secret }, aes, padded);
  // The browser always adds a padding block of its own; the site doesn't expect it.
  return btoa(base64(new Uint8Array(cipher, 0, padded.length)));
}

const base64 = (bytes: Uint8Array) => btoa(String.fromCharCode(...bytes));
