import { Component, inject } from '@angular/core';
import { DateField } from '../../../components/date-field/date-field';
import { LoadedForm } from '../../../components/load-state/loaded-form';
import { PickerRow } from '../../../components/picker-row/picker-row';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Action } from '../../../providers/action';
import { AuthProvider } from '../../../providers/session/auth-provider';
import type { CodeName } from '../../../providers/records/code-name';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Draft } from '../../../providers/draft';
import { Data, EamServer, RequestOptions, Written } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';
import { sameValue } from '../../../providers/same-value';
import { LOOKUP, SentOnce } from '../../../providers/server/sent-once';
import { WORKFLOWS } from '../../../providers/records/site-config';
import { Asset, assetSave } from '../asset';
import { AssetMovement, MOVEMENT_STATUS, movementsPath, newMovement, withOffset } from '../movement';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    /** A notification knows only the asset's code. */
    AssetRegisterMovementPage: Opening<{ asset_code: string; asset_id?: Asset['asset_id']; location?: string }>;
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

  private readonly creating = new Action();
  readonly record: LoadedForm<AssetMovement> = new LoadedForm(
    async () => (await this.stored()) ?? this.withoutOpen(),
    () => assetSave({ asset_id: this.params.asset_id ?? this.params.asset_code }),
  );
  private readonly creation = new SentOnce<AssetMovement, AssetMovement, Identity>(
    'movement_id',
    async () => [(await this.stored(LOOKUP)) ?? []].flat(),
    ([item], { movement_to_location_id: to }) =>
      sameValue(item.movement_to_location_id, to) ? identityOf(item) : undefined,
  );

  constructor() {
    void this.record.load();
  }

  /** There is nothing to judge, and the user may not ask for a movement. */
  protected get hasNone(): boolean {
    return !this.mayAsk && this.record.value?.value.movement_id === null;
  }

  protected get isBusy(): boolean {
    return this.creating.busy || this.record.isChanging;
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
    if (movement.value.movement_id === null) await this.creating.run(() => this.create(movement));
    else await this.update(movement);
  }

  /** Accepts or declines, with what was typed. */
  async judge(movement: Draft<AssetMovement>, movement_status: number): Promise<void> {
    await this.update(movement, { movement_status });
  }

  private async stored(options?: RequestOptions): Promise<AssetMovement | null | undefined> {
    return (await this.server.get<Data<{ item?: AssetMovement | null }>>(this.path, options)).data.item;
  }

  /** The server tells only of a movement that waits: the one on the screen has been judged, either way. */
  private withoutOpen(): AssetMovement {
    const shown = this.record.value?.value;
    if (!shown || shown.movement_id === null) return newMovement(this.params.location);
    return { ...shown, movement_status: MOVEMENT_STATUS.accepted };
  }

  private async create(movement: Draft<AssetMovement>): Promise<void> {
    const saved = movement.saving();
    const { movement_time, movement_to_location_id, movement_submitted_to_employee_id, movement_remarks } =
      movement.value;
    const body = { movement_to_location_id, movement_submitted_to_employee_id, movement_remarks };
    const post = async (): Promise<Identity> => {
      const sent = { movement_time: withOffset(movement_time), ...body };
      const { data } = await this.server.post<Data<Written>>(this.path, sent);
      return {
        movement_id: data.id ?? null,
        movement_status: MOVEMENT_STATUS.submitted,
        movement_creator: data.user ?? '',
      };
    };
    const sending = this.creation.send(movement.value, post, (found) => this.put({ ...movement.value, ...found }));
    saved(await this.record.announce(sending));
    void this.dialogCtrl.presentToast('SUCCESSFULLY_SAVED');
    void this.record.load();
  }

  private async update(movement: Draft<AssetMovement>, judgement: Partial<AssetMovement> = {}): Promise<void> {
    const isDone = await this.record.change({
      send: async () => {
        const saved = movement.saving();
        await this.put({ ...movement.value, ...judgement });
        // The server may write it in a form of its own.
        saved();
      },
    });
    if (isDone) void this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
  }

  private async put(item: AssetMovement): Promise<void> {
    const body = { ...item, movement_time: withOffset(item.movement_time) };
    await this.server.put(`${this.path}/${item.movement_id}`, body);
  }
}

/** What the server sets of a new movement. */
type Identity = Pick<AssetMovement, 'movement_id' | 'movement_status' | 'movement_creator'>;

function identityOf({ movement_id, movement_status, movement_creator }: AssetMovement): Identity {
  return { movement_id, movement_status, movement_creator };
}
