/*
 * Fits the shared ScannedList to the parameters: title, prompt, the page that a chosen record
 * opens, and the records themselves. The course of scanning and opening is left to the base class,
 * and the template is the same one that the list of moulds uses.
 */
import { Component } from '@angular/core';
import { RecordLabel } from '../../../components/record-label';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import type { CodeName } from '../../../providers/records/code-name';
import type { Opening } from '../../../providers/navigation/pages';
import { longList } from '../long-list';
import { PARAMETERS } from '../parameter';
import { ScannedList } from '../scanned-list';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    AssetParameterListPage: Opening;
  }
}

/** The way to any measuring point of the plant. */
@Component({
  selector: 'page-asset-parameter-list',
  imports: [SCREEN_PARTS, RecordLabel],
  templateUrl: '../scanned-list.html',
})
export class AssetParameterListPage extends ScannedList {
  protected readonly title = 'PARAMETERS';
  protected readonly prompt = 'SCAN_QR_CODE_PARAMETER';
  protected readonly page = 'AssetParameterPage';
  /**
   * Code and name are all the list declares of a record; PARAMETERS tells longList where the
   * records come from.
   */
  readonly records = longList<CodeName>(PARAMETERS);
}
