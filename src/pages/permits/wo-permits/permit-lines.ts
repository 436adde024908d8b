import { Component, inject, input } from '@angular/core';
import { FreefieldInput } from '../../../components/freefields/freefield-input';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { EamServer } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { toLocalIso } from '../../../providers/server/server-time';
import { isMissing, PERMIT_EDITS, PermitAnswer, PermitLine, PermitOption } from '../permit';
import { OpenedPermit, PermitLevel } from './opened-permit';

/** The checks of a level. Each answer goes to the server at once, while the user goes on to the next check. */
@Component({
  selector: 'permit-lines',
  imports: [SCREEN_PARTS],
  template: `
    @let editable = isEditable;
    @for (stored of level().lines; track stored.line_permit_id) {
      @let line = shown(stored);
      @let missing = isMissing(line);
      <ion-item
        [button]="editable"
        [disabled]="permit.deciding.busy"
        [class.f_error]="missing"
        (click)="openLine(line.line_permit_id)"
      >
        <ion-label>
          {{ line.line_name }}
          @if (answerOf(line); as answer) {
            <p>{{ answer }}</p>
          } @else if (missing) {
            <p>{{ 'REQUIRED' | translate }}</p>
          }
        </ion-label>
      </ion-item>
    }
  `,
  styles: 'p { white-space: pre-line; }',
})
export class PermitLines {
  protected readonly permit = inject(OpenedPermit);
  private readonly server = inject(EamServer);
  private readonly navigation = inject(Navigation);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly auth = inject(AuthProvider);
  private readonly fieldInput = inject(FreefieldInput);

  readonly level = input.required<PermitLevel>();
  protected readonly isMissing = isMissing;

  protected get isEditable(): boolean {
    const { permit } = this;
    return permit.isActive && permit.isNext(this.level()) && permit.canSign(this.level());
  }

  /** With the answer that is on its way. */
  protected shown(line: PermitLine): PermitLine {
    const { sending, unsent } = this.permit;
    const { line_permit_id: id } = line;
    return sending.has(id) ? { ...line, line_result: unsent.get(id)! } : line;
  }

  protected answerOf({ line_type, line_result, line_options }: PermitLine): string {
    if (Array.isArray(line_result)) {
      const names = line_result.map((id) => line_options.find(({ line_option_id }) => line_option_id === id));
      return names.flatMap((option) => option?.line_option_name ?? []).join(', ');
    }
    return line_type === 'date_time' ? this.auth.convertTime(line_result) : (line_result ?? '');
  }

  async openLine(id: number): Promise<void> {
    if (!this.isEditable) return;
    const { permit_id, record, sending, unsent } = this.permit;
    // A correction is laid over the answer before it, which a reading may still have to bring.
    if ((sending.has(id) || record.busy) && !(await record.latest())) return;
    const lineOf = (levels: PermitLevel[]) =>
      levels.flatMap(({ lines }) => lines).find(({ line_permit_id }) => line_permit_id === id);
    const isDone = await record.change({
      ask: async () => {
        const line = lineOf(this.permit.levels);
        const value = line && (await this.ask(line));
        if (value === undefined) return undefined;
        unsent.set(id, value);
        sending.add(id);
        return { field: 'line_result', value };
      },
      send: (answer) => this.server.patch(`${PERMIT_EDITS}/${permit_id}/lines/${id}`, answer),
      about: ({ levels }) => lineOf(levels),
    });
    sending.delete(id);
    if (!isDone) return;
    unsent.delete(id);
    void this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
  }

  /** Undefined when the user keeps the old answer. */
  private async ask(line: PermitLine): Promise<PermitAnswer | undefined> {
    const { line_name, line_type, line_options } = line;
    const line_result = this.permit.unsent.get(line.line_permit_id) ?? line.line_result;
    const params = { line_name, line_type, line_options, line_result };
    switch (line_type) {
      case 'text':
        return this.navigation.openModal('WoPermitsTextPage', params);
      case 'checkbox':
        return (await this.navigation.openModal('WoPermitsCheckboxPage', params)) as number[] | undefined;
      case 'select': {
        const option = await this.navigation.openModal('WoPermitsCheckboxPage', params);
        return (option as PermitOption | undefined)?.line_option_name;
      }
      case 'employee': {
        const pick = await this.navigation.openModal('ModalSearchEmployeePage', { workflow: 0 });
        return pick && `${pick.code} ${pick.name}`;
      }
      case 'date_time': {
        const field = { name: 'line_result', description: line_name, type: 'datetime' } as const;
        const time = await this.fieldInput.ask(field, line_result as string | null);
        return time && toLocalIso(time);
      }
      default:
        return undefined;
    }
  }
}
