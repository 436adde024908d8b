import { Component, inject } from '@angular/core';
import { newRecord } from '../../../components/form/new-record';
import { PictureUpload } from '../../../components/picture-upload/picture-upload';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Action } from '../../../providers/action';
import { DialogProvider } from '../../../providers/dialog-provider';
import { Draft } from '../../../providers/draft';
import { codeInPath, Data, EamServer } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { Direction, pageParams } from '../../../providers/navigation/open-page';
import { RunningSaves } from '../../../providers/running-saves';
import { Article, articleSave, ARTICLES } from '../article';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    StockTemplateCreatePage: Opening<{ article?: Article }>;
  }
}

function formOf(article: Partial<Article>) {
  return {
    sp_template_code: article.sp_template_code ?? '',
    sp_template_name: article.sp_template_name ?? '',
    sp_template_specification: article.sp_template_specification ?? '',
    sp_template_unit: article.sp_template_unit ?? '',
  };
}

/** Changes an article of the catalogue, or adds one. */
@Component({
  selector: 'page-stock-template-create',
  imports: [SCREEN_PARTS, PictureUpload],
  templateUrl: './stock-template-create.page.html',
})
export class StockTemplateCreatePage {
  private readonly server = inject(EamServer);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly saves = inject(RunningSaves);
  private readonly opened: Partial<Article> = pageParams<'StockTemplateCreatePage'>().article ?? {};

  readonly article = new Draft(formOf(this.opened));
  sp_template_id = this.opened.sp_template_id ?? null;
  readonly saving = new Action();
  private readonly newArticle = newRecord<Article>({
    list: `${ARTICLES}/`,
    record: ({ code }) => `${ARTICLES}/${codeInPath(code)}`,
    name: 'sp_template_name',
    given: ['sp_template_code'],
  });

  get isStored(): boolean {
    return this.sp_template_id !== null;
  }

  get picturePath(): string {
    return `${ARTICLES}/${this.sp_template_id}/picture`;
  }

  async saveSP(): Promise<void> {
    if (!this.article.value.sp_template_name) return;
    await this.saving.run(() => (this.isStored ? this.update() : this.create()));
  }

  canLeave(direction: Direction): boolean | Promise<boolean> {
    return this.dialogCtrl.mayLeave(direction, this.article.changed);
  }

  /** The form stays: the new article may get its picture now. */
  private async create(): Promise<void> {
    const saved = this.article.saving();
    const value = { ...this.article.value };
    const post = async () => {
      const { data } = await this.server.post<Data<{ id: number; code: string }>>(`${ARTICLES}/`, value);
      return { sp_template_id: data.id, sp_template_code: data.code };
    };
    const { sp_template_id, sp_template_code } = await this.newArticle.send(value, post, (stored) => {
      const { sp_template_code } = stored;
      return this.server.put(`${ARTICLES}/${codeInPath(sp_template_code!)}`, { ...value, sp_template_code });
    });
    this.sp_template_id = sp_template_id ?? null;
    saved({ sp_template_code });
    void this.dialogCtrl.stdAlert('SUCCESS', 'SPARE_PART_SUCCESSFULLY_CREATED', 'OK');
  }

  /** The view below reads the article again. */
  private async update(): Promise<void> {
    const { sp_template_code } = this.article.value;
    const path = `${ARTICLES}/${codeInPath(sp_template_code)}`;
    const read = async () => formOf((await this.server.get<Data<{ item: Article }>>(path)).data.item);
    const put = (article: object) => this.server.put(path, article);
    await this.saves.run(articleSave(sp_template_code), this.article.store(read, put));
    void this.dialogCtrl.presentToast('SUCCESSFULLY_UPDATED');
    if (!this.article.changed) await this.navigation.closePage(this);
  }
}
