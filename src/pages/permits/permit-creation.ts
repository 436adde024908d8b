import { inject } from '@angular/core';
import { EamServer, Items } from '../../providers/eam-server';
import { LostCreation } from '../../providers/lost-creation';
import { sameValue } from '../../providers/same-value';
import { PERMIT_EDITS, PermitRow, PERMITS } from './permit';

interface NewPermit {
  wo_id?: number | null;
  wp_id?: number;
}

/** Makes work permits, each only once. Made as a screen's field. */
export class PermitCreation {
  private readonly server = inject(EamServer);
  private readonly creation = new LostCreation((sent: { wo_id: unknown; template: string }) => this.find(sent));

  async create(permit: NewPermit, template: string): Promise<void> {
    const earlier = await this.creation.earlier();
    if (earlier) return this.server.put(`${PERMIT_EDITS}/${earlier}`, { ...permit, permit_wp_next_sequence: 1 });
    await this.creation.create({ wo_id: permit.wo_id, template }, () => this.server.post(PERMITS, permit));
  }

  /** Nobody needs a second permit of the same kind while the first isn't even confirmed. */
  private async find({ wo_id, template }: { wo_id: unknown; template: string }): Promise<number | undefined> {
    const query = { p: 1, q: String(wo_id), status: 0, page_type: 0 };
    const { data } = await this.server.get<Items<PermitRow>>(PERMITS, { query, timeout: 10_000 });
    return data.items.find((row) => sameValue(row.wo_id, wo_id) && row.wp_name === template)?.permit_id;
  }
}
