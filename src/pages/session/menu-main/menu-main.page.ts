import { afterNextRender, Component, DestroyRef, inject, Injector, viewChildren } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { IonTabBar } from '@ionic/angular/ion-tab-bar';
import { IonTabButton } from '@ionic/angular/ion-tab-button';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { SignsOut } from '../../../components/signs-out';
import '../../../components/icons';
import { AttachmentProvider } from '../../../providers/records/attachment-provider';
import { SystemNotifications } from '../../../platform/system-notifications';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { ChatsProvider } from '../../../providers/chat/chats-provider';
import { DeviceStorage } from '../../../providers/device-storage';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import type { PageName } from '../../../providers/navigation/pages';
import { PageStack } from '../../../providers/navigation/page-stack';
import { TaskProvider } from '../../../providers/offline/task-provider';
import type { Opening } from '../../../providers/navigation/pages';
import { RIGHTS, WORKFLOWS } from '../../../providers/records/site-config';
import { sameValue } from '../../../providers/same-value';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    MenuMainPage: Opening<{ tab: string | null }>;
  }
}

interface HomeTab {
  /** Also what the device remembers of the last tab. */
  key: string;
  root: PageName;
  title: string;
  icon: string;
  /** Shown when the levels of these rights and workflows add up to more than 0. */
  rights: number[];
  workflows?: number[];
}

const TABS: HomeTab[] = [
  {
    key: 'tabAssetRoot',
    root: 'TabAssetPage',
    title: 'ASSETS_SHORT',
    icon: 'cube',
    rights: [
      RIGHTS.assets,
      RIGHTS.parameters,
      RIGHTS.error_messages,
      RIGHTS.maintenance_plans,
      RIGHTS.projects,
      RIGHTS.reports,
    ],
  },
  { key: 'tabRequestRoot', root: 'TabRequestPage', title: 'REQUESTS', icon: 'warning', rights: [RIGHTS.requests] },
  {
    key: 'tabMaintenanceRoot',
    root: 'TabMaintenancePage',
    title: 'MAINTENANCE_SHORT',
    icon: 'build',
    rights: [RIGHTS.work_order_history, RIGHTS.execution],
    workflows: [
      WORKFLOWS.create_work_orders,
      WORKFLOWS.confirm_work_orders,
      WORKFLOWS.confirm_own_work_orders,
      WORKFLOWS.all_work_orders,
    ],
  },
  {
    key: 'tabStockRoot',
    root: 'TabStockPage',
    title: 'STOCK',
    icon: 'bearing',
    rights: [
      RIGHTS.spare_parts,
      RIGHTS.suppliers,
      RIGHTS.receipts,
      RIGHTS.issues,
      RIGHTS.returns,
      RIGHTS.adjustments,
      RIGHTS.requisitions,
      RIGHTS.purchase_orders,
    ],
  },
  { key: 'tabChatRoot', root: 'Chat2ListPage', title: 'CHATS', icon: 'chatbubbles', rights: [RIGHTS.chat] },
];

/** Home: up to five tabs, each with a stack of screens of its own. */
@Component({
  selector: 'page-menu-main',
  imports: [SCREEN_PARTS, IonBadge, IonTabBar, IonTabButton, PageStack, SignsOut],
  templateUrl: './menu-main.page.html',
  styleUrl: './menu-main.page.css',
})
export class MenuMainPage {
  private readonly auth = inject(AuthProvider);
  private readonly storage = inject(DeviceStorage);
  private readonly injector = inject(Injector);
  protected readonly navigation = inject(Navigation);
  protected readonly chats = inject(ChatsProvider);

  private readonly stacks = viewChildren(PageStack);

  readonly tabs = TABS.filter((tab) => this.isShown(tab));
  selected?: HomeTab;
  /** A tab's screens are made when it is first chosen. */
  readonly opened: HomeTab[] = [];

  constructor() {
    const { tab } = pageParams<'MenuMainPage'>();
    const first = this.tabs.find(({ key }) => key === tab) ?? this.tabs.at(0);
    if (first) this.select(first);
    void this.navigation.prepare(this.tabs.map(({ root }) => root));
    void inject(TaskProvider).resumeUploads();
    void inject(AttachmentProvider).clearLeftovers();
    if (this.tabs.some(({ root }) => root === 'Chat2ListPage')) this.followChats();
  }

  select(tab: HomeTab): void {
    this.selected = tab;
    if (!this.opened.includes(tab)) this.opened.push(tab);
    void this.storage.set('last_tab', tab.key);
    // A new tab's stack is there after the next drawing.
    const toFront = () => {
      const stack = this.stacks().find((shown) => shown.first() === tab.root);
      if (stack && tab === this.selected) this.navigation.selectTab(stack);
    };
    afterNextRender({ read: toFront }, { injector: this.injector });
  }

  private followChats(): void {
    this.chats.follow();
    const stop = inject(SystemNotifications).onTap(({ type, id }) => {
      const isOpen = sameValue(this.chats.currentThread?.id, id);
      if (type === 'chat' && !isOpen) void this.navigation.push('Chat2DiscussionPage', { id });
    });
    inject(DestroyRef).onDestroy(stop);
  }

  private isShown({ rights, workflows = [] }: HomeTab): boolean {
    const levels = [...rights.map((n) => this.auth.getUserRight(n)), ...workflows.map((n) => this.auth.getWorkflow(n))];
    return levels.reduce((sum, level) => sum + level, 0) > 0;
  }
}
