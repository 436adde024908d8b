import type { Area } from '../areas';
import { A, M, page } from '../core/api';
import { sample } from '../plant/world';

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

export const purchasing: Area = (api) => {
  api.get(`${M}/purchase/suppliers`, ({ world, query }) => ({
    items: page(world.suppliers, query, ['code', 'name']),
  }));

  api.get(`${A}/purchase/contracts`, ({ world, query }) => ({ items: page(contracts(world), query, ['label']) }));
};
