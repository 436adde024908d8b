import { Component, inject, viewChild } from '@angular/core';
import { AssetRow, PickedAsset } from '../../../components/asset-row/asset-row';
import { DateField } from '../../../components/date-field/date-field';
import { TextRow } from '../../../components/form/text-row';
import { LoadedRecord } from '../../../components/load-state/loaded-record';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Action } from '../../../providers/action';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Draft } from '../../../providers/draft';
import { Data, EamServer } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { Direction, pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';
import { sameValue } from '../../../providers/same-value';
import { LOOKUP, SentOnce } from '../../../providers/server/sent-once';
import { toLocalIso } from '../../../providers/server/server-time';
import { mouldPath, mouldSave, MouldUse, UseAction } from '../mould';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    /** The mould's code and, unless it starts a new one, its current use. */
    AssetUsedInPage: Opening<{ asset_code: string; action: UseAction; used_in?: MouldUse }>;
  }
}

/** Puts a mould to use on a machine, corrects its use or ends it. */
@Component({
  selector: 'page-asset-used-in',
  imports: [SCREEN_PARTS, AssetRow, DateField],
  template: `
    <page-header heading="MOULD_P.ASSET_USED_IN" [bell]="false" />
    @let item = use.value;
    <ion-content>
      <ion-list class="block" [inert]="isLocked">
        <asset-row
          [code]="item.to_asset_code"
          [name]="item.to_asset_name"
          [unknown]="!item.used_in_asset_id"
          (picked)="setAsset($event)"
        />
        <ion-item>
          <ion-textarea
            autoGrow
            labelPlacement="stacked"
            [rows]="1"
            [label]="'REMARKS' | translate"
            [(ngModel)]="item.use_remarks"
          />
        </ion-item>
        <date-field past label="MOULD_P.START_TIME" [(ngModel)]="item.use_start_time" />
        <date-field past label="MOULD_P.END_TIME" [(ngModel)]="item.use_end_time" />
        <text-row
          #quantity
          label="MOULD_P.QUANTITY"
          [unit]="'MOULD_P.UNITS' | translate"
          [(value)]="item.use_quantity"
        />
      </ion-list>
    </ion-content>
    <form-footer [disabled]="!item.used_in_asset_id || saving.busy" (save)="saveItem()" />
  `,
})
export class AssetUsedInPage {
  private readonly server = inject(EamServer);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly params = pageParams<'AssetUsedInPage'>();
  private readonly path = mouldPath(this.params.asset_code);
  private readonly quantity = viewChild.required<TextRow<MouldUse['use_quantity']>>('quantity');

  /** Nothing is recorded ahead of time. */
  readonly opened = toLocalIso(new Date());
  readonly use = new Draft(this.formOf(this.params.used_in));
  private readonly record = new LoadedRecord(
    () => this.read(),
    () => mouldSave(this.params.asset_code),
  );
  readonly saving = new Action();
  /** A mould is in one place at a time. */
  private readonly creation = new SentOnce<MouldUse, MouldUse>(
    'used_in_id',
    async () => [(await this.read()).used_in ?? []].flat(),
    ([use], { used_in_asset_id }) => (sameValue(use.used_in_asset_id, used_in_asset_id) ? use : undefined),
  );

  /** Once a use has begun or ended, this form can't correct it any more. */
  protected get isLocked(): boolean {
    return this.saving.busy && (this.params.action !== 'edit' || !!this.use.value.use_end_time);
  }

  ionViewDidEnter(): void {
    if (this.params.action === 'end') void this.quantity().setFocus();
  }

  /** Of a scanned label only the code is known until the server has told the rest. */
  setAsset({ id, code, name }: PickedAsset): void {
    Object.assign(this.use.value, { used_in_asset_id: id ?? null, to_asset_code: code, to_asset_name: name });
  }

  async saveItem(): Promise<void> {
    await this.saving.run(async () => {
      const isNew = this.use.value.used_in_id === null;
      if (isNew) await this.record.announce(this.create());
      if (isNew || (await this.change())) await this.navigation.closePage(this);
    });
  }

  canLeave(direction: Direction): boolean | Promise<boolean> {
    return this.dialogCtrl.mayLeave(direction, this.use.changed);
  }

  private async create(): Promise<void> {
    const item = { ...this.use.value };
    const saved = this.use.saving();
    const post = () => this.server.post(`${this.path}/used_in/`, sent(item));
    await this.creation.send(item, post, ({ used_in_id }) => this.put({ ...item, used_in_id, action: 'edit' }));
    saved();
  }

  /** Once ended, the use is gone from the mould: by that also a lost answer is told. Tells whether the form is done. */
  private async change(): Promise<boolean> {
    const item = { ...this.use.value };
    const { used_in_id } = item;
    const saved = this.use.saving();
    this.record.value ??= { used_in: this.params.used_in };
    const isDone = await this.record.change({
      send: () => this.put({ ...item, action: this.params.action === 'end' ? 'end' : 'edit' }),
      about: ({ used_in }) => (sameValue(used_in?.used_in_id, used_in_id) ? used_in : undefined),
    });
    if (isDone) saved();
    const { value } = this.record;
    if (value) {
      // What was typed is about this use, not about the one that follows it.
      if (!sameValue(value.used_in?.used_in_id, used_in_id)) return true;
      this.use.follow(this.formOf(value.used_in!));
    }
    // What was typed meanwhile has yet to be saved.
    return isDone && !this.use.changed;
  }

  private async read(): Promise<{ used_in?: MouldUse | null }> {
    return (await this.server.get<Data<{ used_in?: MouldUse | null }>>(this.path, LOOKUP)).data;
  }

  private async put(item: MouldUse): Promise<void> {
    await this.server.put(`${this.path}/used_in/${item.used_in_id}`, sent(item));
  }

  /** The clock stays as the server wrote it, whatever the time of year and the device's zone. */
  private formOf(used_in?: MouldUse): MouldUse {
    const { action } = this.params;
    if (action === 'start' || !used_in) {
      return {
        used_in_id: null,
        used_in_asset_id: null,
        to_asset_code: '',
        to_asset_name: '',
        use_remarks: null,
        use_start_time: this.opened,
        use_end_time: null,
        use_quantity: null,
        action: '',
      };
    }
    return {
      ...used_in,
      use_start_time: toLocalIso(used_in.use_start_time) || null,
      use_end_time: action === 'end' ? this.opened : toLocalIso(used_in.use_end_time) || null,
    };
  }
}

/** A cleared date field holds an empty text. */
function sent(item: MouldUse): MouldUse {
  return { ...item, use_start_time: item.use_start_time || null, use_end_time: item.use_end_time || null };
}
