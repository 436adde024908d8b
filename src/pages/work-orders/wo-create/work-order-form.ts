import { NgTemplateOutlet } from '@angular/common';
import { Component, inject, input, viewChild } from '@angular/core';
import dayjs from 'dayjs';
import { AssetRow } from '../../../components/asset-row/asset-row';
import { AttachmentList } from '../../../components/attachments/attachment-list';
import { DateField } from '../../../components/date-field/date-field';
import { TextRow } from '../../../components/form/text-row';
import { PickerRow } from '../../../components/picker-row/picker-row';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import type { Attachment } from '../../../providers/records/attachment';
import { AttachmentProvider } from '../../../providers/records/attachment-provider';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import type { CodeName } from '../../../providers/records/code-name';
import type { NewWorkOrder } from '../../../providers/offline/new-work-order';
import { toLocalIso } from '../../../providers/server/server-time';
import { CONFIG } from '../../../providers/records/site-config';
import { WorkOrderCodeRow } from '../codes/wo-code-row';
import { ImpactRow } from '../failure/impact-row';

/** What a user says of a work order that the server doesn't have yet. The record takes every change at once. */
@Component({
  selector: 'work-order-form',
  imports: [
    SCREEN_PARTS,
    AssetRow,
    AttachmentList,
    DateField,
    ImpactRow,
    NgTemplateOutlet,
    PickerRow,
    WorkOrderCodeRow,
  ],
  templateUrl: './work-order-form.html',
})
export class WorkOrderForm {
  private readonly attCtrl = inject(AttachmentProvider);
  private readonly basicCtrl = inject(BasicDataProvider);
  private readonly nameInput = viewChild.required<TextRow<string>>('nameInput');

  readonly wo = input.required<NewWorkOrder>();

  readonly f_impacts = this.basicCtrl.basic_data?.f_impacts ?? [];
  readonly asksImpact = [1, 3].includes(Number(this.basicCtrl.config(CONFIG.failure_details)));
  readonly f_impact_req = Number(this.basicCtrl.config(CONFIG.impact_required)) === 1;
  readonly responsible_req = Number(this.basicCtrl.config(CONFIG.responsible_required)) === 1;

  get isValid(): boolean {
    const { asset_code, wo_name, wo_responsible_id, wo_impact_function } = this.wo();
    return Boolean(
      asset_code &&
      wo_name &&
      (wo_responsible_id || !this.responsible_req) &&
      (wo_impact_function || !this.asksImpact || !this.f_impact_req),
    );
  }

  get targetProposal(): string {
    const { wo_schedule_time } = this.wo();
    return wo_schedule_time && toLocalIso(dayjs(wo_schedule_time).add(2, 'hours').toDate());
  }

  setAsset({ code, name }: Pick<CodeName, 'code' | 'name'>): void {
    const wo = this.wo();
    const isOther = code !== wo.asset_code;
    Object.assign(wo, { asset_code: code, wo_asset_name: name });
    if (isOther) this.askName();
  }

  setResponsible({ id, code, name }: CodeName): void {
    Object.assign(this.wo(), { wo_responsible_id: id, wo_responsible: `${code} ${name}` });
  }

  removeAtt(attachment: Attachment): void {
    const { attachments } = this.wo();
    attachments.splice(attachments.indexOf(attachment), 1);
    void this.attCtrl.discard(attachment.name);
  }

  /** Once the asset is there, only the name is missing. */
  askName(): void {
    const { asset_code, wo_name } = this.wo();
    if (asset_code && !wo_name) void this.nameInput().setFocus();
  }
}
