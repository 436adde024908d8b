import { Component, inject, input } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { BasicDataProvider } from '../../../providers/basic-data-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { Asset, freefieldOf, hiddenCompanies } from '../asset';

/** The asset's entry in the register, line by line. */
@Component({
  selector: 'asset-facts',
  imports: [SCREEN_PARTS],
  template: `
    <ion-list class="block">
      @for (row of rows; track row.label) {
        <ion-item [button]="!!row.supplier" (click)="openSupplier(row.supplier)">
          <ion-label>{{ row.label | translate }}</ion-label>
          <span slot="end" class="value">{{ row.value }}</span>
        </ion-item>
      }
      @for (field of freefields; track field.name) {
        <ion-item>
          <ion-label>{{ field.description }}</ion-label>
          <span slot="end" class="value">{{ freefieldOf(asset(), field) }} {{ field.unit }}</span>
        </ion-item>
      }
      @if (asset().asset_description) {
        <ion-item>
          <ion-label>
            <p>{{ 'DESCRIPTION' | translate }}</p>
            <div class="html" [innerHTML]="asset().asset_description"></div>
          </ion-label>
        </ion-item>
      }
    </ion-list>
  `,
})
export class AssetFacts {
  private readonly basicCtrl = inject(BasicDataProvider);
  private readonly navigation = inject(Navigation);

  readonly asset = input.required<Asset>();
  protected readonly freefields = this.basicCtrl.getFreefields('asset_register');
  protected readonly freefieldOf = freefieldOf;
  private hidden = hiddenCompanies('');

  constructor() {
    void this.basicCtrl.getConfig(87).then((config_87) => (this.hidden = hiddenCompanies(config_87)));
  }

  protected get rows(): { label: string; value: string; supplier?: string }[] {
    const asset = this.asset();
    const { supplier_code, supplier_name, manufacturer_code, manufacturer_name } = asset;
    return [
      { label: 'MODEL', value: asset.asset_model },
      { label: 'SERIAL_NUMBER', value: asset.asset_serial_number },
      { label: 'ALTERNATIVE_CODE', value: asset.asset_alternative_code },
      { label: 'CLASS', value: asset.class },
      { label: 'TYPE', value: asset.type },
      { label: 'FUNCTION', value: asset.function },
      { label: 'CRITICALITY', value: asset.criticality },
      { label: 'COST_CENTER', value: asset.cost_center },
      ...(this.hidden.supplier ? [] : [{ label: 'SUPPLIER', value: supplier_name, supplier: supplier_code }]),
      ...(this.hidden.manufacturer
        ? []
        : [{ label: 'MANUFACTURER', value: manufacturer_name, supplier: manufacturer_code }]),
    ];
  }

  openSupplier(supplier_code?: string): void {
    if (supplier_code) void this.navigation.push('PurchaseSuppliersPage', { supplier_code });
  }
}
