import { Component, inject } from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { type Direction, pageParams } from '../../../providers/navigation/open-page';
import type { WorkOrderFilter } from '../../../providers/session/preferences';
import { typeFamilies } from '../codes/type-families';
import { isClosed, WORK_ORDER_STATUSES } from '../work-order-status';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    ModalFilterWorkOrdersPage: Opening<WorkOrderFilter, WorkOrderFilter>;
  }
}

type Code = string | number;

interface Section {
  title: string;
  list: 'types' | 'specialities' | 'priorities' | 'status';
  chips: { code: Code; text: string }[];
}

const PLAN_STATUSES = [
  { status: 0, key: 'INACTIVE' },
  { status: 1, key: 'ACTIVE' },
];

/**
 * Narrows a list of work orders or maintenance plans. Chips change the caller's own lists at once; a list emptied by
 * "All" is a new one, which only the result brings back.
 */
@Component({
  selector: 'page-modal-filter-work-orders',
  imports: [SCREEN_PARTS, IonButtons, IonHeader, IonTitle, IonToolbar],
  templateUrl: './modal-filter-work-orders.page.html',
  styleUrl: './modal-filter-work-orders.page.css',
})
export class ModalFilterWorkOrdersPage {
  private readonly navigation = inject(Navigation);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly basic_data = inject(BasicDataProvider).basic_data;
  private readonly params = pageParams<'ModalFilterWorkOrdersPage'>();

  readonly chosen: Record<Section['list'], Code[]> = {
    types: this.params.types ?? [],
    priorities: this.params.priorities ?? [],
    specialities: this.params.specialities ?? [],
    status: this.params.status ?? [],
  };

  readonly sections: Section[] = [
    { title: 'TYPE', list: 'types', chips: this.codes('types') },
    { title: 'SPECIALITY', list: 'specialities', chips: (this.basic_data?.specialities ?? []).map(chip) },
    { title: 'PRIORITY', list: 'priorities', chips: this.codes('priorities') },
    {
      title: 'STATUS',
      list: 'status',
      chips: this.statuses().map(({ status, key }) => ({
        code: status,
        text: `${status}. ${this.dialogCtrl.text(key)}`,
      })),
    },
  ];

  click({ list }: Section, code: Code): void {
    const codes = this.chosen[list];
    const at = codes.indexOf(code);
    if (at < 0) codes.push(code);
    else codes.splice(at, 1);
  }

  all({ list }: Section): void {
    this.chosen[list] = [];
  }

  /** There is one way out, and it takes the choice along. */
  canLeave(direction: Direction): boolean {
    if (direction === 'back') this.dismiss();
    return direction === 'forward';
  }

  dismiss(): void {
    void this.navigation.closePage<'ModalFilterWorkOrdersPage'>(this, this.chosen as WorkOrderFilter);
  }

  /** Plans are preventive work. */
  private codes(list: 'types' | 'priorities') {
    const entries =
      this.params.page === 'mp' ? this.basic_data?.[list]?.prev : typeFamilies(this.basic_data, list).flat();
    const chips = (entries ?? []).map(chip);
    // Families may share a code, which then chooses in all of them.
    return chips.filter(
      ({ code, text }, at) => chips.findIndex((first) => first.code === code && first.text === text) === at,
    );
  }

  private statuses(): { status: number; key: string }[] {
    if (this.params.page === 'mp') return PLAN_STATUSES;
    return WORK_ORDER_STATUSES.filter(({ status }) => isClosed(status) === (this.params.page !== 'wos'));
  }
}

function chip({ code, name }: { code: string; name: string }) {
  return { code, text: `${code} ${name}` };
}
