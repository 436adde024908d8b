import { ApplicationRef, createComponent, Type } from '@angular/core';

/** Puts a component over all screens for as long as it is used. */
export async function overScreen<View, Result>(
  app: ApplicationRef,
  component: Type<View>,
  use: (view: View) => Promise<Result>,
): Promise<Result> {
  const made = createComponent(component, { environmentInjector: app.injector });
  app.attachView(made.hostView);
  document.body.append(made.location.nativeElement as Element);
  made.changeDetectorRef.detectChanges();
  try {
    return await use(made.instance);
  } finally {
    made.destroy();
  }
}
