import { TestBed } from '@angular/core/testing';
import { Closing } from '../pages/work-orders/wo-execute/closing';
import { WorkOrderExecution } from '../pages/work-orders/wo-execute/execution';
import { FeedbackRecorder } from '../pages/work-orders/wo-execute/feedback-recorder';
import { Procedures } from '../pages/work-orders/wo-execute/procedures';
import { Signatures } from '../pages/work-orders/wo-execute/signatures';
import { StatusChange } from '../pages/work-orders/wo-execute/status-change';
import { WorkedTime } from '../pages/work-orders/wo-execute/worked-time';
import { blankWorkOrder, EmployeeLine, WorkOrder, WorkOrderBundle } from '../pages/work-orders/work-order';
import { AuthProvider } from '../providers/session/auth-provider';
import type { BasicData } from '../providers/records/basic-data';
import { BasicDataProvider } from '../providers/records/basic-data-provider';
import { Delivery } from '../providers/offline/delivery';
import { layEntry } from '../providers/offline/lay-entry';
import { DialogProvider } from '../providers/dialog-provider';
import { Navigation } from '../providers/navigation/navigation';
import { OpenPage } from '../providers/navigation/open-page';
import { QrScannerProvider } from '../providers/qr-scanner-provider';
import { FakeServer } from './fake-server';

export const M = '/tarvo/mobile/api/v1/maintenance';
export const A = '/tarvo/api/v1/maintenance/work_orders/7';
const NO_TIME = '0000-00-00 00:00:00';
export const updated = '2026-03-01 08:00:00';
export const offline = () => Promise.reject(new TypeError('Failed to fetch'));

/** What a case says of work order 7, a repair that has nothing special otherwise. */
export interface Case extends Partial<Omit<WorkOrderBundle, 'wo'>> {
  wo?: Partial<WorkOrder>;
  config?: Record<number, string>;
  /** The marks of its one free field. */
  required?: string;
  /** To every question. */
  answer?: boolean;
}

export const employee = (of: Partial<EmployeeLine>): EmployeeLine => ({
  wo_employee_id: 1,
  employee_id: 9,
  employee_code: 'E9',
  employee_name: 'Jo',
  wo_employee_speciality_id: 3,
  wo_allocated_time: NO_TIME,
  wo_allocated_hour: null,
  wo_worked_time: NO_TIME,
  wo_worked_hour: null,
  ...of,
});

/** The state and the services of the execution screen, on which employee 9 has opened work order 7. */
export async function openExecution({ wo, config, required = '0', answer = true, ...bundle }: Case = {}) {
  const page = new OpenPage('WoExecutePage', { wo_id: 7 }, false);
  page.instance = {};
  const scanText = vi.fn<() => Promise<string | undefined>>();
  const { getAssetCode } = QrScannerProvider.prototype;
  TestBed.configureTestingModule({
    providers: [
      { provide: OpenPage, useValue: page },
      { provide: QrScannerProvider, useValue: { scanText, getAssetCode } },
      ...[WorkOrderExecution, WorkedTime, Procedures, StatusChange, Signatures, Closing, FeedbackRecorder],
    ],
  });
  const fake = new FakeServer();
  /** Alerts, questions and toasts in their order. */
  const said: string[] = [];
  const dialogCtrl = TestBed.inject(DialogProvider);
  vi.spyOn(dialogCtrl, 'stdAlert').mockImplementation(async (_, text) => !!said.push(text) as true);
  vi.spyOn(dialogCtrl, 'stdConfirm').mockImplementation(async (_, text) => !!said.push(`${text}?`) && answer);
  vi.spyOn(dialogCtrl, 'presentToast').mockImplementation(async (text) => void said.push(`(${text})`));
  const close = vi.spyOn(TestBed.inject(Navigation), 'closePage').mockResolvedValue();
  const auth = TestBed.inject(AuthProvider);
  auth.preferences.user = { ...auth.preferences.user, id: 9, code: 'E9', name: 'Jo' };
  TestBed.inject(BasicDataProvider).basic_data = {
    config: Object.entries({ 89: '0', ...config }).map(([id, value]) => ({ id, value })),
    freefields: [{ module: 'wo', name: 'wo_ff_1', description: 'Lock', type: 'text', required, readonly: 0 }],
    specialities: [],
  } as Partial<BasicData> as BasicData;
  const records: WorkOrderBundle = {
    wo: { ...blankWorkOrder(7), type_type: 'CORR', type_code: 'BD', asset_code: 'P-1', wo_start_time: NO_TIME, ...wo },
    ...{ tasks: [], attachments: [], spare_parts: [], employees: [] },
    authorization: { uploader: '', time: '', base64: '' },
    acceptance: { uploader: '', time: '', base64: '' },
    ...bundle,
  };
  // What the server has taken is there at the next reading.
  TestBed.inject(Delivery).accepted.subscribe(({ entry, reply }) => layEntry(records, entry, reply));
  fake.on(`GET ${M}/work_orders/7`, () => structuredClone(records));
  fake.on('PUT ', { data: { updated } });
  fake.on(`POST ${A}/employees`, { data: { id: 44 } });
  const execution = TestBed.inject(WorkOrderExecution);
  await execution.display_wo();
  said.length = 0;
  return { fake, said, execution, close, scanText, records };
}
