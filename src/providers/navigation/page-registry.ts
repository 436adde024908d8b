import { InjectionToken, Type } from '@angular/core';
import { PageName } from './pages';

export interface PageRow {
  load: () => Promise<Type<object>>;
  /** What has to be there before the screen is made. May inject. */
  before?: () => Promise<void>;
  /** The home tabs are away while the screen shows, so that none of them leads out of it. */
  hidesTabBar?: boolean;
  /** As a modal the screen is a box over the one below, which a tap beside it closes. */
  dialog?: boolean;
}

export type PageRegistry = Record<PageName, PageRow>;

export const PAGE_REGISTRY = new InjectionToken<PageRegistry>('PageRegistry');
