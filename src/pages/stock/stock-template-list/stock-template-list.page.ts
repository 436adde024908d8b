import { Component, inject } from '@angular/core';
import type { LabelledRecord } from '../../../components/record-label';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Navigation } from '../../../providers/navigation/navigation';
import { pickerList } from '../../pickers/picker-list';
import { ARTICLES } from '../article';
import { SparePartLabel } from '../spare-part-label';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    StockTemplateListPage: Opening;
  }
}

interface ArticleRow extends LabelledRecord {
  specification: string;
}

/** The catalogue of articles. */
@Component({
  selector: 'page-stock-template-list',
  imports: [SCREEN_PARTS, SparePartLabel],
  template: `
    <page-header heading="CATALOGUE_OF_ARTICLES" [bell]="false" />
    <paged-list noRefresh>
      <ion-item *listRow="let article of items" button [detail]="false" (click)="openArticle(article)">
        <spare-part-label [row]="article" />
      </ion-item>
    </paged-list>
  `,
})
export class StockTemplateListPage {
  private readonly navigation = inject(Navigation);

  readonly items = pickerList<ArticleRow>(`${ARTICLES}/`, (p, q) => ({ p, q, with_base64: true }), {
    offlineWhen: 'networkOnly',
  });

  constructor() {
    void this.items.initializeList();
  }

  openArticle(article: ArticleRow): void {
    void this.navigation.push('StockTemplateViewPage', article);
  }
}
