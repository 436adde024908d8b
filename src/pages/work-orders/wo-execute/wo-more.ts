import { Component, inject } from '@angular/core';
import { FreefieldRow } from '../../../components/freefields/freefield-row';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import type { Freefield, Freetable } from '../../../providers/records/basic-data';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { sameValue } from '../../../providers/same-value';
import { Stoppage, StoppageRows, STOPPAGES } from '../stoppage-rows';
import { WorkOrderExecution } from './execution';
import { FieldEdits } from './field-edits';
import { isFFdisplayed, isFFreq, isFieldRequired } from './required-fields';
import { RecordSection } from '../../../components/record-section/record-section';

/** What configuration 7 asks for, where that isn't both. */
const SHOWN_BY: Partial<Record<string, readonly Stoppage[]>> = { 1: ['wo_downtime'], 2: ['wo_prod_losses'], 3: [] };

/** The fields and tables that the site adds, downtime and losses. */
@Component({
  selector: 'wo-more',
  imports: [SCREEN_PARTS, FreefieldRow, StoppageRows, RecordSection],
  providers: [FieldEdits],
  templateUrl: './wo-more.html',
})
export class WorkOrderMore {
  protected readonly execution = inject(WorkOrderExecution);
  protected readonly edits = inject(FieldEdits);
  private readonly navigation = inject(Navigation);
  private readonly dialogCtrl = inject(DialogProvider);

  readonly freetables = inject(BasicDataProvider).getFreetables('wo');
  protected readonly isFFreq = isFFreq;

  get freefields(): Freefield[] {
    return this.execution.freefields.filter((field) => isFFdisplayed(field, this.execution.wo));
  }

  get stoppages(): readonly Stoppage[] {
    return SHOWN_BY[this.execution.config.config_07] ?? STOPPAGES;
  }

  get requiredStoppages(): Stoppage[] {
    const { wo, config } = this.execution;
    return this.stoppages.filter((field) => isFieldRequired(field, wo, config));
  }

  /** What is still to be filled in, else how long the asset stood still. */
  get summary(): string {
    const { wo } = this.execution;
    const required = [
      ...this.freefields.filter((field) => isFFreq(field, wo)).map(({ name }) => name),
      ...this.requiredStoppages,
    ];
    return required.some((field) => (wo[field] ?? '') === '') ? this.dialogCtrl.text('REQUIRED') : wo.wo_downtime;
  }

  isLocked({ readonly }: Freefield): boolean {
    return sameValue(readonly, 1);
  }

  async openFreeTable({ name: freetable, description: title }: Freetable): Promise<void> {
    if (!(await this.navigation.mayOpen('WoFreetablesFormPage'))) return;
    await this.navigation.openModal('WoFreetablesPage', { freetable, code: this.execution.wo_id, title });
  }
}
