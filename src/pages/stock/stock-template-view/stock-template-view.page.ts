import { Component, inject } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { LoadedRecord } from '../../../components/load-state/loaded-record';
import { RecordHead } from '../../../components/record-head';
import { RecordPicture } from '../../../components/record-picture/record-picture';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import type { ValueRow } from '../../../components/value-rows';
import { AttachmentProvider } from '../../../providers/records/attachment-provider';
import { AuthProvider } from '../../../providers/session/auth-provider';
import { codeInPath, Data, EamServer } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import { RIGHTS } from '../../../providers/records/site-config';
import { Article, articleSave, ARTICLES } from '../article';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    StockTemplateViewPage: Opening<{ code: string }>;
  }
}

/** A spare part made from the article, in one of its stocks. */
interface ArticleSparePart {
  sp_code: string;
  sp_current_quantity: number;
  sp_unit: string;
  location_code: string;
  location_name: string;
  sp_storage_bin: string;
}

/** One article of the catalogue, and the spare parts made from it. */
@Component({
  selector: 'page-stock-template-view',
  imports: [SCREEN_PARTS, IonBadge, RecordHead, RecordPicture],
  templateUrl: './stock-template-view.page.html',
})
export class StockTemplateViewPage {
  private readonly server = inject(EamServer);
  private readonly attCtrl = inject(AttachmentProvider);
  private readonly navigation = inject(Navigation);
  protected readonly code = pageParams<'StockTemplateViewPage'>().code.trim();
  readonly ur_06 = inject(AuthProvider).getUserRight(RIGHTS.articles);

  readonly record = new LoadedRecord(
    async () => {
      type Reply = Data<{ item: Article; spare_parts?: ArticleSparePart[] }>;
      return (await this.server.get<Reply>(`${ARTICLES}/${codeInPath(this.code)}`)).data;
    },
    () => articleSave(this.code),
  );

  /** Also brings what the form has changed. */
  ionViewWillEnter(): void {
    void this.record.load();
  }

  protected rows(article: Article): ValueRow[] {
    return [
      ['SPARE_PART_CODE', article.sp_template_code],
      ['SPECIFICATIONS', article.sp_template_specification],
      ['CATEGORY', article.sp_category_code, article.sp_category_name],
      ['CLASS', article.sp_class_code, article.sp_class_name],
      ['CLASSIFICATION', article.sp_classification_code, article.sp_classification_name],
    ];
  }

  async editSP(): Promise<void> {
    const now = await this.record.latest();
    if (now) await this.navigation.push('StockTemplateCreatePage', { article: now.item });
  }

  createSP(): void {
    void this.navigation.push('StockTemplateCreatePage');
  }

  openMR({ sp_code }: ArticleSparePart): void {
    void this.navigation.push('StockSparePartsPage', { sp_code });
  }

  downloadPicture({ sp_template_id }: Article): void {
    if (sp_template_id) void this.attCtrl.downloadPicture(sp_template_id, 'article');
  }
}
