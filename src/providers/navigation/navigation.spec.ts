import { TestBed } from '@angular/core/testing';
import { AppControl } from '../../platform/app-control';
import { Navigation } from './navigation';
import { HandBack, OpenPage } from './open-page';
import type { PageName } from './pages';
import { PAGE_REGISTRY, type PageRegistry } from './page-registry';
import { PageStack } from './page-stack';

class Screen {
  mayGo = true;
  asked: string[] = [];
  handBack?: () => HandBack;
  canLeave(direction: string): boolean {
    this.asked.push(direction);
    return this.mayGo;
  }
}

/** A stack whose screens are there at once. */
function stackOf(kind: 'root' | 'tab' | 'modal', name: PageName): PageStack {
  const show = async (component: new () => Screen, page: OpenPage) => void (page.instance = new component());
  const first = new OpenPage(name, {}, false);
  first.instance = new Screen();
  const pages = [first];
  const nav = { push: show, pop: async () => true };
  return Object.defineProperty({ kind: () => kind, pages, nav, open: async () => undefined }, 'top', {
    get: () => pages.at(-1),
  }) as never;
}

describe('Navigation', () => {
  let navigation: Navigation;
  const top = () => navigation.top?.instance as Screen;

  beforeEach(() => {
    const row = { load: async () => Screen };
    TestBed.overrideProvider(PAGE_REGISTRY, { useValue: new Proxy({} as PageRegistry, { get: () => row }) });
    navigation = TestBed.inject(Navigation);
    navigation.stacks.push(stackOf('root', 'MenuMainPage'), stackOf('tab', 'TabMaintenancePage'));
    navigation.tab = navigation.stacks[1];
  });

  it('opens a screen once, with the very parameters of its opener, and closes one at a time', async () => {
    const params = { page: 'all' } as const;
    await Promise.all([navigation.push('WoListPage', params), navigation.push('WoListPage', params)]);
    expect(navigation.tab?.pages.map(({ name }) => name)).toEqual(['TabMaintenancePage', 'WoListPage']);
    expect(navigation.top?.params).toBe(params);
    await navigation.push('WoExecutePage', { id: 5 });
    await Promise.all([navigation.pop(), navigation.pop()]);
    expect(navigation.top?.name).toBe('WoListPage');
  });

  it('asks the screen before it is covered or closed', async () => {
    await navigation.push('WoCreatePage');
    const form = top();
    form.mayGo = false;
    await navigation.push('WoListPage', { page: 'all' });
    await navigation.pop();
    await navigation.back();
    expect([form.asked, top()]).toEqual([['forward', 'back', 'back'], form]);
    await navigation.closePage(new Screen());
    expect(top()).toBe(form);
    await navigation.closePage(form);
    expect(navigation.top?.name).toBe('TabMaintenancePage');

    const minimize = vi.spyOn(TestBed.inject(AppControl), 'minimize').mockResolvedValue();
    await navigation.back();
    expect(minimize).toHaveBeenCalledOnce();
  });

  it('takes back the question of a screen that closes itself meanwhile', async () => {
    await navigation.push('WoCreatePage');
    const form = top();
    const question = document.body.appendChild(document.createElement('ion-alert'));
    const answer = new Promise<boolean>((resolve) => {
      question.dismiss = async () => (resolve(false), true);
    });
    vi.spyOn(form, 'canLeave').mockReturnValue(answer as never);
    const leaving = navigation.pop();
    await navigation.closePage(form);
    await leaving;
    question.remove();
    expect(navigation.top?.name).toBe('TabMaintenancePage');
  });

  it('hands a record back to the screen right below, once, and only if it is of its kind', async () => {
    const workOrder = { kind: 'wo', id: 5, name: 'New name' };
    await navigation.push('WoListPage', { page: 'all' });
    const list = top();
    await navigation.push('WoExecutePage', { id: 5 });
    const order = top();
    // A work order opened from a work order: neither the list nor its row may take that one's name.
    await navigation.push('WoExecutePage', { id: 5 });
    top().handBack = () => workOrder;
    await navigation.pop();
    expect(navigation.takeHandBack(list, 'wo')).toBeUndefined();
    expect(navigation.takeHandBack(order, 'mr')).toBeUndefined();
    expect(navigation.takeHandBack(order, 'wo')).toBeUndefined();

    order.handBack = () => workOrder;
    await navigation.pop();
    expect(navigation.takeHandBack<HandBack>(list, 'wo')).toBe(workOrder);
    expect(navigation.takeHandBack(list, 'wo')).toBeUndefined();

    // A record's own screen takes only what is about that one.
    for (const id of ['5', 6]) {
      navigation.top!.handedBack = workOrder;
      expect(navigation.takeHandBack<HandBack>(list, 'wo', id)).toBe(id === 6 ? undefined : workOrder);
    }
  });

  it('follows what a closed screen was still sending, and then tells the screen below', async () => {
    await navigation.push('WoListPage', { page: 'all' });
    const entered = vi.fn();
    const list = navigation.top!;
    list.element = document.createElement('div');
    list.element.addEventListener('ionViewWillEnter', entered);
    await navigation.push('WoExecutePage', { id: 5 });
    const order = top();
    let name = 'Old name';
    let end: () => void = () => undefined;
    navigation.top!.track(new Promise<void>((resolve) => (end = resolve)));
    order.handBack = () => ({ kind: 'wo', id: 5, name }) as HandBack;
    await navigation.pop();
    expect([entered.mock.calls.length, navigation.takeHandBack(list.instance!, 'wo')]).toMatchObject([0, { name }]);
    name = 'New name';
    end();
    await vi.waitFor(() => expect(entered).toHaveBeenCalledOnce());
    expect(navigation.takeHandBack(list.instance!, 'wo')).toMatchObject({ name });
  });

  describe('with a form that was left while it saves', () => {
    const FORM = 'StockToolsBookingsEditPage';
    const entered = vi.fn();
    let endSave: () => void;

    const openList = async () => {
      await navigation.push('StockToolsBookingsPage', { tool_code: 'TL-1' });
      navigation.top!.element = document.createElement('div');
      navigation.top!.element.addEventListener('ionViewWillEnter', entered);
    };

    beforeEach(async () => {
      entered.mockReset();
      await openList();
      await navigation.push(FORM, { tool_code: 'TL-1' });
      navigation.top!.track(new Promise<void>((resolve) => (endSave = resolve)));
    });

    it.each([
      ['stays', () => undefined, true],
      ['taps something else', () => void (navigation.top!.tapped = document.createElement('button')), false],
      ['goes back', () => navigation.pop(), false],
    ])('lets only that form wait, and then open when the user %s', async (_, goOn, opens) => {
      await navigation.pop();
      const decided = vi.fn();
      void navigation.mayOpen(FORM).then(decided);
      expect(await navigation.mayOpen('WoFreetablesFormPage')).toBe(true);
      await goOn();
      await new Promise((resolve) => setTimeout(resolve));
      expect(decided).not.toHaveBeenCalled();
      endSave();
      await vi.waitFor(() => expect(decided).toHaveBeenCalledWith(opens));
    });

    it('tells its opener of an end that comes while it slides away', async () => {
      vi.spyOn(navigation.tab!.nav, 'pop').mockImplementation(() => {
        endSave();
        return new Promise((resolve) => setTimeout(resolve, 0, true));
      });
      await navigation.pop();
      expect(entered).toHaveBeenCalledOnce();
    });

    it('tells its opener that was left, too, and opened anew', async () => {
      await navigation.pop();
      await navigation.pop();
      await openList();
      endSave();
      await navigation.followedToEnd();
      expect(entered).toHaveBeenCalledOnce();
    });

    it('tells its opener once a modal has left that free', async () => {
      await navigation.pop();
      const modal = stackOf('modal', 'ModalWoStatusPage');
      Object.assign(modal, { navigation });
      navigation.stacks.push(modal);
      endSave();
      await navigation.followedToEnd();
      expect(entered).not.toHaveBeenCalled();
      PageStack.prototype.ngOnDestroy.call(modal);
      expect(entered).toHaveBeenCalledOnce();
    });
  });

  it('opens a screen over the topmost modal', async () => {
    navigation.stacks.push(stackOf('modal', 'ModalSearchAssetPage'));
    await navigation.push('AssetRegisterPage', { code: 'TP-210' });
    expect(navigation.stacks.map(({ pages }) => pages.length)).toEqual([1, 1, 2]);
  });
});
