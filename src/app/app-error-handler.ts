import { ErrorHandler, inject, Injectable, Injector } from '@angular/core';
import { DialogProvider, isMissingScript } from '../providers/dialog-provider';

/** Screens open without anybody waiting for them: that one's scripts didn't come is heard only here. */
@Injectable()
export class AppErrorHandler extends ErrorHandler {
  private readonly injector = inject(Injector);

  override handleError(error: unknown): void {
    if (isMissingScript(error)) this.injector.get(DialogProvider).handle_error(error);
    else super.handleError(error);
  }
}
