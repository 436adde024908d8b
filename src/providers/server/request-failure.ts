/** The server's own refusal, as it stands in a reply or in the body of an HTTP error. */
interface ApiError {
  code?: number | string;
  message?: string;
  text?: string;
  keys?: Record<string, string>;
  ip?: string;
}

/** The one failure of every request: a refusal by the server, an HTTP error, no answer, or a time-out. */
export class RequestFailure extends Error {
  /** The HTTP status; 0 when no answer came, and for a refusal that came with a successful status that status. */
  readonly status: number;
  /** The server's own code, else the HTTP status of an error. */
  readonly code: number | undefined;
  readonly keys: Record<string, string> | undefined;
  readonly ip: string | undefined;
  readonly body: unknown;
  readonly timedOut: boolean;
  /** The session in which the request was made has ended: nobody waits for the answer any more. */
  readonly ended: boolean;

  constructor(cause: { status?: number; statusText?: string; body?: unknown; timedOut?: boolean; ended?: boolean }) {
    const { status = 0, statusText, body, timedOut = false, ended = false } = cause;
    const error = apiErrorOf(body);
    const isSuccess = status >= 200 && status < 300;
    const code = Number(error?.code ?? (isSuccess ? undefined : status));
    super(
      timedOut ? 'NO_ANSWER_IN_TIME' : (error?.message ?? error?.text ?? (textOf(error ?? body) || (statusText ?? ''))),
    );
    this.name = 'RequestFailure';
    this.status = status;
    this.code = timedOut || Number.isNaN(code) ? undefined : code;
    this.keys = error?.keys;
    this.ip = error?.ip;
    this.body = body;
    this.timedOut = timedOut;
    this.ended = ended;
  }
}

/** Nothing was sent: as the record stands by now, it can't be, or isn't what the user has seen. */
export class ChangedMeanwhile extends RequestFailure {
  constructor(message = 'CHANGED_MEANWHILE') {
    super({ status: 409, body: { code: 409, message } });
  }
}

/** A body that says nothing is no message, nor is a web page: a network's own login page answers in the server's place. */
function textOf(body: unknown): string {
  if (typeof body === 'string' && /^\s*</.test(body)) return '';
  const text = body ? JSON.stringify(body) : '';
  return text === '{}' ? '' : text;
}

/** No answer or a time-out: to the user the network is gone. */
export function isOffline(failure: unknown): boolean {
  return failure instanceof RequestFailure && !failure.ended && (failure.timedOut || failure.status === 0);
}

/** Whether the server itself refused with this code; the same HTTP status may also come from a wrong address. */
export function refusedWith(failure: unknown, code: number): boolean {
  return failure instanceof RequestFailure && failure.code === code && typeof failure.body === 'object';
}

/** The code in the words of the server itself, whatever the HTTP status says. */
export function ownCode(body: unknown): number {
  return Number(apiErrorOf(body)?.code);
}

/** A refusal stands under `error` in a reply, and bare in the body of some HTTP errors. */
function apiErrorOf(body: unknown): ApiError | undefined {
  if (typeof body !== 'object' || body === null) return undefined;
  const error = 'error' in body ? body.error : body;
  return typeof error === 'object' && error !== null ? error : undefined;
}
