import { Component, inject } from '@angular/core';
import { iconAttachment } from '../../../components/attachments/attachment-icon';
import { AttachmentList } from '../../../components/attachments/attachment-list';
import { RecordLabel } from '../../../components/record-label';
import { RecordSection } from '../../../components/record-section/record-section';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { AttachmentProvider } from '../../../providers/records/attachment-provider';
import { Navigation } from '../../../providers/navigation/navigation';
import type { AssetBundle } from '../asset';
import { AssetView } from './asset-view';

/** What the plant keeps for the asset: parts, papers, measured values, plans. */
@Component({
  selector: 'asset-records',
  imports: [SCREEN_PARTS, AttachmentList, RecordLabel, RecordSection],
  templateUrl: './asset-records.html',
})
export class AssetRecords {
  protected readonly view = inject(AssetView);
  private readonly attCtrl = inject(AttachmentProvider);
  private readonly navigation = inject(Navigation);
  protected readonly iconAttachment = iconAttachment;

  protected readonly sections = [
    { name: 'characteristics', title: 'CHARACTERISTICS' },
    { name: 'parameters', title: 'PARAMETERS' },
    { name: 'bom', title: 'BOM' },
    { name: 'documents', title: 'DOCUMENTS' },
    { name: 'attachments', title: 'ATTACHMENTS' },
    { name: 'mps', title: 'MAINTENANCE_PLANS' },
  ] as const;

  openParameter(parameter: AssetBundle['parameters'][number]): void {
    void this.navigation.push('AssetParameterPage', { ...parameter });
  }

  openAll({ item }: AssetBundle): void {
    void this.navigation.push('AssetRegisterParametersPage', { asset_code: item.asset_code });
  }

  openSP(part: AssetBundle['bom'][number]): void {
    void this.navigation.push('StockSparePartsPage', { ...part });
  }

  openDocument(document: AssetBundle['documents'][number]): void {
    void this.attCtrl.downloadDocument(document);
  }

  openMaintenancePlan(plan: AssetBundle['mps'][number]): void {
    void this.navigation.push('EngMpPage', { ...plan });
  }
}
