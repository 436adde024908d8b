import { TestBed } from '@angular/core/testing';
import { FakeServer } from '../../../testing/fake-server';
import { FaultTree } from './fault-tree';

const PATH = '/tarvo/mobile/api/v1/assets/register/A/fault_tree';
const items = (...codes: string[]) => ({ data: { items: codes.map((code) => ({ code, name: code, nb: 1 })) } });

describe('FaultTree', () => {
  const make = () =>
    TestBed.runInInjectionContext(
      () =>
        new FaultTree({
          asset_code: 'A',
          asset_name: 'Press',
          asset_model: 'M & 1#',
          asset_class: 'PRES All presses',
          asset_type: 'Hydraulic',
        }),
    );
  const shown = ({ levels, work_orders }: FaultTree) => [
    ...levels.map(({ nodes }) => nodes.map(({ code }) => code).join()),
    work_orders.length,
  ];

  it('leads from the failure mode to the work orders, and closes what lies below another choice', async () => {
    const fake = new FakeServer().on(`GET ${PATH}`, items('X', 'Y'));
    const tree = make();
    await tree.load(0);
    for (const level of tree.levels) await tree.open(level, level.nodes[0]);
    expect(shown(tree)).toEqual(['X,Y', 'X,Y', 'X,Y', 'X,Y', 2]);
    expect(fake.requests.at(-1)!.query).toEqual({
      ...{ f_mode: 'X', f_mec: 'X', f_cause: 'X', sol: 'X' },
      ...{ model: '', class: '', type: '' },
    });

    await tree.open(tree.levels[1], tree.levels[1].nodes[1]);
    expect(shown(tree)).toEqual(['X,Y', 'X,Y', 'X,Y', '', 0]);
    expect(tree.levels.map(({ open }) => open)).toEqual(['X', 'Y', '', '']);

    Object.assign(tree.include, { model: true, class: true, type: true });
    await tree.load(0);
    expect(shown(tree)).toEqual(['X,Y', '', '', '', 0]);
    expect(fake.requests.at(-1)!.query).toEqual({ model: 'M & 1#', class: 'PRES', type: 'Hydraulic' });
  });

  it('drops an answer that another tap has overtaken, and lets a failed level be asked for again', async () => {
    const fake = new FakeServer().on(`GET ${PATH}`, items('X', 'Y'));
    const tree = make();
    await tree.load(0);
    const [modes] = tree.levels;
    let answer: (reply: unknown) => void = () => undefined;
    fake.on(`GET ${PATH}`, () => new Promise((resolve) => (answer = resolve)));
    const late = tree.open(modes, modes.nodes[0]);
    await vi.waitFor(() => expect(fake.requests).toHaveLength(2));
    fake.on(`GET ${PATH}`, items('new'));
    await tree.open(modes, modes.nodes[1]);
    answer(items('old'));
    await late;
    expect(shown(tree).slice(0, 2)).toEqual(['X,Y', 'new']);

    fake.on(`GET ${PATH}`, { error: { code: 500, message: 'DOWN' } });
    await tree.open(modes, modes.nodes[0]);
    expect([tree.failure, tree.busy, modes.open, shown(tree)[1]]).toEqual(['DOWN', false, 'X', '']);
    fake.on(`GET ${PATH}`, items('again'));
    await tree.load();
    expect([tree.failure, shown(tree)[1]]).toEqual(['', 'again']);
  });
});
