import { Component, inject } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import type { CodeName } from '../../../providers/records/code-name';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import { PERMIT_EDITS } from '../permit';
import { permitList } from '../permit-list';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    WoPermitsValidatorsPage: Opening<{ sequence: number; permit_id: number }, CodeName & { seq: number }>;
  }
}

interface Candidate extends CodeName {
  role: string;
}

/** Chooses who signs a level of a permit, among those whose role allows it. */
@Component({
  selector: 'page-wo-permits-validators',
  imports: [SCREEN_PARTS],
  template: `
    <page-header heading="ROLES_CAN_SIGN" />
    <paged-list>
      <ion-item *listRow="let person of people" button [detail]="false" (click)="openItem(person)">
        <ion-label>
          <h2>{{ person.code }} {{ person.name }}</h2>
          <p>{{ person.role }}</p>
        </ion-label>
      </ion-item>
    </paged-list>
  `,
})
export class WoPermitsValidatorsPage {
  private readonly navigation = inject(Navigation);
  private readonly params = pageParams<'WoPermitsValidatorsPage'>();

  /** The server's pages may be of any size: only an empty one is the last. */
  readonly people = permitList<Candidate>(
    this,
    `${PERMIT_EDITS}/${this.params.permit_id}/validators`,
    (page, q) => ({ p: page, q, sequence: this.params.sequence }),
    { pageSize: 1, offlineWhen: 'network', lostOnRefresh: 'card', lostOnNextPage: 'card' },
  );

  ionViewWillEnter(): void {
    void this.people.initializeList();
  }

  openItem({ id, code, name }: Candidate): void {
    void this.navigation.closePage<'WoPermitsValidatorsPage'>(this, { id, code, name, seq: this.params.sequence });
  }
}
