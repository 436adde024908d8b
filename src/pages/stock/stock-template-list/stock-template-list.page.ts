import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonItem } from '@ionic/angular/ion-item';
import { PageHeader } from '../../../components/page-header/page-header';
import { ListRow } from '../../../components/paged-list/list-row';
import { PagedListComponent } from '../../../components/paged-list/paged-list.component';
import type { LabelledRecord } from '../../../components/record-label';
import { Navigation } from '../../../providers/navigation/navigation';
import { serverList } from '../../pickers/server-list';
import { ARTICLES } from '../article';
import { SparePartLabel } from '../spare-part-label';

interface ArticleRow extends LabelledRecord {
  specification: string;
}

/** The catalogue of articles. */
@Component({
  selector: 'page-stock-template-list',
  imports: [IonItem, ListRow, PagedListComponent, PageHeader, SparePartLabel],
  changeDetection: ChangeDetectionStrategy.Eager,
  template: `
    <page-header title="CATALOGUE_OF_ARTICLES" [bell]="false" />
    <paged-list noRefresh>
      <ion-item *listRow="let article of items" button [detail]="false" (click)="openArticle(article)">
        <spare-part-label [row]="article" />
      </ion-item>
    </paged-list>
  `,
})
export class StockTemplateListPage {
  private readonly navigation = inject(Navigation);

  readonly items = serverList<ArticleRow>(`${ARTICLES}/`, (p, q) => ({ p, q, with_base64: true }), {
    offlineWhen: 'networkOnly',
  });

  constructor() {
    void this.items.initializeList();
  }

  openArticle(article: ArticleRow): void {
    void this.navigation.push('StockTemplateViewPage', article);
  }
}
