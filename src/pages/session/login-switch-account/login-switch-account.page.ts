import { Component, inject } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { SwipeRow } from '../../../components/swipe-row/swipe-row';
import type { StoredAccount } from '../../../providers/session/login';
import { Navigation } from '../../../providers/navigation/navigation';
import { LoginMemory } from '../login-memory';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    LoginSwitchAccountPage: Opening<Record<string, never>, Pick<StoredAccount, 'phone' | 'mail' | 'code'>>;
  }
}

/** The accounts that have signed in on this device; the login screen takes over the one that is tapped. */
@Component({
  selector: 'page-login-switch-account',
  imports: [SCREEN_PARTS, SwipeRow],
  templateUrl: './login-switch-account.page.html',
})
export class LoginSwitchAccountPage {
  private readonly memory = inject(LoginMemory);
  private readonly navigation = inject(Navigation);

  accounts: StoredAccount[] = [];

  constructor() {
    void this.memory.accounts().then((accounts) => (this.accounts = accounts.sort(byCode)));
  }

  selectAccount({ phone, mail, code }: StoredAccount): void {
    void this.navigation.closePage<'LoginSwitchAccountPage'>(this, { phone, mail, code });
  }

  deleteSP(account: StoredAccount): void {
    this.accounts = this.accounts.filter(({ id }) => id !== account.id);
    void this.memory.keepAccounts(this.accounts);
  }
}

/** By character codes: upper case before lower case, A10 before A9. */
const byCode = (a: StoredAccount, b: StoredAccount) => (a.code > b.code ? 1 : a.code === b.code ? 0 : -1);
