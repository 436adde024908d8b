import { Component, inject } from '@angular/core';
import { PersonRow } from '../../../components/person-row';
import { RecordHead } from '../../../components/record-head';
import { RecordPicture } from '../../../components/record-picture/record-picture';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { AttachmentProvider } from '../../../providers/records/attachment-provider';
import { AuthProvider } from '../../../providers/session/auth-provider';
import type { Freetable } from '../../../providers/records/basic-data';
import { BasicDataProvider } from '../../../providers/records/basic-data-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import type { MapDot } from '../../pickers/map-dot';
import type { Asset, AssetHandBack } from '../asset';
import { AssetFacts } from './asset-facts';
import { AssetRecords } from './asset-records';
import { AssetView } from './asset-view';
import { AssetWork } from './asset-work';
import type { Either, Opening } from '../../../providers/navigation/pages';
import { RIGHTS, WORKFLOWS } from '../../../providers/records/site-config';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    AssetRegisterPage: Opening<Either<{ code: string; name?: string }, { asset_code: string }>>;
  }
}

interface AssetEntry {
  label: string;
  shown: boolean;
  open: (asset: Asset) => void;
}

/**
 * One asset: what it is, what is dangerous about it, whom to call and what is open on it come first; behind them all
 * that is known about it.
 */
@Component({
  selector: 'page-asset-register',
  imports: [SCREEN_PARTS, AssetFacts, AssetRecords, AssetWork, PersonRow, RecordHead, RecordPicture],
  providers: [AssetView],
  templateUrl: './asset-register.page.html',
  styleUrl: './asset-register.page.css',
})
export class AssetRegisterPage {
  protected readonly view = inject(AssetView);
  private readonly attCtrl = inject(AttachmentProvider);
  private readonly auth = inject(AuthProvider);
  private readonly navigation = inject(Navigation);
  protected readonly opened = pageParams<'AssetRegisterPage'>();

  readonly ur_01 = this.auth.getUserRight(RIGHTS.requests);
  readonly ur_10 = this.auth.getUserRight(RIGHTS.assets);
  readonly ur_26 = this.auth.getUserRight(RIGHTS.calibrations);
  readonly wf_05 = this.auth.getWorkflow(WORKFLOWS.create_work_orders);
  readonly wf_19 = this.auth.getWorkflow(WORKFLOWS.ask_for_movements);
  readonly wf_20 = this.auth.getWorkflow(WORKFLOWS.judge_movements);
  readonly freetables = inject(BasicDataProvider).getFreetables('asset_register');

  /** Also brings what the screens above have changed. */
  ionViewWillEnter(): void {
    void this.view.record.load();
  }

  handBack(): AssetHandBack | undefined {
    const { asset } = this.view;
    return asset && { kind: 'asset', id: asset.asset_id ?? '', name: asset.asset_name, base64: asset.base64 };
  }

  protected get entries(): AssetEntry[] {
    return [
      { label: 'FAULT_TREE', shown: true, open: (asset) => this.openAssetFaultTree(asset) },
      { label: 'CORRECTIVE_HISTORY', shown: true, open: (asset) => this.openAssetHistory(asset, 'CORR') },
      { label: 'PREVENTIVE_HISTORY', shown: true, open: (asset) => this.openAssetHistory(asset, 'PREV') },
      { label: 'MOVEMENT', shown: this.wf_19 > 0 || this.wf_20 > 0, open: () => void this.openMovement() },
      { label: 'ASSET_P.LIFE_CYCLE', shown: true, open: (asset) => this.openLifeCycle(asset) },
      {
        label: 'CALIBRATIONS',
        shown: this.view.have_calibrations && this.ur_26 > 0,
        open: (asset) => this.openAssetCalibrations(asset),
      },
    ];
  }

  protected hasPlace({ asset_longitude }: Asset): boolean {
    return !!Number(asset_longitude);
  }

  async editAsset(): Promise<void> {
    const bundle = await this.view.record.latest();
    if (bundle) await this.navigation.push('AssetRegisterCreatePage', bundle);
  }

  openMap({ asset_latitude, asset_longitude, asset_altitude, asset_code, asset_name }: Asset): void {
    const dot: MapDot = {
      latitude: asset_latitude,
      longitude: asset_longitude,
      altitude: asset_altitude,
      title: `${asset_code} ${asset_name}`,
      type: 'asset',
    };
    void this.navigation.openModal('ModalMapPage', { dots: [dot] });
  }

  downloadPicture({ asset_id }: Asset): void {
    void this.attCtrl.downloadPicture(Number(asset_id), 'asset');
  }

  newRequest(asset: Asset): void {
    void this.navigation.push('MrCreatePage', { asset });
  }

  newWo(asset: Asset): void {
    void this.navigation.push('WoCreatePage', asset);
  }

  async openFreeTable({ name: freetable, description: title }: Freetable, { asset_code: code }: Asset): Promise<void> {
    if (!(await this.navigation.mayOpen('AssetRegisterFreetableFormPage'))) return;
    await this.navigation.openModal('AssetRegisterFreetablePage', { freetable, code, title });
  }

  openAssetFaultTree(asset: Asset): void {
    const { asset_code, asset_name, asset_model, class: asset_class, type: asset_type } = asset;
    const params = { asset_code, asset_name, asset_model, asset_class, asset_type };
    void this.navigation.push('AssetRegisterFaultTreePage', params);
  }

  openAssetHistory({ asset_code }: Asset, type_type: 'CORR' | 'PREV'): void {
    void this.navigation.push('AssetRegisterHistoryPage', { asset_code, type_type });
  }

  /** The last movement may have brought the asset to another location. */
  async openMovement(): Promise<void> {
    const bundle = await this.view.record.latest();
    if (!bundle) return;
    const { asset_id, asset_code, location } = bundle.item;
    await this.navigation.push('AssetRegisterMovementPage', { asset_id, asset_code, location });
  }

  openLifeCycle(asset: Asset): void {
    void this.navigation.push('AssetRegisterLifecyclePage', asset);
  }

  openAssetCalibrations({ asset_code }: Asset): void {
    void this.navigation.push('AssetRegisterCalibrationPage', { asset_code });
  }
}
