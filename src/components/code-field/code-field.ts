import { Component, inject, input, model } from '@angular/core';
import { DialogProvider } from '../../providers/dialog-provider';
import { API, Data, EamServer } from '../../providers/server/eam-server';
import { SCREEN_PARTS } from '../screen-parts';

/** What the server says of a code, by its answer's number. */
const ANSWERS: Record<number, string> = {
  1: 'DIALOG.CODE_VALID',
  2: 'DIALOG.CODE_EXIST',
  3: 'DIALOG.CODE_SPEC_CHAR',
  4: 'DIALOG.CODE_TOO_LONG',
};

/**
 * A form's row for the code of a new record, which the user may leave to the server. Left, the field says whether the
 * server would take the code; it only informs.
 */
@Component({
  selector: 'code-field',
  imports: [SCREEN_PARTS],
  template: `
    <ion-item>
      <ion-input
        labelPlacement="stacked"
        autocapitalize="characters"
        [label]="label() | translate"
        [placeholder]="'OPTIONAL' | translate"
        [(ngModel)]="code"
        (ionBlur)="checkCodeValid(code())"
      />
    </ion-item>
    @if (answer; as text) {
      <p class="hint" [class.wrong]="codeValid !== 1" role="status">
        {{ codeValid === 1 ? '' : '*' }}{{ text | translate }}
      </p>
    }
  `,
  styles: `
    p {
      margin: 8px 16px;
    }
  `,
})
export class CodeField {
  private readonly server = inject(EamServer);
  private readonly dialogCtrl = inject(DialogProvider);

  readonly label = input.required<string>();
  /** The record's member that holds the code, such as "sp_code". */
  readonly field = input.required<string>();
  readonly code = model.required<string>();

  codeValid = 0;

  protected get answer(): string | undefined {
    return ANSWERS[this.codeValid];
  }

  async checkCodeValid(code: string): Promise<void> {
    this.codeValid = 0;
    if (!code.trim()) return;
    try {
      const body = { field: this.field(), code };
      const { data } = await this.server.post<Data<{ status: number | string }>>(`${API}/admin/codes/`, body);
      // The user may have typed on.
      if (code === this.code()) this.codeValid = parseInt(String(data.status), 10);
    } catch (failure) {
      this.dialogCtrl.handle_error(failure);
    }
  }
}
