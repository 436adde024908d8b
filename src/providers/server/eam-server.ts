import { inject, Injectable } from '@angular/core';
import { Subject } from 'rxjs';
import { RequestFailure } from './request-failure';
import { ServiceUrlProvider } from './service-url-provider';

/** The two roots of the server's REST interface. */
export const MOBILE = '/tarvo/mobile/api/v1';
export const API = '/tarvo/api/v1';

/** Nobody waits longer for an answer. */
const LONGEST = 60_000;

export type QueryValue = string | number | boolean | null | undefined;

export interface RequestOptions {
  /** Sent in the order given; undefined members are left out, null is sent empty. */
  query?: Record<string, QueryValue>;
  /** In milliseconds. By default a minute; files on their way wait as long as the connection lives. */
  timeout?: number;
  /** False for the few requests that are made without a login. */
  authorized?: boolean;
  /** Another server than the chosen one. */
  baseUrl?: string;
  /** The user gives it up: the request fails like those of a session that has ended. */
  signal?: AbortSignal;
}

interface FileOptions extends RequestOptions {
  /** For this long nothing may come: a large file on a slow line takes the time that it needs. */
  timeout?: number;
  /** How much of it is there, from 0 to 1; undefined where the server doesn't tell its size. */
  progress?: (part: number | undefined) => void;
}

/** What most resources answer. */
export interface Data<T> {
  data: T;
}

/** A list resource's reply. */
export type Items<Row> = Data<{ items: Row[] }>;

/** What a write answers; `rowCount` 0 means that nothing was changed. */
export interface Written {
  id?: number;
  code?: string;
  rowCount?: number;
  updated?: string;
  user?: string;
  time?: string;
  employee?: string;
  sops?: unknown[];
}

/**
 * Every request to the EAM server goes through here. A promise gives the whole reply, or fails with a
 * `RequestFailure`; a reply that holds `error` is a failure whatever its HTTP status.
 */
@Injectable({ providedIn: 'root' })
export class EamServer {
  private readonly serviceURL = inject(ServiceUrlProvider);
  /** The requests under way, and their addresses. */
  private readonly running = new Map<AbortController, string>();
  /** Each answer, by how long it took in milliseconds: a slow line isn't a dead one. */
  readonly answers = new Subject<number>();

  /** The login token, read anew for each request. */
  token = '';
  /** Signs the user in anew without a word: sets `token`, or fails when the server can't be asked. */
  renewLogin?: () => Promise<unknown>;
  private renewing?: Promise<unknown>;

  get<Reply>(path: string, options?: RequestOptions): Promise<Reply> {
    return this.request('GET', path, undefined, options);
  }

  post<Reply>(path: string, body?: unknown, options?: RequestOptions): Promise<Reply> {
    return this.request('POST', path, body, options);
  }

  put<Reply>(path: string, body?: unknown, options?: RequestOptions): Promise<Reply> {
    return this.request('PUT', path, body, options);
  }

  patch<Reply>(path: string, body?: unknown, options?: RequestOptions): Promise<Reply> {
    return this.request('PATCH', path, body, options);
  }

  delete<Reply>(path: string, options?: RequestOptions): Promise<Reply> {
    return this.request('DELETE', path, undefined, options);
  }

  /** The bytes of a file. A refusal that comes as JSON in place of the file is a failure. */
  async file(path: string, { progress, ...options }: FileOptions = {}): Promise<Blob> {
    return this.send('GET', path, undefined, options, async (response, wait) => {
      const size = Number(response.headers.get('Content-Length'));
      const type = response.headers.get('Content-Type') ?? '';
      const parts: BlobPart[] = [];
      let received = 0;
      for (const reader = response.body?.getReader(); reader;) {
        const { done, value } = await reader.read();
        if (done) break;
        parts.push(value);
        received += value.length;
        wait();
        // What came packed is larger than it was told to be.
        progress?.(received <= size ? received / size : undefined);
      }
      const file = new Blob(parts, { type });
      if (!type.includes('json')) return file;
      const body = parse(await file.text());
      if (isRefusal(body)) throw new RequestFailure({ status: response.status, body });
      return file;
    });
  }

  /** Drops all that is under way: its answers belong to a session that has ended. */
  endSession(): void {
    for (const request of this.running.keys()) request.abort('ended');
    this.running.clear();
  }

