import 'fake-indexeddb/auto';
import { provideZoneChangeDetection } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { clear } from 'idb-keyval';
import { pages } from '../app/pages';
import { providePhoneWidgets } from '../app/ionic';
import { PAGE_REGISTRY } from '../providers/navigation/page-registry';

/** What the app itself provides, but for the texts: a test reads the keys. */
beforeEach(async () => {
  await clear();
  localStorage.clear();
  TestBed.configureTestingModule({
    providers: [
      provideZoneChangeDetection(),
      provideTranslateService(),
      providePhoneWidgets({}),
      { provide: PAGE_REGISTRY, useValue: pages },
    ],
  });
});

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});
