import 'fake-indexeddb/auto';
import { provideZoneChangeDetection } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { clear } from 'idb-keyval';
import { pages } from '../app/pages';
import { providePhoneWidgets } from '../app/ionic';
import '../components/icons';
import { PAGE_REGISTRY } from '../providers/navigation/page-registry';
import { provideOpenPage } from './render-page';

/** The tests have no layout: nothing ever comes into view or changes its size. */
class NoLayout {
  observe() {}
  unobserve() {}
  disconnect() {}
}

// A busy machine takes its time to draw the first screen.
vi.setConfig({ testTimeout: 30_000, hookTimeout: 30_000 });
const { waitFor } = vi;
vi.waitFor = (check, options = 10_000) => waitFor(check, options);

/** What the app itself provides, but for the texts: a test reads the keys. */
beforeEach(async () => {
  await clear();
  localStorage.clear();
  // Another file's alerts may still lie open.
  document.body.replaceChildren();
  vi.stubGlobal('IntersectionObserver', NoLayout);
  vi.stubGlobal('ResizeObserver', NoLayout);
  Element.prototype.scrollTo = () => undefined;
  TestBed.configureTestingModule({
    providers: [
      provideZoneChangeDetection(),
      provideTranslateService(),
      providePhoneWidgets({}),
      { provide: PAGE_REGISTRY, useValue: pages },
      provideOpenPage,
    ],
  });
});

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});
