import { isOffline, RequestFailure } from '../server/request-failure';

const GATEWAY_ERRORS = [502, 503, 504];

/**
 * Whether the server has judged what it was sent. Otherwise it wasn't reached, or not by this session: the same
 * request may well succeed later.
 */
export function isRefusal(failure: unknown): failure is RequestFailure {
  if (!(failure instanceof RequestFailure) || failure.ended || isOffline(failure)) return false;
  return failure.code !== 401 && !GATEWAY_ERRORS.includes(failure.status) && !isForeign(failure);
}

/** Nobody waits for the answer any more, or the server doesn't know who asks. */
export function endsSession(failure: unknown): boolean {
  return failure instanceof RequestFailure && (failure.ended || failure.code === 401);
}

/** A web page with a good status: a network's own login page answers in the server's place. */
function isForeign({ status, body }: RequestFailure): boolean {
  return status < 300 && typeof body === 'string';
}
