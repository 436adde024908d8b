import { Component, inject, Injector, input, OnInit, runInInjectionContext } from '@angular/core';
import { PagedList } from '../../components/paged-list/paged-list';
import { RecordLabel } from '../../components/record-label';
import { SCREEN_PARTS } from '../../components/screen-parts';
import type { CodeName } from '../../providers/records/code-name';
import { MOBILE } from '../../providers/server/eam-server';
import { Navigation } from '../../providers/navigation/navigation';
import { OpenPage } from '../../providers/navigation/open-page';
import { pickerList } from '../pickers/picker-list';

/** The whole screen of a picker for one of the lists that describe assets; it closes with {id, code, name}. */
@Component({
  selector: 'attribute-picker',
  imports: [SCREEN_PARTS, RecordLabel],
  template: `
    <page-header [heading]="heading()" />
    <paged-list noSearch noRefresh>
      <ion-item *listRow="let entry of entries" button [detail]="false" (click)="getItem(entry)">
        <record-label [row]="entry" />
      </ion-item>
    </paged-list>
  `,
  styles: ':host { display: contents; }',
})
export class AttributePicker implements OnInit {
  private readonly injector = inject(Injector);
  private readonly navigation = inject(Navigation);
  private readonly page = inject(OpenPage);

  readonly heading = input.required<string>();
  readonly list = input.required<'cost_centers' | 'asset_status' | 'criticalities' | 'functions'>();

  protected entries!: PagedList<CodeName>;

  ngOnInit(): void {
    this.entries = runInInjectionContext(this.injector, () =>
      pickerList<CodeName>(`${MOBILE}/admin/${this.list()}`, (page, q) => ({ page, q })),
    );
    void this.entries.initializeList();
  }

  getItem({ id, code, name }: CodeName): void {
    void this.navigation.closePage<'ModalAssetStatusPage'>(this.page.instance ?? this, { id, code, name });
  }
}
