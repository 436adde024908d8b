import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { TranslatePipe } from '@ngx-translate/core';
import { PageHeader } from '../../../components/page-header/page-header';
import { ListRow } from '../../../components/paged-list/list-row';
import { PagedListComponent } from '../../../components/paged-list/paged-list.component';
import { Navigation } from '../../../providers/navigation/navigation';
import { ERROR_MESSAGES } from '../../engineering/error-message';
import { ErrorMessagePick } from '../picks';
import { serverList } from '../server-list';

/** Chooses an error message of the catalogue, or names a new one. */
@Component({
  selector: 'page-modal-search-error-message',
  imports: [IonBadge, IonItem, IonLabel, ListRow, PagedListComponent, PageHeader, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.Eager,
  templateUrl: './modal-search-error-message.page.html',
})
export class ModalSearchErrorMessagePage {
  private readonly navigation = inject(Navigation);

  readonly items = serverList<ErrorMessagePick>(ERROR_MESSAGES, (p, q) => ({ p, q }), { offlineWhen: 'networkOnly' });

  constructor() {
    void this.items.initializeList();
  }

  getItem({ id, name }: ErrorMessagePick): void {
    void this.navigation.closePage(this, { id, name });
  }
}
