/*
 * Loads the values offered under a parent value and closes with the one tapped. The constructor
 * starts the list, which calls load with the search text; load posts the parent value to the
 * server and returns the items of its answer. The field and the parent value come from the page's
 * parameters.
 */
import { Component, inject } from '@angular/core';
import type { AskedField, ValuePick } from '../../../components/freefields/freefield-input';
import { PagedList } from '../../../components/paged-list/paged-list';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { API, EamServer, Items } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    ModalFreefieldCascadePage: Opening<Params, ValuePick>;
  }
}

interface Params {
  field: AskedField;
  /** The value of the field on which the choice depends; "" without one. */
  value_parent: string;
}

/** Chooses a free field's value out of those that the server offers for the value of another field. */
@Component({
  selector: 'page-modal-freefield-cascade',
  imports: [SCREEN_PARTS],
  template: `
    <page-header [heading]="params.field.description" />
    <paged-list noRefresh>
      <ion-item *listRow="let item of items" button [detail]="false" (click)="getItem(item)">
        <ion-label>
          <h2>{{ item.value }}</h2>
        </ion-label>
      </ion-item>
    </paged-list>
  `,
})
export class ModalFreefieldCascadePage {
  private readonly server = inject(EamServer);
  private readonly navigation = inject(Navigation);
  protected readonly params = pageParams<'ModalFreefieldCascadePage'>();

  /**
   * The first argument of load is ignored, since one request brings the whole answer. With
   * pageSize 50, 49 values count as complete and 50 do not, yet scrolling on asks for no more.
   */
  readonly items = new PagedList<ValuePick>({
    load: (_, text) => this.load(text),
    onePage: true,
    pageSize: 50,
    offlineWhen: 'network',
  });

  constructor() {
    void this.items.initializeList();
  }

  /**
   * Passes on the value alone, without whatever else the server sent with the item.
   */
  getItem({ value }: ValuePick): void {
    void this.navigation.closePage<'ModalFreefieldCascadePage'>(this, { value });
  }

  private async load(q: string): Promise<ValuePick[]> {
    const { field, value_parent = '' } = this.params;
    // Encoding keeps a name with a slash in one path segment: a/b becomes a%2Fb.
    const path = `${API}/admin/freefields/list/cascades_list/${encodeURIComponent(field.name)}`;
    const options = { query: { q }, timeout: 10_000 };
    return (await this.server.post<Items<ValuePick>>(path, { value_parent }, options)).data.items;
  }
}
