import { Component, inject } from '@angular/core';
import { RecordLabel } from '../../../components/record-label';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Action } from '../../../providers/action';
import type { CodeName } from '../../../providers/records/code-name';
import { DialogProvider } from '../../../providers/dialog-provider';
import { MOBILE } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import { pickerList } from '../../pickers/picker-list';
import type { PermitTemplate } from '../permit';
import { PermitCreation } from '../permit-creation';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    ModalSearchWpPage: Opening<{ wo_id?: number | null }, CodeName & { have_supplier: number }>;
  }
}

/** Chooses a permit template; opened for a work order, it makes the permit at once. */
@Component({
  selector: 'page-modal-search-wp',
  imports: [SCREEN_PARTS, RecordLabel],
  template: `
    <page-header heading="WORK_PERMITS" />
    <paged-list noRefresh>
      <ion-item
        *listRow="let template of templates"
        button
        [detail]="false"
        [disabled]="creating.busy"
        (click)="getItem(template)"
      >
        <record-label [row]="template" />
      </ion-item>
    </paged-list>
  `,
})
export class ModalSearchWpPage {
  private readonly permits = new PermitCreation();
  private readonly navigation = inject(Navigation);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly wo_id = pageParams<'ModalSearchWpPage'>().wo_id;
  readonly creating = new Action();

  /** Servers differ in the name by which they take the page. */
  readonly templates = pickerList<PermitTemplate>(`${MOBILE}/risks/wp`, (page, q) => ({ page, p: page, q }));

  constructor() {
    void this.templates.initializeList();
  }

  async getItem({ id, code, name, have_supplier }: PermitTemplate): Promise<void> {
    if (this.wo_id == null)
      return this.navigation.closePage<'ModalSearchWpPage'>(this, { id, code, name, have_supplier });
    await this.creating.run(async () => {
      if (!(await this.dialogCtrl.stdConfirm('CREATE_PERMIT', 'ARE_YOU_SURE', 'OK', 'CANCEL'))) return;
      await this.permits.create({ wo_id: this.wo_id, wp_id: id }, name);
      await this.navigation.closePage<'ModalSearchWpPage'>(this);
    });
  }
}
