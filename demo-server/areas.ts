import { assets } from './assets/routes';
import { basicData } from './basic-data/routes';
import { calibrationArea } from './calibrations/routes';
import { chat } from './chat/routes';
import type { Area } from './core/api';
import { employees } from './employees/routes';
import { engineering } from './engineering/routes';
import { files } from './files/routes';
import { map } from './map/routes';
import { workPermits } from './permits/routes';
import { maintenancePlans } from './plans/routes';
import { projectArea } from './projects/routes';
import { purchasing } from './purchasing/routes';
import { reports } from './reports/routes';
import { requests } from './requests/routes';
import { session } from './session/routes';
import { stockAdjustments } from './stock/adjustments';
import { stockIssues } from './stock/issues';
import { stockReceipts } from './stock/receipts';
import { stockReturns } from './stock/returns';
import { stock } from './stock/routes';
import { trainingArea } from './trainings/routes';
import { toolArea } from './tools/routes';
import { workOrderArea } from './work-orders/routes';

export const areas: Area[] = [
  // One line each.
  session,
  basicData,
  files,
  engineering,
  map,
  assets,
  employees,
  purchasing,
  stock,
  stockIssues,
  stockReceipts,
  stockReturns,
  stockAdjustments,
  workOrderArea,
  workPermits,
  requests,
  trainingArea,
  reports,
  maintenancePlans,
  calibrationArea,
  projectArea,
  toolArea,
  chat,
];
