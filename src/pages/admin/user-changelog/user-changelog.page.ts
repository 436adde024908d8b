import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { IonItemDivider } from '@ionic/angular/ion-item-divider';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { DeviceInfo } from '../../../platform/device-info';
import { VERSIONS } from './versions';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    UserChangelogPage: Opening;
  }
}

/** The app's history, offered to Chinese users only and written for them. */
@Component({
  selector: 'page-user-changelog',
  imports: [SCREEN_PARTS, IonBadge, IonItemDivider],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <page-header heading="CHANGELOG" [bell]="false" />
    <ion-content>
      <ion-list class="block">
        <ion-item>
          <ion-label>
            带有 <ion-badge color="danger"><ion-icon name="medical" /></ion-badge>
            标记的功能需要更新服务器上的 API 文件。使用自有服务器的客户可联系我们进行更新。
          </ion-label>
        </ion-item>
        @for (group of versions; track group.version) {
          <ion-item-divider>{{ group.version }}</ion-item-divider>
          @for (entry of group.entries; track entry.text) {
            <ion-item>
              <ion-label>
                {{ $index + 1 }}. {{ entry.text }}
                @if (entry.api) {
                  <ion-badge color="danger"><ion-icon name="medical" /></ion-badge>
                }
              </ion-label>
            </ion-item>
          }
        }
      </ion-list>
    </ion-content>
  `,
  styles: `
    ion-badge {
      vertical-align: middle;
    }
  `,
})
export class UserChangelogPage {
  private readonly isAndroid = inject(DeviceInfo).isAndroid;

  protected readonly versions = VERSIONS.map(({ version, entries }) => ({
    version,
    entries: entries.filter(({ android }) => !android || this.isAndroid),
  }));
}
