import { Component, inject } from '@angular/core';
import { iconAttachment } from '../../../components/attachments/attachment-icon';
import { AttachmentList } from '../../../components/attachments/attachment-list';
import { LoadedRecord } from '../../../components/load-state/loaded-record';
import { RecordHead } from '../../../components/record-head';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { AttachmentProvider } from '../../../providers/records/attachment-provider';
import { Data, EamServer } from '../../../providers/server/eam-server';
import { pageParams } from '../../../providers/navigation/open-page';
import type { Opening } from '../../../providers/navigation/pages';
import { attachmentsOf, RiskAttachment, trainingPath } from '../training';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    RiskTrainingsPage: Opening<{ training_code: string }>;
  }
}

interface TrainingRecord {
  item: {
    training_code: string;
    training_name: string;
    training_type: string;
    /** HTML. */
    training_description: string | null;
  };
  attachments: RiskAttachment[];
  documents: { document_code: string; document_name: string; document_extension: string }[];
}

/** What a training is about, with its files. */
@Component({
  selector: 'page-risk-trainings',
  imports: [SCREEN_PARTS, AttachmentList, RecordHead],
  template: `
    <page-header heading="TRAINING_P.TRAINING" [bell]="false" />
    <ion-content>
      @if (record.value; as training) {
        @let item = training.item;
        <record-head [name]="item.training_name" />
        <ion-list class="block">
          <value-rows
            [rows]="[
              ['TRAINING_P.CODE', item.training_code],
              ['TRAINING_P.TYPE', item.training_type],
            ]"
          />
          <html-row label="DESCRIPTION" [html]="item.training_description" />
        </ion-list>
        @if (training.attachments.length) {
          <ion-list class="block">
            <ion-list-header>{{ 'ATTACHMENTS' | translate }}</ion-list-header>
            <attachment-list [attachments]="training.attachments" />
          </ion-list>
        }
        @if (training.documents.length) {
          <ion-list class="block">
            <ion-list-header>{{ 'DOCUMENTS' | translate }}</ion-list-header>
            @for (document of training.documents; track document.code) {
              <ion-item button (click)="attCtrl.downloadDocument(document)">
                <ion-icon slot="start" color="primary" [name]="icon(document.ext)" aria-hidden="true" />
                <ion-label>{{ document.code }} {{ document.name }}</ion-label>
              </ion-item>
            }
          </ion-list>
        }
      } @else {
        <load-state [of]="record" />
      }
    </ion-content>
  `,
})
export class RiskTrainingsPage {
  private readonly server = inject(EamServer);
  protected readonly attCtrl = inject(AttachmentProvider);
  private readonly code = pageParams<'RiskTrainingsPage'>().training_code;
  protected readonly icon = iconAttachment;

  readonly record = new LoadedRecord(async () => {
    const path = `${trainingPath(this.code)}?from_mobile_2`;
    const { data } = await this.server.get<Data<TrainingRecord>>(path);
    return {
      item: data.item,
      attachments: attachmentsOf(data.attachments),
      documents: data.documents.map(({ document_code, document_name, document_extension }) => ({
        code: document_code,
        name: document_name,
        ext: document_extension,
      })),
    };
  });

  constructor() {
    void this.record.load();
  }
}
