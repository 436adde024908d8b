import { Component, inject } from '@angular/core';
import { iconAttachment } from '../../../components/attachments/attachment-icon';
import { newerServersOnly } from '../../../components/paged-list/newer-servers-only';
import { PagedList } from '../../../components/paged-list/paged-list';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { Segment, SegmentBar } from '../../../components/segment-bar/segment-bar';
import { AttachmentProvider } from '../../../providers/records/attachment-provider';
import { Data, EamServer, MOBILE } from '../../../providers/server/eam-server';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    EngDocumentsListPage: Opening;
  }
}

const DOCUMENTS = `${MOBILE}/engineering/documents`;

interface DocumentRow {
  code: string;
  name: string;
  ext: string;
}

/** The documents of engineering by their type. */
@Component({
  selector: 'page-eng-documents-list',
  imports: [SCREEN_PARTS, SegmentBar],
  template: `
    <page-header heading="DOCUMENTS" />

    <paged-list>
      <!-- Made anew with the types, the bar shows the chosen one. -->
      @for (types of [segments]; track types) {
        <segment-bar
          ngProjectAs="[tools]"
          [scrollable]="types.length > 4"
          [segments]="types"
          [(value)]="doc_type_id"
          (chosen)="items.initializeList()"
        />
      }
      <ion-item *listRow="let document of items" button [detail]="false" (click)="openDocument(document)">
        <ion-icon slot="start" color="primary" aria-hidden="true" [name]="icon(document.ext)" />
        <ion-label>
          <h2>{{ document.code }} {{ document.name }}</h2>
        </ion-label>
      </ion-item>
    </paged-list>
  `,
})
export class EngDocumentsListPage {
  private readonly server = inject(EamServer);
  private readonly attCtrl = inject(AttachmentProvider);

  /** The types come with the first reply that has any. */
  segments: Segment<string>[] = [{ value: '', label: 'ALL' }];
  doc_type_id = '';

  private readonly whereKnown = newerServersOnly(this);
  readonly items: PagedList<DocumentRow> = new PagedList<DocumentRow>({
    load: (page, text) => this.whereKnown(!this.items.rows.length, () => this.load(page, text)),
    offlineWhen: 'network',
    lostOnRefresh: 'card',
    lostOnNextPage: 'card',
  });

  protected readonly icon = iconAttachment;

  ionViewWillEnter(): void {
    if (!this.items.rows.length) void this.items.initializeList();
  }

  openDocument(document: DocumentRow): void {
    void this.attCtrl.downloadDocument(document);
  }

  private async load(p: number, q: string): Promise<DocumentRow[]> {
    type Reply = Data<{ items: DocumentRow[]; doc_types?: { id: number; name: string }[] }>;
    const query = { p, q, doc_type_id: this.doc_type_id };
    const { data } = await this.server.get<Reply>(DOCUMENTS, { query, timeout: 10_000 });
    if (this.segments.length === 1) {
      const types = (data.doc_types ?? []).map(({ id, name }) => ({ value: String(id), label: name }));
      this.segments = [...types, ...this.segments];
    }
    return data.items;
  }
}
