import { Component, computed, inject, input } from '@angular/core';
import { IonItemDivider } from '@ionic/angular/ion-item-divider';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import type { BasicCodeEntry } from '../../../providers/records/basic-data';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { OpenPage, pageParams } from '../../../providers/navigation/open-page';
import { isForRequests, TYPE_FAMILIES } from './type-families';

/**
 * The whole screen of a picker that offers a reference list; it closes with {id, code, name}. Opened with
 * {in_mr: 1} it leaves out what isn't for maintenance requests.
 */
@Component({
  selector: 'code-picker',
  imports: [SCREEN_PARTS, IonItemDivider],
  template: `
    <page-header [heading]="heading()" />
    <ion-content>
      <ion-list>
        @for (group of groups(); track group) {
          @if (group.label) {
            <ion-item-divider sticky>
              <ion-label>{{ group.label | translate }}</ion-label>
            </ion-item-divider>
          }
          @for (entry of group.entries; track entry) {
            <ion-item button [detail]="false" (click)="setItem(entry)">
              <ion-label>{{ entry.code }} {{ entry.name }}</ion-label>
            </ion-item>
          }
        }
      </ion-list>
    </ion-content>
  `,
  styles: ':host { display: contents; }',
})
export class CodePicker {
  private readonly navigation = inject(Navigation);
  private readonly page = inject(OpenPage);
  private readonly forRequests = pageParams<{ in_mr: number }>().in_mr === 1;
  private readonly basic_data = inject(BasicDataProvider).basic_data;

  readonly heading = input.required<string>();
  readonly list = input.required<'types' | 'priorities' | 'specialities'>();

  protected readonly groups = computed(() => {
    const list = this.list();
    if (list === 'specialities') return [{ label: '', entries: this.basic_data?.specialities ?? [] }];
    return TYPE_FAMILIES.map(({ family, label }) => ({
      label,
      entries: (this.basic_data?.[list]?.[family] ?? []).filter((entry) => !this.forRequests || isForRequests(entry)),
    })).filter(({ entries }) => entries.length);
  });

  setItem({ id, code, name }: BasicCodeEntry): void {
    void this.navigation.closePage<'ModalTypesPage'>(this.page.instance ?? this, { id, code, name });
  }
}
