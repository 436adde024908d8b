import { Component, inject } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Navigation } from '../../../providers/navigation/navigation';
import type { Verdict } from '../confirmation/confirmation';
import { VerdictFields } from '../confirmation/verdict-fields';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    ModalWoConfirm2Page: Opening<Record<string, never>, Verdict>;
  }
}

/** Asks once how far the work of several work orders was done, and for a feedback. */
@Component({
  selector: 'page-modal-wo-confirm2',
  imports: [SCREEN_PARTS, VerdictFields],
  template: `
    <page-header heading="WORK_ORDER_CONFIRM" />
    <ion-content>
      <verdict-fields wording="work" [verdict]="verdict" />
    </ion-content>
    <form-footer label="CONFIRM" [disabled]="!verdict.wo_confirmation" (save)="confirmWO()" />
  `,
})
export class ModalWoConfirm2Page {
  private readonly navigation = inject(Navigation);

  readonly verdict: Verdict = { wo_confirmation: '' };

  confirmWO(): void {
    void this.navigation.closePage<'ModalWoConfirm2Page'>(this, this.verdict);
  }
}
