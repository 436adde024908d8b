import { A, page, type Area } from '../core/api';
import { sample } from '../plant/world';
import { purchaseOrders } from './orders';
import { purchaseRequisitions } from './requisitions';
import { suppliers } from './suppliers';

const CONTRACTS = [
  'Crane inspection',
  'Compressor service',
  'Gas and flame safety',
  'Robot maintenance',
  'Instandhaltung der Kühlwasseraufbereitung einschließlich Legionellenprüfung und Dosiertechnik',
  'Lubricants',
  'Calibration of measuring devices',
  'Forklift hire',
  'Waste oil disposal',
];

const contracts = sample(({ suppliers }) =>
  suppliers.map(({ name }, at) => ({
    id: at + 1,
    label: `C-${2401 + at} ${CONTRACTS[at % CONTRACTS.length]} (${name})`,
  })),
);

export const purchasing: Area = (api, server) => {
  for (const area of [suppliers, purchaseRequisitions, purchaseOrders]) area(api, server);

  api.get(`${A}/purchase/contracts`, ({ world, query }) => ({ items: page(contracts(world), query, ['label']) }));
};
