import { inject } from '@angular/core';
import { EamServer, Items } from '../../providers/server/eam-server';
import { sameValue } from '../../providers/same-value';
import { LOOKUP, SentOnce } from '../../providers/server/sent-once';
import { PERMIT_EDITS, PermitRow, PERMITS } from './permit';

interface NewPermit {
  wo_id?: number | null;
  wp_id?: number;
}

/** Makes work permits, each only once. Made as a screen's field. */
export class PermitCreation {
  private readonly server = inject(EamServer);
  private readonly creation = new SentOnce((sent: NewPermit & { template: string }) => this.find(sent));

  async create(permit: NewPermit, template: string): Promise<void> {
    const change = (id: number) => this.server.put(`${PERMIT_EDITS}/${id}`, { ...permit, permit_wp_next_sequence: 1 });
    await this.creation.send({ ...permit, template }, () => this.server.post(PERMITS, permit), change);
  }

  /** Nobody needs a second permit of the same kind while the first isn't even confirmed. */
  private async find({ wo_id, template }: NewPermit & { template: string }): Promise<number | undefined> {
    const request = { query: { p: 1, q: String(wo_id), status: 0, page_type: 0 }, ...LOOKUP };
    const { data } = await this.server.get<Items<PermitRow>>(PERMITS, request);
    return data.items.find((row) => sameValue(row.wo_id, wo_id) && row.wp_name === template)?.permit_id;
  }
}
