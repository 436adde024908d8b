import { Component, inject, input, model, output } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Navigation } from '../../../providers/navigation/navigation';
import type { WorkOrderFilter } from '../../../providers/session/preferences';
import { isFiltering } from './work-order-filter';

/** The funnel in the header of a list of work orders or maintenance plans: bright while it narrows the list. */
@Component({
  selector: 'wo-filter-button',
  imports: [SCREEN_PARTS],
  template: `
    <ion-button
      fill="solid"
      [color]="colorFilter"
      [attr.aria-label]="'FILTER_WORK_ORDERS' | translate"
      (click)="showFilter()"
    >
      <ion-icon slot="icon-only" name="funnel" />
    </ion-button>
  `,
})
export class WorkOrderFilterButton {
  private readonly navigation = inject(Navigation);

  readonly filters = model.required<WorkOrderFilter>();
  readonly page = input<'wos' | 'mp' | 'history'>('wos');
  /** The filter screen has closed: the list has to load again, whatever the user did there. */
  readonly closed = output();

  protected get colorFilter(): string {
    return isFiltering(this.filters()) ? 'light' : 'primary';
  }

  async showFilter(): Promise<void> {
    const filters = this.filters();
    filters.page = this.page();
    const chosen = await this.navigation.openModal('ModalFilterWorkOrdersPage', filters);
    if (chosen) this.filters.set(chosen);
    this.closed.emit();
  }
}
