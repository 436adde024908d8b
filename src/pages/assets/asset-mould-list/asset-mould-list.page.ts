/*
 * Fits the shared ScannedList to the moulds by giving it a title, a prompt for scanning, the page
 * to open and the list of records. The template is shared too, so a change there also reaches
 * other lists.
 */
import { Component } from '@angular/core';
import { RecordLabel } from '../../../components/record-label';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import type { CodeName } from '../../../providers/records/code-name';
import type { Opening } from '../../../providers/navigation/pages';
import { longList } from '../long-list';
import { MOULDS } from '../mould';
import { ScannedList } from '../scanned-list';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    AssetMouldListPage: Opening;
  }
}

/** The way to the moulds. */
@Component({
  selector: 'page-asset-mould-list',
  imports: [SCREEN_PARTS, RecordLabel],
  templateUrl: '../scanned-list.html',
})
export class AssetMouldListPage extends ScannedList {
  protected readonly title = 'MENU.MOULDS';
  protected readonly prompt = 'SCAN_QR_CODE_ASSET';
  protected readonly page = 'AssetMouldPage';
  /**
   * Typed by code and name alone; the full mould is loaded by AssetMouldPage.
   */
  readonly records = longList<CodeName>(MOULDS);
}
