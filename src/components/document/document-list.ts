import { inject } from '@angular/core';
import type { QueryValue } from '../../providers/server/eam-server';
import { Navigation } from '../../providers/navigation/navigation';
import { OpenPage } from '../../providers/navigation/open-page';
import type { Destination } from '../../providers/navigation/pages';
import type { PagedList } from '../paged-list/paged-list';
import { serverList, ServerListOptions } from '../paged-list/server-list';
import type { Segment } from '../segment-bar/segment-bar';
import type { DocumentKind } from './document';
import type { DocumentHandBack } from './document-state';
import { statusOf } from '../../providers/records/statuses';

export interface DocumentRow {
  id: number;
  status: number | string;
  time: string;
}

export interface DocumentListSettings<Row extends DocumentRow> extends ServerListOptions<Row> {
  kind: DocumentKind;
  path: string;
  /** The statuses that the list can be narrowed to. */
  statuses: number[];
  /** The screen of a document, or of a new one. */
  opens: (id?: number) => Destination;
  /** What the server is asked beside page, text and status. */
  query?: Record<string, QueryValue>;
  /** A row's first line after its id, and its second. */
  name: (row: Row) => unknown;
  more?: (row: Row) => unknown;
}

/** The documents of a kind, by status and search text. Made as the screen's field. */
export class DocumentList<Row extends DocumentRow> {
  private readonly navigation = inject(Navigation);
  private readonly screen = inject(OpenPage);

  readonly list: PagedList<Row>;
  /** "" for all. */
  segment_model = '';
  readonly segments: Segment<string>[];

  constructor(readonly settings: DocumentListSettings<Row>) {
    const { path, statuses, query } = settings;
    this.segments = [
      ...statuses.map((status) => ({ value: String(status), label: statusOf('document', status)!.key })),
      { value: '', label: 'ALL' },
    ];
    this.list = serverList<Row>(path, (p, q) => ({ p, q, status: this.segment_model, ...query }), {
      offlineWhen: 'networkOnly',
      lostOnRefresh: 'alert',
      lostOnNextPage: 'alert',
      ...settings,
    });
  }

  /** For the screen's `ionViewWillEnter`. */
  enter(): void {
    const { instance } = this.screen;
    const left = instance && this.navigation.takeHandBack<DocumentHandBack>(instance, this.settings.kind);
    this.list.takeBack(left, (row, { status = row.status, time = row.time }) => ({ ...row, status, time }));
  }

  open({ id }: Row): void {
    void this.navigation.open(this.settings.opens(id));
  }

  create(): void {
    void this.navigation.open(this.settings.opens());
  }
}
