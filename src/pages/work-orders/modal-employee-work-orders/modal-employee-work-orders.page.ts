import { Component, inject } from '@angular/core';
import { IonItemDivider } from '@ionic/angular/ion-item-divider';
import { PagedList } from '../../../components/paged-list/paged-list';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Data, EamServer, MOBILE } from '../../../providers/server/eam-server';
import { LanguageProvider } from '../../../providers/language-provider';
import { pageParams } from '../../../providers/navigation/open-page';
import { isNoTime } from '../../../providers/server/server-time';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    ModalEmployeeWorkOrdersPage: Opening<{ employee: { code: string; name: string } }>;
  }
}

interface EmployeeWorkDay {
  date: string;
  wos: {
    wo_id: number;
    wo_name: string;
    wo_status: number;
    wo_allocated_time: string;
    wo_allocated_hour: string;
  }[];
}

/** What an employee is already to do, day by day, for whoever is about to choose him. */
@Component({
  selector: 'page-modal-employee-work-orders',
  imports: [SCREEN_PARTS, IonItemDivider],
  templateUrl: './modal-employee-work-orders.page.html',
})
export class ModalEmployeeWorkOrdersPage {
  private readonly server = inject(EamServer);
  private readonly fullDate = new Intl.DateTimeFormat(inject(LanguageProvider).tag, { dateStyle: 'full' });
  readonly employee = pageParams<'ModalEmployeeWorkOrdersPage'>().employee!;

  /** All days come at once. */
  readonly days = new PagedList<EmployeeWorkDay>({
    load: () => this.load(),
    pageSize: Infinity,
    offlineWhen: 'networkOnly',
  });

  constructor() {
    void this.days.initializeList();
  }

  protected dayOf({ date }: EmployeeWorkDay): string {
    return isNoTime(date) ? '#NA' : this.fullDate.format(new Date(`${date}T00:00`));
  }

  private async load(): Promise<EmployeeWorkDay[]> {
    const path = `${MOBILE}/admin/employees/${encodeURIComponent(this.employee.code)}/work_orders`;
    const { data } = await this.server.get<Data<{ items: EmployeeWorkDay[] }>>(path, { timeout: 10_000 });
    return data.items;
  }
}
