import type { Data, EamServer, Items } from '../../providers/server/eam-server';
import { sameValue } from '../../providers/same-value';
import { LOOKUP } from '../../providers/server/sent-once';
import type { DocumentData, Members } from './document';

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

export interface LostLine {
  /** The path of the document. */
  document: string;
  /** The member that is a line's id. */
  id: string;
  /** The member that counts the parts. */
  quantity: string;
  /** The lines are a list resource of their own. */
  listed?: boolean;
}

/**
 * Looks for a new line whose answer was lost: what the document has got of this part since, if it is the quantity
 * that was sent. The server may have split it into several.
 */
export async function findLostLine<Line extends { sp_code: string }>(
  server: EamServer,
  { document, id, quantity, listed }: LostLine,
  sent: { sp_code: string; quantity: unknown },
  known: Line[],
): Promise<Line[] | undefined> {
  const read = async () => {
    if (listed) return findListed<Line>(server, document, sent.sp_code);
    return (await server.get<Data<DocumentData<object, Line>>>(document, LOOKUP)).data.details ?? [];
  };
  const valueOf = (line: Line, name: string) => (line as Members)[name];
  const added = (await read()).filter(
    (line) =>
      sameValue(line.sp_code, sent.sp_code) && !known.some((other) => sameValue(valueOf(other, id), valueOf(line, id))),
  );
  const sum = added.reduce((total, line) => total + Number(valueOf(line, quantity)), 0);
  return added.length && sum === Number(sent.quantity) ? added : undefined;
}
