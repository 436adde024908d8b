import { ChangedMeanwhile, isOffline } from './request-failure';

/** For the question what became of something: who waits for it has waited for the first answer already. */
export const LOOKUP = { timeout: 10_000 };

interface Sent {
  /** The content as text. */
  text: string;
  /** What was there before; undefined when the server didn't say. */
  before?: Set<string>;
}

/**
 * For what must not take effect twice, such as a new record. It looks what is there before it sends; when the answer
 * is lost, what has come since tells: at once, and before anything is sent again. Made as a field of what sends it.
 */
export class SentOnce<Content, Row extends object, Found = Row> {
  /** What had no answer, and what the server has made of it, once that is known. */
  private lost?: Sent & { found?: Found };

  /**
   * `list` gives all rows among which it would be, known by their `id`; `pick` tells which of those that came since it
   * is, by the content.
   */
  constructor(
    private readonly id: keyof Row,
    private readonly list: (content: Content) => Promise<Row[]>,
    private readonly pick: (added: Row[], content: Content) => Found | undefined | Promise<Found | undefined>,
  ) {}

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
      lost.found ||= await this.find(lost);
      if (lost.found && (isSame || change)) {
        // Without an answer to the change, the next try has to make it anew, whatever it says.
        lost.text = '';
        if (!isSame) await change?.(lost.found);
        this.lost = undefined;
        return lost.found;
      }
    }
    this.lost = undefined;
    const sent = { text, before: await this.look(content) };
    try {
      return await request();
    } catch (failure) {
      if (!isOffline(failure)) throw failure;
      this.lost = sent;
      const found = await this.find(sent).catch(() => undefined);
      if (!found) throw failure;
      this.lost = undefined;
      return found;
    }
  }

  /** Whether what had no answer has taken effect after all. */
  async hasArrived(): Promise<boolean> {
    const { lost } = this;
    if (!lost?.text) return false;
    return !!(lost.found ||= await this.find(lost));
  }

  private async look(content: Content): Promise<Sent['before']> {
    try {
      return new Set((await this.list(content)).map((row) => String(row[this.id])));
    } catch (failure) {
      if (isOffline(failure) || failure instanceof ChangedMeanwhile) throw failure;
      // Who may not look may send all the same.
      return undefined;
    }
  }

  private async find({ text, before }: Sent): Promise<Found | undefined> {
    if (!before) return undefined;
    const content = JSON.parse(text) as Content;
    const added = (await this.list(content)).filter((row) => !before.has(String(row[this.id])));
    return added.length ? this.pick(added, content) : undefined;
  }
}
