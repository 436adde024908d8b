import { isOffline } from './request-failure';

/** For the question what became of something: who waits for it has waited for the first answer already. */
export const LOOKUP = { timeout: 10_000 };

/**
 * For what must not take effect twice, such as a new record. When its answer is lost, `find` asks the server what
 * became of it: at once, and before anything is sent again. Made as a field of what sends it.
 */
export class SentOnce<Content, Found> {
  /** What had no answer, as text, and what the server has made of it, once that is known. */
  private lost?: { text: string; found?: Found };

  /** Gives nothing (or false) when the server hasn't got the content. */
  constructor(private readonly find: (content: Content) => Promise<Found | undefined>) {}

  /**
   * Gives the answer, or what was found in its place. When the content has changed since an earlier try that did take
   * effect, `change` corrects that one; without `change` it is something new, and sent.
   */
  async send<Answer>(
    content: Content,
    request: () => Promise<Answer>,
    change?: (found: Found) => Promise<unknown>,
  ): Promise<Answer | Found> {
    const text = JSON.stringify(content);
    const { lost } = this;
    if (lost) {
      const isSame = lost.text === text;
      lost.found ||= await this.find(JSON.parse(lost.text) as Content);
      if (lost.found && (isSame || change)) {
        // Without an answer to the change, the next try has to make it anew, whatever it says.
        lost.text = '';
        if (!isSame) await change?.(lost.found);
        this.lost = undefined;
        return lost.found;
      }
    }
    this.lost = undefined;
    try {
      return await request();
    } catch (failure) {
      if (!isOffline(failure)) throw failure;
      this.lost = { text };
      const found = await this.find(JSON.parse(text) as Content).catch(() => undefined);
      if (!found) throw failure;
      this.lost = undefined;
      return found;
    }
  }
}
