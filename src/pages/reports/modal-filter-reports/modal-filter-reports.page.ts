import { Component } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    ModalFilterReportsPage: Opening;
  }
}

/** Holds the place of a filter of reports; nothing opens it yet. */
@Component({
  selector: 'page-modal-filter-reports',
  imports: [SCREEN_PARTS],
  template: `
    <page-header heading="REPORTS" />
    <ion-content />
  `,
})
export class ModalFilterReportsPage {}
