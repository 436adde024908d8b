import { Component, inject } from '@angular/core';
import { DataChart } from '../../../components/chart/data-chart';
import { LoadedRecord } from '../../../components/load-state/loaded-record';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { EamServer, Items } from '../../../providers/eam-server';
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

/** All that is measured on an asset, side by side. A chart is drawn when it comes into view: there may be fifty. */
@Component({
  selector: 'page-asset-register-parameters',
  imports: [SCREEN_PARTS, DataChart, LimitNote],
  template: `
    <page-header [title]="('PARAMETERS' | translate) + ' ' + asset_code">
      <ion-button [disabled]="record.busy" [attr.aria-label]="'REFRESH' | translate" (click)="record.load()">
        <ion-icon slot="icon-only" name="refresh" />
      </ion-button>
    </page-header>
    <ion-content>
      @if (record.value; as charts) {
        <div class="grid">
          @for (chart of charts; track chart.parameter.item.parameter_id) {
            <section>
              <h2>{{ chart.parameter.item.parameter_name }}</h2>
              @defer (on viewport) {
                <data-chart [chart]="chart.drawing" />
              } @placeholder {
                <div class="room"></div>
              }
              <limit-note [parameter]="chart.parameter" />
            </section>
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

  constructor() {
    void this.record.load();
  }
}
