import { MOBILE } from '../../providers/server/eam-server';

export const ARTICLES = `${MOBILE}/stock/articles`;

/** The article's name for `RunningSaves`. */
export function articleSave(code: string): string {
  return `article ${code}`;
}

/** An entry of the catalogue from which spare parts are made. */
export interface Article {
  /** Null until the article is stored. */
  sp_template_id: number | null;
  sp_template_code: string;
  sp_template_name: string;
  sp_template_specification?: string;
  sp_template_unit?: string;
  /** HTML. */
  sp_template_description?: string;
  sp_category_code?: string;
  sp_category_name?: string;
  sp_class_code?: string;
  sp_class_name?: string;
  sp_classification_code?: string;
  sp_classification_name?: string;
  /** The picture as an image source; "" for none. */
  base64: string;
}
