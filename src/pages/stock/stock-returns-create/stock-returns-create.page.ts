import { Component, inject } from '@angular/core';
import type { DocumentStep } from '../../../components/document/document';
import { DOCUMENT_PARTS } from '../../../components/document/document-parts';
import { DocumentState } from '../../../components/document/document-state';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import type { CodeName } from '../../../providers/records/code-name';
import { API, EamServer } from '../../../providers/server/eam-server';
import type { Opening } from '../../../providers/navigation/pages';
import { toLocalIso } from '../../../providers/server/server-time';
import { CONFIG, WORKFLOWS } from '../../../providers/records/site-config';
import { IssuePick, RETURNS, StockReturn, StockReturnDetail } from '../return';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    /** Without an id it makes a new return. */
    StockReturnsCreatePage: Opening<{ id?: number | string }>;
  }
}

/** A stock return: parts of an issue come back. */
@Component({
  selector: 'page-stock-returns-create',
  imports: [DOCUMENT_PARTS],
  templateUrl: './stock-returns-create.page.html',
})
export class StockReturnsCreatePage {
  private readonly server = inject(EamServer);
  private readonly auth = inject(AuthProvider);
  readonly config_39 = inject(BasicDataProvider).config(CONFIG.issue_requester);

  readonly document = new DocumentState<StockReturn, StockReturnDetail>({
    kind: 'return',
    path: RETURNS,
    blank: () => this.blank(),
    form: ({ issue_id, employee_id, return_time, return_description }) => ({
      issue_id,
      employee_id,
      return_time,
      return_description,
    }),
    isComplete: ({ issue_id, employee_id }) => !!issue_id && !!employee_id,
    freefields: 'sp_return',
    workflow: WORKFLOWS.validate_returns,
    signed: true,
    printed: ({ return_code }) => `${API}/print/return/${encodeURIComponent(return_code)}`,
    lines: {
      form: (line, { issue_id }) => ({ page: 'StockReturnsSpPage', params: { ...line, issue_id: Number(issue_id) } }),
    },
  });

  protected readonly isOpenedNew = this.document.isNew;

  get steps(): DocumentStep[] {
    const { isOpen, details } = this.document;
    return isOpen && details.length ? [{ label: 'SUBMIT', icon: 'person', run: () => this.submit() }] : [];
  }

  get summary(): string {
    const { issue_code, employee_code, employee_name } = this.document.value;
    return [issue_code, [employee_code, employee_name].filter(Boolean).join(' ')].filter(Boolean).join(', ');
  }

  /** The server tells the work order of the other issue. */
  setIssue({ id, code, employee }: IssuePick): void {
    const issue = { issue_id: id, issue_code: code, issue_employee: employee };
    Object.assign(this.document.value, issue, { wo_id: null, wo_name: '' });
  }

  setRequester({ id, code, name }: CodeName): void {
    Object.assign(this.document.value, { employee_id: id, employee_code: code, employee_name: name });
  }

  private submit(): Promise<void> {
    const picker = { page: 'ModalSearchEmployeePage', params: { workflow: WORKFLOWS.validate_returns } } as const;
    return this.document.submit(picker, ({ id }) => {
      const path = `${API}/stock/returns/${encodeURIComponent(this.document.code)}/submit`;
      return this.server.post(path, { submit_to: id }, { timeout: 20_000 });
    });
  }

  private blank(): StockReturn {
    const { id, code, name } = this.auth.preferences.user;
    const isPreset = ['1', '2'].includes(this.config_39);
    return {
      ...{ return_id: '', return_code: '', return_status: -1 },
      ...{ issue_id: '', issue_code: '', issue_employee: '' },
      employee_id: isPreset ? id : '',
      employee_code: isPreset ? code : '',
      employee_name: isPreset ? name : '',
      return_time: toLocalIso(new Date()),
      return_description: '',
    };
  }
}
