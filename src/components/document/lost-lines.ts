import { sameContent } from '../../providers/same-content';
import { sameValue } from '../../providers/same-value';
import type { EamServer, Items } from '../../providers/server/eam-server';
import { LOOKUP, SentOnce } from '../../providers/server/sent-once';

/** A page of a list resource that is full may be followed by another. */
const PAGE_SIZE = 15;

/** The lines of a part where they are a list resource, which also finds it in other codes, names and bins. */
export async function findListed<Line extends { sp_code: string }>(
  server: EamServer,
  document: string,
  sp_code: string,
): Promise<Line[]> {
  for (let p = 1; ; p++) {
    const request = { query: { p, q: sp_code }, ...LOOKUP };
    const { items } = (await server.get<Items<Line>>(`${document}/details/`, request)).data;
    const found = items.filter((line) => sameValue(line.sp_code, sp_code));
    if (found.length || items.length < PAGE_SIZE) return found;
  }
}

/** For adding lines, of which the server may make several of one. `form` is what is sent of a line. */
export function newLine<Line extends { sp_code: string }>(
  id: string,
  lines: (sent: Line) => Promise<Line[]>,
  quantity: keyof Line,
  form: (line: Line) => object,
): SentOnce<Line, Line, Line[]> {
  return new SentOnce(id as keyof Line, lines, (added, sent) => {
    const typed = Object.fromEntries(Object.entries(form(sent)).filter(([, value]) => (value ?? '') !== ''));
    const line = added.find((other) => sameContent(typed, form(other)));
    if (line) return [line];
    const parts = added.filter(({ sp_code }) => sameValue(sp_code, sent.sp_code));
    const sum = parts.reduce((total, part) => total + Number(part[quantity]), 0);
    return parts.length > 1 && sum === Number(sent[quantity]) ? parts : undefined;
  });
}
