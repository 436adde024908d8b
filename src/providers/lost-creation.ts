import { isOffline } from './request-failure';

/**
 * A record that must not be made twice. When the answer to its creation was lost the server may have it all the same:
 * look for it with `earlier` before it is sent again.
 */
export class LostCreation<Sent, Stored> {
  private unanswered?: Sent;

  /** Looks on the server for what was sent. */
  constructor(private readonly find: (sent: Sent) => Promise<Stored | undefined>) {}

  async earlier(): Promise<Stored | undefined> {
    if (this.unanswered === undefined) return undefined;
    const stored = await this.find(this.unanswered);
    this.unanswered = undefined;
    return stored;
  }

  async create<Reply>(sent: Sent, request: () => Promise<Reply>): Promise<Reply> {
    try {
      return await request();
    } catch (failure) {
      if (isOffline(failure)) this.unanswered = sent;
      throw failure;
    }
  }
}
