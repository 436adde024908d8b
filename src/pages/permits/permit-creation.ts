import { inject } from '@angular/core';
import dayjs from 'dayjs';
import { EamServer, Items } from '../../providers/server/eam-server';
import { sameValue } from '../../providers/same-value';
import { LOOKUP, SentOnce } from '../../providers/server/sent-once';
import { CANCELLED, PERMIT_EDITS, PermitRow, PERMITS } from './permit';

interface NewPermit {
  wo_id?: number | null;
  wp_id?: number;
}

/** In seconds: nobody makes two permits of the same kind in so short a time. */
const TWIN = 5;

/** Makes work permits, each only once. Made as a screen's field. */
export class PermitCreation {
  private readonly server = inject(EamServer);
  /** Nobody needs a second permit of the same kind while the first isn't even confirmed. */
  private readonly creation = new SentOnce(
    async (sent: NewPermit & { template: string }) => (await this.unconfirmed(sent))[0]?.permit_id,
  );

  async create(permit: NewPermit, template: string): Promise<void> {
    const change = (id: number) => this.server.put(`${PERMIT_EDITS}/${id}`, { ...permit, permit_wp_next_sequence: 1 });
    const sent = { ...permit, template };
    await this.creation.send(sent, () => this.server.post(PERMITS, permit), change);
    await this.cancelTwins(sent).catch(() => undefined);
  }

  /** When a connection breaks, the browser itself may send a request again: then the server has made two. */
  private async cancelTwins(sent: NewPermit & { template: string }): Promise<void> {
    const [newest, ...others] = await this.unconfirmed(sent);
    const twins = others.filter(({ time }) => dayjs(newest.time).diff(time, 'second') <= TWIN);
    for (const { permit_id } of twins) {
      await this.server.patch(`${PERMIT_EDITS}/${permit_id}`, { field: 'permit_status', value: CANCELLED });
    }
  }

  /** The newest first. */
  private async unconfirmed({ wo_id, template }: NewPermit & { template: string }): Promise<PermitRow[]> {
    const request = { query: { p: 1, q: String(wo_id), status: 0, page_type: 0 }, ...LOOKUP };
    const { data } = await this.server.get<Items<PermitRow>>(PERMITS, request);
    return data.items
      .filter((row) => sameValue(row.wo_id, wo_id) && row.wp_name === template)
      .sort((one, other) => other.permit_id - one.permit_id);
  }
}
