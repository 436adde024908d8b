import { Component, inject } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { RecordPicture } from '../../../components/record-picture/record-picture';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Action } from '../../../providers/action';
import { AttachmentProvider } from '../../../providers/attachment-provider';
import { AuthProvider } from '../../../providers/auth-provider';
import { codeInPath, Data, EamServer } from '../../../providers/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import { Article, ARTICLES } from '../article';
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
  imports: [SCREEN_PARTS, IonBadge, RecordPicture],
  templateUrl: './stock-template-view.page.html',
})
export class StockTemplateViewPage {
  private readonly server = inject(EamServer);
  private readonly attCtrl = inject(AttachmentProvider);
  private readonly navigation = inject(Navigation);
  private readonly sp_to_see = pageParams<'StockTemplateViewPage'>();
  private readonly loading = new Action();
  readonly ur_06 = inject(AuthProvider).getUserRight(6);

  article: Article = { sp_template_id: null, sp_template_code: '', sp_template_name: '', base64: '' };
  spare_parts: ArticleSparePart[] = [];

  /** Also brings what the form has changed. */
  ionViewWillEnter(): void {
    void this.getSP();
  }

  async getSP(): Promise<void> {
    const { code } = this.sp_to_see;
    if (!code) return;
    await this.loading.run(async () => {
      type Reply = Data<{ item: Article; spare_parts?: ArticleSparePart[] }>;
      const { data } = await this.server.get<Reply>(`${ARTICLES}/${codeInPath(code.trim())}`);
      this.article = data.item;
      this.spare_parts = data.spare_parts ?? [];
    }, 'LOADING');
  }

  editSP(): void {
    void this.navigation.push('StockTemplateCreatePage', { article: this.article });
  }

  openMR(part: ArticleSparePart): void {
    void this.navigation.push('StockSparePartsPage', part);
  }

  downloadPicture(): void {
    const { sp_template_id } = this.article;
    if (sp_template_id) void this.attCtrl.downloadPicture(sp_template_id, 'article');
  }
}
