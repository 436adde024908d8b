import { Component, inject } from '@angular/core';
import { DateField } from '../../../components/date-field/date-field';
import { LoadedRecord } from '../../../components/load-state/loaded-record';
import { PickerRow } from '../../../components/picker-row/picker-row';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Action } from '../../../providers/action';
import { AuthProvider } from '../../../providers/auth-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Draft } from '../../../providers/draft';
import { Data, EamServer, Written } from '../../../providers/eam-server';
import type { CodeName } from '../../../providers/login';
import { Navigation } from '../../../providers/navigation/navigation';
import { Direction, pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';
import { isOffline } from '../../../providers/request-failure';
import { WORKFLOWS } from '../../../providers/site-config';
import { AssetMovement, MOVEMENT_STATUS, movementsPath, newMovement, withOffset } from '../movement';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    /** A notification doesn't know where the asset stands. */
    AssetRegisterMovementPage: Opening<{ asset_code: string; location?: string }>;
  }
}

/** Moves an asset to another location: one asks for it here, and another accepts or declines it. */
@Component({
  selector: 'page-asset-register-movement',
  imports: [SCREEN_PARTS, DateField, PickerRow],
  templateUrl: './asset-register-movement.page.html',
})
export class AssetRegisterMovementPage {
  private readonly server = inject(EamServer);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly auth = inject(AuthProvider);
  protected readonly navigation = inject(Navigation);
  private readonly params = pageParams<'AssetRegisterMovementPage'>();
  private readonly path = movementsPath(this.params.asset_code);

  readonly mayAsk = this.auth.getWorkflow(WORKFLOWS.ask_for_movements) > 0;
  readonly mayJudge = this.auth.getWorkflow(WORKFLOWS.judge_movements) > 0;
  protected readonly judges = { workflow: WORKFLOWS.judge_movements };
  protected readonly STATUS = MOVEMENT_STATUS;

  readonly saving = new Action();
  readonly record = new LoadedRecord(async () => new Draft((await this.stored()) ?? newMovement(this.params.location)));
  /** No answer came to a new movement: the server may have it all the same. */
  private maybeStored = false;

  constructor() {
    void this.record.load();
  }

  protected isOpen({ movement_status }: AssetMovement): boolean {
    return movement_status === null || Number(movement_status) === MOVEMENT_STATUS.submitted;
  }

  protected isComplete(item: AssetMovement): boolean {
    return !!item.movement_to_location_id && (this.mayJudge || !!item.movement_submitted_to_employee_id);
  }

  protected moveTo(item: AssetMovement, { id, code, name }: CodeName): void {
    item.movement_to_location_id = id;
    item.to_location = `${code} ${name}`;
  }

  protected submitTo(item: AssetMovement, { id, code, name }: CodeName): void {
    item.movement_submitted_to_employee_id = id;
    item.submitted_to = `${code} ${name}`;
  }

  async saveItem(movement: Draft<AssetMovement>): Promise<void> {
    await this.saving.run(async () => {
      const item = movement.value;
      if (this.maybeStored) Object.assign(item, identityOf(await this.stored()));
      this.maybeStored = false;
      if (item.movement_id === null) await this.create(movement);
      else await this.update(movement);
    });
  }

  /** Accepts or declines; the movement changes only when the server has agreed. */
  async judge(movement: Draft<AssetMovement>, movement_status: number): Promise<void> {
    await this.saving.run(() => this.update(movement, { movement_status }));
  }

  canLeave(direction: Direction): boolean | Promise<boolean> {
    return this.dialogCtrl.mayLeave(direction, this.record.value?.changed ?? false);
  }

  private async stored(): Promise<AssetMovement | null | undefined> {
    return (await this.server.get<Data<{ item?: AssetMovement | null }>>(this.path)).data.item;
  }

  private async create(movement: Draft<AssetMovement>): Promise<void> {
    const saved = movement.saving();
    const { movement_time, movement_to_location_id, movement_submitted_to_employee_id, movement_remarks } =
      movement.value;
    const body = { movement_to_location_id, movement_submitted_to_employee_id, movement_remarks };
    try {
      const sent = { movement_time: withOffset(movement_time), ...body };
      const { data } = await this.server.post<Data<Written>>(this.path, sent);
      saved({
        movement_id: data.id ?? null,
        movement_status: MOVEMENT_STATUS.submitted,
        movement_creator: data.user ?? '',
      });
    } catch (failure) {
      this.maybeStored = isOffline(failure);
      throw failure;
    }
    void this.dialogCtrl.presentToast('SUCCESSFULLY_SAVED');
  }

  private async update(movement: Draft<AssetMovement>, judgement: Partial<AssetMovement> = {}): Promise<void> {
    const saved = movement.saving();
    const { value } = movement;
    const body = { ...value, ...judgement, movement_time: withOffset(value.movement_time) };
    await this.server.put(`${this.path}/${value.movement_id}`, body);
    saved(judgement);
    void this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
  }
}

function identityOf(stored: AssetMovement | null | undefined): Partial<AssetMovement> {
  if (!stored) return {};
  const { movement_id, movement_status, movement_creator } = stored;
  return { movement_id, movement_status, movement_creator };
}
