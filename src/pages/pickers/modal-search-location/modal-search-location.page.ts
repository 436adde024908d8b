import { Component, inject } from '@angular/core';
import { RecordLabel } from '../../../components/record-label';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { SegmentBar } from '../../../components/segment-bar/segment-bar';
import type { CodeName } from '../../../providers/records/code-name';
import { MOBILE } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import { CodeNamePick } from '../picks';
import { pickerList } from '../picker-list';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    ModalSearchLocationPage: Opening<Partial<Params>, CodeName>;
  }
}

interface Params {
  /** Lists sites only. */
  is_entity: boolean | number;
  /** Lets the user look beyond their own scope. */
  can_be_all: boolean;
}

/** Chooses a location. */
@Component({
  selector: 'page-modal-search-location',
  imports: [SCREEN_PARTS, RecordLabel, SegmentBar],
  template: `
    <page-header heading="SELECT_A_LOCATION" />
    @if (can_be_all) {
      <segment-bar [segments]="scopes" [(value)]="type" (chosen)="locations.initializeList()" />
    }
    <paged-list noRefresh>
      <ion-item *listRow="let location of locations" button [detail]="false" (click)="getLocation(location)">
        <record-label [row]="location" />
      </ion-item>
    </paged-list>
  `,
})
export class ModalSearchLocationPage {
  private readonly navigation = inject(Navigation);
  private readonly params = pageParams<'ModalSearchLocationPage'>();

  readonly can_be_all = this.params.can_be_all ?? false;
  readonly scopes = [
    { value: '', label: 'IN_MY_SCOPE' },
    { value: 'all', label: 'ALL' },
  ];
  /** "" for the user's scope, "all" or "entity". */
  type = this.params.is_entity ? 'entity' : '';

  readonly locations = pickerList<CodeNamePick>(`${MOBILE}/assets/locations`, (page, q) => ({
    page,
    q,
    type: this.type,
  }));

  constructor() {
    void this.locations.initializeList();
  }

  getLocation({ id, code, name }: CodeNamePick): void {
    void this.navigation.closePage<'ModalSearchLocationPage'>(this, { id, code, name });
  }
}
