import { inject, Injectable } from '@angular/core';
import type { Attachment } from './attachment';
import { codeInPath, Data, EamServer, MOBILE, RequestOptions } from '../server/eam-server';

export const SPARE_PARTS = `${MOBILE}/stock/spare_parts`;

/** A spare part of the register; the site's free fields lie beside these members. */
export interface SparePart {
  /** Null until the part is stored. */
  sp_id: number | null;
  sp_code: string;
  sp_name: string;
  sp_specification: string;
  /** HTML. */
  sp_description: string | null;
  sp_unit: string;
  sp_minimum_quantity: number | null;
  sp_maximum_quantity: number | null;
  sp_current_quantity: number;
  sp_storage_bin?: string;
  sp_location_id: number | null;
  stock_code: string;
  stock_name: string;
  sp_category_code: string;
  sp_category_name: string;
  sp_class_code: string;
  sp_class_name: string;
  sp_classification_code: string;
  sp_classification_name: string;
  /** The picture as an image source; "" for none. */
  base64: string;
  [freefield: string]: unknown;
}

/** What a part has in one stock. */
interface SparePartStock {
  location_code: string;
  location_name: string;
  stock_quantity: number;
  stock_bin: string;
}

/** A stock document that moved a part. */
export interface SparePartTransaction {
  type: string;
  /** Of the document. */
  id: number;
  qty: number;
  status: number | string;
  transaction_time: string;
}

export interface SparePartData {
  item: SparePart;
  stocks?: SparePartStock[];
  attachments?: Attachment[];
  transactions?: SparePartTransaction[];
}

/** Finds a spare part of the register by its code, such as one that has just been scanned. */
@Injectable({ providedIn: 'root' })
export class SpDataProvider {
  private readonly server = inject(EamServer);

  async getSpData(code: string, options?: RequestOptions): Promise<SparePartData> {
    const { data } = await this.server.get<Data<SparePartData>>(`${SPARE_PARTS}/${codeInPath(code.trim())}`, options);
    return data;
  }
}
