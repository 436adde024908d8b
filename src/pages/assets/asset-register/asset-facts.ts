import { Component, inject, input } from '@angular/core';
import { LinkRow } from '../../../components/link-row';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { freefieldRows, ValueRow } from '../../../components/value-rows';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { CONFIG, hiddenCompanies } from '../../../providers/records/site-config';
import type { Asset } from '../asset';

/** The asset's entry in the register, line by line. */
@Component({
  selector: 'asset-facts',
  imports: [SCREEN_PARTS, LinkRow],
  template: `
    @let shown = asset();
    <ion-list class="block">
      <value-rows [rows]="rows(shown)" />
      @if (!hidden.supplier) {
        <link-row
          label="SUPPLIER"
          [value]="shown.supplier_name"
          [locked]="!shown.supplier_code"
          (opened)="openSupplier(shown.supplier_code)"
        />
      }
      @if (!hidden.manufacturer) {
        <link-row
          label="MANUFACTURER"
          [value]="shown.manufacturer_name"
          [locked]="!shown.manufacturer_code"
          (opened)="openSupplier(shown.manufacturer_code)"
        />
      }
      <value-rows [rows]="freefields(shown)" />
      <html-row label="DESCRIPTION" [html]="shown.asset_description" />
    </ion-list>
  `,
})
export class AssetFacts {
  private readonly basicCtrl = inject(BasicDataProvider);
  private readonly navigation = inject(Navigation);

  readonly asset = input.required<Asset>();
  protected readonly hidden = hiddenCompanies(this.basicCtrl.config(CONFIG.hidden_companies));

  protected rows(asset: Asset): ValueRow[] {
    return [
      ['MODEL', asset.asset_model],
      ['SERIAL_NUMBER', asset.asset_serial_number],
      ['ALTERNATIVE_CODE', asset.asset_alternative_code],
      ['CLASS', asset.class],
      ['TYPE', asset.type],
      ['FUNCTION', asset.function],
      ['CRITICALITY', asset.criticality],
      ['COST_CENTER', asset.cost_center],
    ];
  }

  protected freefields(asset: Asset): ValueRow[] {
    return freefieldRows(this.basicCtrl.getFreefields('asset_register'), asset);
  }

  openSupplier(supplier_code: string): void {
    void this.navigation.push('PurchaseSuppliersPage', { supplier_code });
  }
}
