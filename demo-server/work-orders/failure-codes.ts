import { basicRecords } from '../basic-data/data';
import { M, page, type Area } from '../core/api';

const { failure_modes, failure_mechanisms, failure_causes, maintenance_activities } = basicRecords;

/** What a mechanism group can do to which group of modes; a group that isn't named here fits all. */
const MECHANISMS: Record<string, string[]> = { MECH: ['MATE', 'CONT'], ELEC: ['ELEC', 'CONT'] };

/** The steps of the failure analysis, each for the code chosen one step before. */
export const failureCodes: Area = (api) => {
  api.get(`${M}/admin/failure_modes`, () => ({ items: failure_modes }));

  api.get(`${M}/admin/failure_mechanisms`, ({ query }) => {
    const mode = failure_modes.find(({ fm }) => fm.some(({ code }) => code === query['fm_code']));
    const fitting = MECHANISMS[mode?.category.asset_category_code ?? ''];
    const text = (query['q'] ?? '').toLowerCase();
    const groups = failure_mechanisms
      .filter(({ failure_mechanism }) => fitting?.includes(failure_mechanism.failure_mechanism_code) ?? true)
      .map((group) => ({
        ...group,
        sub: group.sub.filter(({ code, name }) => `${code} ${name}`.toLowerCase().includes(text)),
      }));
    return {
      items: page(
        groups.filter(({ sub }) => sub.length),
        { p: query['p'] ?? '1' },
      ),
    };
  });

  api.get(`${M}/admin/failure_causes`, () => ({ items: failure_causes }));
  api.get(`${M}/admin/maintenance_activities`, () => ({ items: maintenance_activities }));
};
