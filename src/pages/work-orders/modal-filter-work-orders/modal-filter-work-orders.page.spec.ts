import { TestBed } from '@angular/core/testing';
import type { BasicData } from '../../../providers/records/basic-data';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { onPage } from '../../../testing/on-page';
import { filterQuery, isFiltering } from '../lists/work-order-filter';
import { ModalFilterWorkOrdersPage } from './modal-filter-work-orders.page';

const entry = (code: string) => ({ id: 1, code, name: code.toLowerCase() });

describe('ModalFilterWorkOrdersPage', () => {
  const filter = (page?: string) => ({ types: ['REP'], priorities: [], specialities: [], status: [], page });

  beforeEach(() => {
    const families = { corr: [entry('REP')], prev: [entry('PM')], imp: [entry('MOD')] };
    TestBed.inject(BasicDataProvider).basic_data = {
      types: families,
      priorities: families,
      specialities: [entry('MEC')],
    } as unknown as BasicData;
  });

  it.each([
    ['wos', ['REP', 'PM', 'MOD'], [0, 1, 2, 3, 4, 5, 6, 7]],
    ['mp', ['PM'], [0, 1]],
    ['history', ['REP', 'PM', 'MOD'], [8, 9]],
    [undefined, ['REP', 'PM', 'MOD'], [8, 9]],
  ])('offers the list "%s" what it can hold', (page, types, statuses) => {
    const codes = onPage(filter(page), () => new ModalFilterWorkOrdersPage()).sections.map(({ chips }) =>
      chips.map(({ code }) => code),
    );
    expect(codes).toEqual([types, ['MEC'], types, statuses]);
  });

  it("changes the caller's lists by chips, and gives back all four", () => {
    const closePage = vi.spyOn(TestBed.inject(Navigation), 'closePage').mockResolvedValue();
    const record = filter('wos');
    const page = onPage(record, () => new ModalFilterWorkOrdersPage());
    const [types, , , status] = page.sections;
    for (const code of [5, 3, 4, 4]) page.click(status, code);
    page.all(types);
    page.click(types, 'PM');
    expect(filterQuery(record)).toEqual({ types: 'REP', priorities: '', specialities: '', status: '5,3' });
    // The way back takes the choice along, as the button does.
    expect(page.canLeave('back')).toBe(false);
    const result = { types: ['PM'], priorities: [], specialities: [], status: [5, 3] };
    expect(closePage).toHaveBeenCalledWith(page, result);
    expect([isFiltering(result), isFiltering({ ...result, types: [], status: [] })]).toEqual([true, false]);
  });
});