  private request<Reply>(method: string, path: string, body: unknown, options?: RequestOptions): Promise<Reply> {
    const timeout = body instanceof FormData ? undefined : LONGEST;
    return this.send(method, path, body, { timeout, ...options }, async (response) => {
      const text = await response.text();
      const reply = text ? parse(text) : {};
      // Something else answers in the server's place.
      if (reply === undefined) {
        throw new RequestFailure({ status: response.status, statusText: 'NO_NETWORK', body: text });
      }
      if (isRefusal(reply)) throw new RequestFailure({ status: response.status, body: reply });
      return reply as Reply;
    });
  }

  private async send<Result>(
    method: string,
    path: string,
    body: unknown,
    { query, timeout, authorized = true, baseUrl, signal }: RequestOptions = {},
    /** `wait` starts the time-out anew. */
    read: (response: Response, wait: () => void) => Promise<Result>,
  ): Promise<Result> {
    const request = new AbortController();
    this.running.set(request, '');
    let timer: ReturnType<typeof setTimeout> | undefined;
    const wait = () => {
      clearTimeout(timer);
      if (timeout) timer = setTimeout(() => request.abort('timeout'), timeout);
    };
    wait();
    const giveUp = () => request.abort('ended');
    signal?.addEventListener('abort', giveUp);
    if (signal?.aborted) giveUp();
    let token = '';
    const since = Date.now();
    const exchange = async () => {
      await this.serviceURL.ready;
      ({ token } = this);
      const url = (baseUrl ?? this.serviceURL.purl) + path + queryOf(query);
      // Without a host the browser would take the path's first segment, or its own page's address, for the server.
      if (!/^https?:\/\/[^/\\?#\s]/.test(url)) throw new RequestFailure({ status: 0 });
      const isForm = body instanceof FormData;
      const isRepeated = [...this.running.values()].includes(url);
      this.running.set(request, url);
      const response = await fetch(url, {
        method,
        signal: request.signal,
        // Else the browser keeps a repeated reading back until the one before, which hangs, has ended. But then it also
        // asks each time anew whether the app may ask, which takes as long as the answer itself.
        cache: isRepeated ? 'no-store' : 'default',
        headers: {
          ...(authorized && { Authorization: `Bearer ${token}` }),
          ...(body !== undefined && !isForm && { 'Content-Type': 'application/json' }),
        },
        body: body === undefined || isForm ? body : JSON.stringify(body),
      });
      if (!response.ok) {
        const text = await response.text();
        const { status } = response;
        // Of an expired login or a server that is down the protocol's English words say nothing to the user.
        const statusText = status === 401 ? 'SESSION_EXPIRED' : status < 500 ? response.statusText : 'SERVER_FAILED';
        throw new RequestFailure({ status, statusText, body: parse(text) ?? (text || undefined) });
      }
      return read(response, wait);
    };
    try {
      const result = await exchange().catch(async (failure: unknown) => {
        const isExpired = authorized && failure instanceof RequestFailure && failure.code === 401;
        if (!isExpired || !(await this.hasRenewed(token, failure))) throw failure;
        wait();
        return exchange();
      });
      this.answers.next(Date.now() - since);
      return result;
    } catch (error) {
      if (request.signal.aborted) {
        throw new RequestFailure(request.signal.reason === 'ended' ? { ended: true } : { timedOut: true });
      }
      throw error instanceof RequestFailure ? error : new RequestFailure({ status: 0 });
    } finally {
      clearTimeout(timer);
      signal?.removeEventListener('abort', giveUp);
      this.running.delete(request);
    }
  }

  /** Whether there is a newer login than the one that was refused. All that meet an expired one share its renewal. */
  private async hasRenewed(token: string, { keys }: RequestFailure): Promise<boolean> {
    // `keys` names the device to which the user has moved on: taking the login back would end the work there.
    if (token === this.token && !keys) {
      this.renewing ??= this.renewLogin?.().finally(() => (this.renewing = undefined));
    }
    await this.renewing;
    return token !== this.token;
  }
}

/**
 * Asset, mould, spare-part and article codes as one path segment. The server turns the two marks back; all other
 * codes go through `encodeURIComponent` alone.
 */
export function codeInPath(code: string): string {
  return encodeURIComponent(encodeCodeForPath(code));
}

function encodeCodeForPath(code: string): string {
  return code.replaceAll('/', '__--__').replaceAll('#', '_----_');
}

function queryOf(query: Record<string, QueryValue> = {}): string {
  const pairs = Object.entries(query)
    .filter(([, value]) => value !== undefined)
    .map(([key, value]) => `${key}=${encodeURIComponent(value ?? '')}`);
  return pairs.length ? `?${pairs.join('&')}` : '';
}

function parse(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

function isRefusal(reply: unknown): boolean {
  return typeof reply === 'object' && reply !== null && 'error' in reply && Boolean(reply.error);
}
