import { Component, inject } from '@angular/core';
import { LoadedRecord } from '../../../components/load-state/loaded-record';
import { PersonRow } from '../../../components/person-row';
import { PictureUpload } from '../../../components/picture-upload/picture-upload';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Action } from '../../../providers/action';
import { DialogProvider } from '../../../providers/dialog-provider';
import { API, Data, EamServer, MOBILE } from '../../../providers/server/eam-server';
import { pageParams } from '../../../providers/navigation/open-page';
import { refusedWith } from '../../../providers/server/request-failure';
import { settings } from '../../../settings';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    AdminEmployeeCreatePage: Opening<{ code: string }>;
  }
}

/** The server may send more: a reset sends all of it back. */
interface EmployeeAccount {
  employee_id: number;
  employee_code: string;
  employee_name: string;
  employee_phone: string | null;
  /** Also the login. */
  employee_email: string;
  /** Above 10 the account is locked. */
  user_login_attempts: number;
  /** Empty for an employee whose password and picture can't be changed here. */
  item_id: number | string;
}

const EMPLOYEES = '/admin/employees';
const employee = (code: string) => `${EMPLOYEES}/${encodeURIComponent(code)}`;

/** What an administrator can do for one employee's account. */
@Component({
  selector: 'page-admin-employee-create',
  imports: [SCREEN_PARTS, PersonRow, PictureUpload],
  templateUrl: './admin-employee-create.page.html',
  styles: `
    section,
    .account {
      max-width: 720px;
      margin: var(--gap) auto;
      padding-inline: var(--gap);
    }

    section {
      text-align: center;
    }

    h2 {
      color: var(--ion-color-danger);
      font-size: 1rem;
    }

    output {
      font-size: 1.75rem;
      font-weight: 700;
      letter-spacing: 0.2em;
      overflow-wrap: anywhere;
      user-select: text;
    }

    .account {
      display: flex;
      flex-wrap: wrap;
      gap: 8px;
    }

    .account ion-button {
      flex: auto;
      margin: 0;
    }
  `,
})
export class AdminEmployeeCreatePage {
  private readonly server = inject(EamServer);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly param_code = pageParams<'AdminEmployeeCreatePage'>().code;

  protected readonly unlocking = new Action();
  protected readonly resetting = new Action();

  readonly record = new LoadedRecord(async () => {
    const path = MOBILE + employee(this.param_code);
    return (await this.server.get<Data<{ item: EmployeeAccount }>>(path)).data.item;
  });
  /** Of the last reset. */
  new_password = '';

  constructor() {
    void this.record.load();
  }

  async unlockUser(): Promise<void> {
    const item = this.record.value;
    if (!item) return;
    const change = { field: 'unlock', value: 0 };
    await this.unlocking.run(async () => {
      await this.server.patch(API + employee(item.employee_code), change);
      item.user_login_attempts = 0;
      void this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
    });
  }

  async resetPassword(): Promise<void> {
    const question = this.dialogCtrl.text('RESET_PASSWORD_OF', { name: this.record.value?.employee_name ?? '' });
    if (await this.dialogCtrl.stdConfirm('NEW_PASSWORD', question, 'OK', 'CANCEL')) await this.newpassword();
  }

  protected picturePath({ employee_code }: EmployeeAccount): string {
    return `${MOBILE}${employee(employee_code)}/picture`;
  }

  private async newpassword(): Promise<void> {
    const item = this.record.value;
    const body = { ...item, login: item?.employee_email, pxz: settings.password_reset_token };
    await this.resetting.run(async () => {
      try {
        const path = `${MOBILE}${EMPLOYEES}/current/password/`;
        this.new_password = (await this.server.patch<Data<{ password: string }>>(path, body)).data.password;
      } catch (failure) {
        if (!refusedWith(failure, 404)) throw failure;
        this.dialogCtrl.errorAlert(404, 'NO_USER_FOUND');
      }
    }, 'UPLOADING');
  }
}
