/** Numbers come from the server as numbers and as text: both name the same right, record or code. */
export function sameValue(a: unknown, b: unknown): boolean {
  return a != null && b != null && String(a) === String(b);
}
