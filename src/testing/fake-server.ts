/** One request that reached the fake server. */
export interface SeenRequest {
  method: string;
  path: string;
  query: Record<string, string>;
  body: unknown;
  headers: Record<string, string>;
}

type Answer = unknown | ((request: SeenRequest) => unknown);

/** Stands in for `fetch`: answers by method and path, and remembers what was asked. */
export class FakeServer {
  readonly requests: SeenRequest[] = [];
  private readonly answers: { match: string; answer: Answer }[] = [];

  constructor() {
    vi.stubGlobal('fetch', (url: string, init?: RequestInit) => this.fetch(url, init));
  }

  /**
   * `match` is the method and the start of the path, "GET /tarvo/mobile". The answer is the reply's body, a
   * `Response`, or a function that gives either or throws for a lost connection. The newest match counts.
   */
  on(match: string, answer: Answer): this {
    this.answers.unshift({ match, answer });
    return this;
  }

  /** The requests to a path, such as "POST /login". */
  seen(match: string): SeenRequest[] {
    const [method, part] = match.split(' ');
    return this.requests.filter((request) => request.method === method && request.path.includes(part));
  }

  private async fetch(url: string, { method = 'GET', body, headers, signal }: RequestInit = {}): Promise<Response> {
    signal?.throwIfAborted();
    const { pathname, searchParams } = new URL(url, 'http://app.test');
    const request: SeenRequest = {
      method,
      path: pathname,
      query: Object.fromEntries(searchParams),
      body: typeof body === 'string' ? JSON.parse(body) : body,
      headers: headers as Record<string, string>,
    };
    this.requests.push(request);
    const found = this.answers.find(({ match }) => `${method} ${pathname}`.startsWith(match));
    if (!found) return new Response(null, { status: 404, statusText: 'Not Found' });
    const answered = Promise.resolve(typeof found.answer === 'function' ? found.answer(request) : found.answer);
    const aborted = new Promise<never>((_, reject) =>
      signal?.addEventListener('abort', () => reject(new DOMException('Aborted', 'AbortError'))),
    );
    const answer: unknown = await Promise.race([answered, aborted]);
    return answer instanceof Response ? answer : Response.json(answer);
  }
}
