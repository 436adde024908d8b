import { createDecipheriv } from 'node:crypto';

/** Shared with the app; the rest of the key is the start of its clock. */
const KEY_SUFFIX = 'ABCDEFGHIJ';
const KEY_PERIOD = 10_000_000;

interface Member {
  name: string;
  email: string;
  phone: string;
}

/** Reads the record in a sign-on link; undefined when the link is too old or not of this app. */
export function readSignOn(text: string, now = Date.now()): Member | undefined {
  for (const time of [now, now - KEY_PERIOD]) {
    try {
      const key = Buffer.from(String(time).slice(0, 6) + KEY_SUFFIX);
      const decipher = createDecipheriv('aes-128-cbc', key, key).setAutoPadding(false);
      const cipher = Buffer.from(Buffer.from(text, 'base64').toString(), 'base64');
      const plain = Buffer.concat([decipher.update(cipher), decipher.final()])
        .toString()
        .replace(/\0+$/, '');
      return JSON.parse(JSON.parse(Buffer.from(plain, 'base64').toString()) as string) as Member;
    } catch {
      // Another key, perhaps.
    }
  }
  return undefined;
}
