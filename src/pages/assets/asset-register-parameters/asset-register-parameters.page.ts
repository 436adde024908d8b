import { Component, DestroyRef, inject } from '@angular/core';
import { DataChart } from '../../../components/chart/data-chart';
import { LoadedRecord } from '../../../components/load-state/loaded-record';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { EamServer, Items } from '../../../providers/server/eam-server';
import { pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';
import { assetPath } from '../asset';
import { LimitNote } from '../limit-note';
import { MeasuredParameter, readingChart } from '../parameter';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    AssetRegisterParametersPage: Opening<{ asset_code: string }>;
  }
}

/** Room for the finger between two charts, in milliseconds. */
const PAUSE = 50;

/** All that is measured on an asset, side by side. */
@Component({
  selector: 'page-asset-register-parameters',
  imports: [SCREEN_PARTS, DataChart, LimitNote],
  template: `
    <page-header [heading]="('PARAMETERS' | translate) + ' ' + asset_code">
      <ion-button [disabled]="record.busy" [attr.aria-label]="'REFRESH' | translate" (click)="refreshParameter()">
        <ion-icon slot="icon-only" name="refresh" />
      </ion-button>
    </page-header>
    <ion-content>
      @if (record.value; as charts) {
        <div class="grid">
          @for (chart of charts; track chart.parameter.item.parameter_id) {
            <section>
              <h2>{{ chart.parameter.item.parameter_name }}</h2>
              @if ($index < drawn) {
                <data-chart [chart]="chart.drawing" />
              } @else {
                <div class="room"></div>
              }
              <limit-note [parameter]="chart.parameter" />
            </section>
          } @empty {
            <p class="notice">{{ 'NO_ENTRIES' | translate }}</p>
          }
        </div>
      } @else {
        <load-state [of]="record" />
      }
    </ion-content>
  `,
  styleUrl: './asset-register-parameters.page.css',
})
export class AssetRegisterParametersPage {
  private readonly server = inject(EamServer);
  readonly asset_code = pageParams<'AssetRegisterParametersPage'>().asset_code;

  readonly record = new LoadedRecord(async () => {
    const { data } = await this.server.get<Items<MeasuredParameter>>(`${assetPath(this.asset_code)}/parameters`);
    return data.items.map((parameter) => ({
      parameter,
      drawing: readingChart(parameter, parameter.item.parameter_unit),
    }));
  });
  /** There may be fifty charts: they are drawn one after the other, so that the screen scrolls all the time. */
  protected drawn = 0;
  private next = 0;

  constructor() {
    inject(DestroyRef).onDestroy(() => clearTimeout(this.next));
    void this.refreshParameter();
  }

  async refreshParameter(): Promise<void> {
    const before = this.record.value;
    await this.record.load();
    if (this.record.value === before) return;
    this.drawn = 0;
    this.drawNext();
  }

  private drawNext(): void {
    clearTimeout(this.next);
    if (this.drawn++ < (this.record.value?.length ?? 0)) this.next = window.setTimeout(() => this.drawNext(), PAUSE);
  }
}
