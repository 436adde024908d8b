import { Component, inject } from '@angular/core';
import { PagedList } from '../../../components/paged-list/paged-list';
import { LabelledRecord, RecordLabel } from '../../../components/record-label';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Segment, SegmentBar } from '../../../components/segment-bar/segment-bar';
import { DeviceInfo } from '../../../platform/device-info';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import type { BasicCodeEntry } from '../../../providers/records/basic-data';
import { DataServiceProvider } from '../../../providers/server/data-service-provider';
import { codeInPath, Items, MOBILE } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import { EmployeePick } from '../picks';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    ModalSearchEmployeePage: Opening<Partial<Params>, EmployeePick>;
  }
}

interface Params {
  /** Also offers the employees of this asset. */
  asset_code: string;
  wo_id: number | string;
  /** The employee is to be responsible. */
  resp: boolean;
  /** The employee is to take the next step of this workflow. */
  workflow: number;
}

interface EmployeeRow extends EmployeePick, LabelledRecord {
  on_line: number | string;
  nb_wo?: number | string;
}

/** Chooses an employee. */
@Component({
  selector: 'page-modal-search-employee',
  imports: [SCREEN_PARTS, RecordLabel, SegmentBar],
  templateUrl: './modal-search-employee.page.html',
  styleUrl: './modal-search-employee.page.css',
})
export class ModalSearchEmployeePage {
  private readonly auth = inject(AuthProvider);
  private readonly dataService = inject(DataServiceProvider);
  private readonly navigation = inject(Navigation);
  private readonly params = pageParams<'ModalSearchEmployeePage'>();
  private readonly basicData = inject(BasicDataProvider);
  readonly mode_seg_2 = inject(DeviceInfo).isIos ? 'md' : 'ios';

  readonly asset_code = this.params.asset_code ?? '';
  readonly scopes = [
    { value: 'scope', label: 'IN_MY_SCOPE' },
    ...(this.asset_code ? [{ value: 'asset', label: 'IN_ASSET_SCOPE' }] : []),
    { value: 'all', label: 'ALL' },
  ];
  segment_model = 'scope';

  specialities: BasicCodeEntry[] = [];
  specialitySegments: Segment<number | ''>[] = [{ value: '', label: 'ALL' }];
  /** "" for all. */
  spe_id: number | '' = '';

  readonly employees = new PagedList<EmployeeRow>({
    load: (page, text) => this.load(page, text),
    refreshesOffline: true,
    beforeRefresh: () => this.dataService.clearGroup('searchEmployees'),
  });

  constructor() {
    void this.employees.initializeList();
    void this.readSpecialities();
  }

  changeSpe(id: number | ''): void {
    this.spe_id = id;
    void this.employees.initializeList();
  }

  getEmployee({ id, code, name, spe_id }: EmployeePick): void {
    void this.navigation.closePage<'ModalSearchEmployeePage'>(this, { id, code, name, spe_id });
  }

  /** Needs no network. */
  selectYoursef(): void {
    const { user, speciality } = this.auth.preferences;
    this.getEmployee({ ...user, spe_id: speciality.id });
  }

  employeeWos(employee: EmployeeRow): void {
    void this.navigation.openModal('ModalEmployeeWorkOrdersPage', { employee });
  }

  private async load(page: number, q: string): Promise<EmployeeRow[]> {
    const { resp = false, workflow = '', wo_id = '' } = this.params;
    const path =
      this.segment_model === 'asset'
        ? `${MOBILE}/assets/register/${codeInPath(this.asset_code)}/employees`
        : `${MOBILE}/admin/employees`;
    const { data } = await this.dataService.browseEmployees<Items<EmployeeRow>>(path, page, {
      q,
      workflow,
      scope: this.segment_model,
      resp,
      with_base64: 1,
      wo_id,
      spe_id: this.spe_id,
    });
    return data.items;
  }

  private async readSpecialities(): Promise<void> {
    this.specialities = (await this.basicData.getBasicData())?.specialities ?? [];
    this.specialitySegments = [
      ...this.specialities.map(({ id, name }) => ({ value: id, label: name })),
      { value: '', label: 'ALL' },
    ];
  }
}
