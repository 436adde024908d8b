import { NO_TIME } from '../plant/world';

/** Local wall-clock time, whatever form and offset it came with. */
export const clock = (value: unknown): string =>
  /^[1-9]\d{3}-/.test(String(value)) ? String(value).slice(0, 19).replace('T', ' ').padEnd(19, ':00') : NO_TIME;
