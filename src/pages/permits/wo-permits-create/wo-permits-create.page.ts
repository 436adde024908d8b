import { Component, inject } from '@angular/core';
import { FreefieldRows, hasRequiredFields } from '../../../components/freefields/freefield-rows';
import { LoadedForm } from '../../../components/load-state/loaded-form';
import { PickerRow } from '../../../components/picker-row/picker-row';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Action } from '../../../providers/action';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import type { CodeName } from '../../../providers/records/code-name';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Draft } from '../../../providers/draft';
import { Data, EamServer } from '../../../providers/server/eam-server';
import type { WorkOrderPick } from '../../pickers/picks';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import { CANCELLED, PERMIT_EDITS, PERMITS, PermitTemplate, WorkPermit, WorkPermitBundle } from '../permit';
import { PermitCreation } from '../permit-creation';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    WoPermitsCreatePage: Opening<Partial<Pick<WorkPermit, 'permit_id' | 'wo_id' | 'wo_name'>>>;
  }
}

type PermitForm = Partial<WorkPermit>;

/** Makes a work permit for a work order, or changes or cancels one. */
@Component({
  selector: 'page-wo-permits-create',
  imports: [SCREEN_PARTS, FreefieldRows, PickerRow],
  templateUrl: './wo-permits-create.page.html',
})
export class WoPermitsCreatePage {
  private readonly server = inject(EamServer);
  private readonly permits = new PermitCreation();
  private readonly navigation = inject(Navigation);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly params = pageParams<'WoPermitsCreatePage'>();

  permit_id = this.params.permit_id;
  readonly freefields = inject(BasicDataProvider).getFreefields('wo_permit');
  readonly record = new LoadedForm<PermitForm>(
    async () => (await this.server.get<Data<WorkPermitBundle>>(`${PERMITS}/${this.permit_id}`)).data.item,
    () => `permit ${this.permit_id}`,
  );
  /** Of the chosen template; a stored permit knows only its name. */
  wp_code = '';
  protected readonly CANCELLED = CANCELLED;
  readonly saving = new Action();

  constructor() {
    const { wo_id, wo_name } = this.params;
    if (this.isStored) void this.record.load();
    else this.record.value = new Draft<PermitForm>({ wo_id, wo_name });
  }

  get isStored(): boolean {
    return this.permit_id != null;
  }

  /** A stored permit has to be there before it can be changed. */
  get isOpen(): boolean {
    const permit = this.record.value?.value;
    return !!permit && Number(permit.permit_status ?? 0) < CANCELLED;
  }

  get isComplete(): boolean {
    const value = this.record.value?.value ?? {};
    const { permit_wp_id, wo_id, permit_supplier_id } = value;
    const needed = [permit_wp_id, wo_id, ...(this.needsSupplier ? [permit_supplier_id] : [])];
    return needed.every((entry) => (entry ?? '') !== '') && hasRequiredFields(this.freefields, value);
  }

  get needsSupplier(): boolean {
    return Number(this.record.value?.value.permit_have_supplier) === 1;
  }

  setTemplate(template: CodeName): void {
    const { id, code, name, have_supplier } = template as PermitTemplate;
    this.wp_code = code;
    this.change({ permit_wp_id: id, permit_wp_name: name, permit_have_supplier: have_supplier });
  }

  setWorkOrder({ id: wo_id, name: wo_name }: WorkOrderPick): void {
    this.change({ wo_id, wo_name });
  }

  setSupplier({ id, code, name }: CodeName): void {
    this.change({ permit_supplier_id: id, supplier_code: code, supplier_name: name });
  }

  async savePermit(): Promise<void> {
    const permit = this.record.value;
    if (!permit || !this.isOpen || !this.isComplete) return;
    await this.saving.run(async () => {
      if (this.isStored) {
        await this.record.save((item) => this.server.put(`${PERMIT_EDITS}/${this.permit_id}`, this.bodyOf(item)));
      } else if (!(await this.create(permit))) return;
      // What was typed meanwhile has yet to be saved.
      if (!permit.changed) await this.navigation.closePage(this);
    });
  }

  private async create(permit: Draft<PermitForm>): Promise<boolean> {
    if (!(await this.dialogCtrl.stdConfirm('CREATE_PERMIT', 'ARE_YOU_SURE', 'OK', 'CANCEL'))) return false;
    const saved = permit.saving();
    const id = await this.permits.create(this.bodyOf(permit.value), permit.value.permit_wp_name ?? '');
    saved();
    if (permit.changed) {
      this.permit_id = id;
      void this.record.load();
    }
    if (this.navigation.isOnTop(this)) await this.dialogCtrl.stdAlert('ALERT', 'SUCCESSFUL', 'CLOSE');
    return true;
  }

  async cancelPermit(): Promise<void> {
    await this.record.change({
      ask: () => this.dialogCtrl.stdConfirm('CANCEL_PERMIT', 'ARE_YOU_SURE', 'OK', 'CANCEL'),
      send: () => this.server.patch(`${PERMIT_EDITS}/${this.permit_id}`, { field: 'permit_status', value: CANCELLED }),
      about: (permit) => permit.toJSON().permit_status,
    });
  }

  private change(changes: PermitForm): void {
    Object.assign(this.record.value!.value, changes);
  }

  /** What the server takes: every field of the site, also the empty ones. */
  private bodyOf(value: PermitForm): object {
    return {
      wp_id: value.permit_wp_id,
      wo_id: value.wo_id,
      permit_supplier_id: value.permit_supplier_id ?? null,
      ...Object.fromEntries(this.freefields.map(({ name }) => [name, value[name] ?? null])),
      ...(this.isStored && { permit_wp_next_sequence: value.permit_wp_next_sequence }),
    };
  }
}
