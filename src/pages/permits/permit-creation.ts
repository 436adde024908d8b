import { inject } from '@angular/core';
import { Data, EamServer, Items } from '../../providers/server/eam-server';
import { sameContent } from '../../providers/same-content';
import { sameValue } from '../../providers/same-value';
import { LOOKUP, SentOnce } from '../../providers/server/sent-once';
import { PERMIT_EDITS, PermitRow, PERMITS, WorkPermitBundle } from './permit';

interface NewPermit {
  wo_id?: number | null;
  wp_id?: number;
}

/** Makes work permits, each only once. Made as a screen's field. */
export class PermitCreation {
  private readonly server = inject(EamServer);
  private readonly creation = new SentOnce(
    'permit_id',
    async ({ wo_id }: NewPermit & { template: string }) => {
      const request = { query: { p: 1, q: String(wo_id), status: 0, page_type: 0 }, ...LOOKUP };
      return (await this.server.get<Items<PermitRow>>(PERMITS, request)).data.items;
    },
    async (added, { wo_id, wp_id: _, template, ...content }) => {
      for (const { permit_id } of added.filter((row) => sameValue(row.wo_id, wo_id) && row.wp_name === template)) {
        const { item } = (await this.server.get<Data<WorkPermitBundle>>(`${PERMITS}/${permit_id}`, LOOKUP)).data;
        if (sameContent(content, item)) return permit_id;
      }
      return undefined;
    },
  );

  /** Gives the number of the new permit. */
  async create(permit: NewPermit, template: string): Promise<number> {
    const change = (id: number) => this.server.put(`${PERMIT_EDITS}/${id}`, { ...permit, permit_wp_next_sequence: 1 });
    const post = async () => (await this.server.post<Data<{ id: number }>>(PERMITS, permit)).data.id;
    return this.creation.send({ ...permit, template }, post, change);
  }
}
