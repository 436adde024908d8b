import { inject } from '@angular/core';
import { DialogProvider } from '../../providers/dialog-provider';
import { Navigation } from '../../providers/navigation/navigation';
import { refusedWith, RequestFailure } from '../../providers/server/request-failure';

/**
 * For a list that older servers don't have: they refuse its first page with 400. Then the screen closes, and the user
 * reads that the function isn't there. Made as a screen's field.
 */
export function newerServersOnly(screen: object) {
  const navigation = inject(Navigation);
  const dialogCtrl = inject(DialogProvider);
  return async <Reply>(isFirst: boolean, ask: () => Promise<Reply>): Promise<Reply> => {
    try {
      return await ask();
    } catch (failure) {
      if (!isFirst || !refusedWith(failure, 400)) throw failure;
      await navigation.closePage(screen);
      const { message } = failure as RequestFailure;
      dialogCtrl.errorAlert(405, message);
      throw new RequestFailure({ ended: true });
    }
  };
}
