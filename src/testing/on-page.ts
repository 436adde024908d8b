import { Injector, runInInjectionContext } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { OpenPage } from '../providers/navigation/open-page';

/** Makes a screen, or a part of one, as if it had been opened with these parameters; or on a page that is there. */
export function onPage<Result>(params: object, make: () => Result): Result {
  const page = params instanceof OpenPage ? params : new OpenPage('WoListPage', params, false);
  const injector = Injector.create({
    providers: [{ provide: OpenPage, useValue: page }],
    parent: TestBed.inject(Injector),
  });
  return runInInjectionContext(injector, make);
}
