import type { Attachment } from '../../providers/records/attachment';
import type { Written } from '../../providers/server/eam-server';
import { RequestFailure } from '../../providers/server/request-failure';
import type { Destination } from '../../providers/navigation/pages';

/** The kinds of documents. Their records' members begin with the kind: `receipt_id`, `receipt_details_id`. */
export type DocumentKind = 'receipt' | 'return' | 'issue' | 'adjustment' | 'requisition' | 'order';

/** A header or a line as the server has it; the families say which members theirs have. */
export type Members = Record<string, unknown>;

/** What loading a document gives. */
export interface DocumentData<Header, Line> {
  item: Header;
  details: Line[];
  /** More than `details` holds when the lines have a screen of their own. */
  detailsCount?: number;
  attachments: Attachment[];
  /** The signature of the validation. */
  data_URI?: string | null;
}

/** Where the stored documents of a kind are, and what a kind of document has of its own. */
export interface DocumentSettings<Header extends object, Line extends object> {
  kind: DocumentKind;
  /** Its document is read, validated and given lines under this path and its id. */
  path: string;
  /** What a new document begins with; a stored one shows it never. */
  blank: () => Header;
  /** What saving the header sends; the site's own fields come by themselves. */
  form: (header: Header) => object;
  /** What says something only together: one person's choice is saved with another's only once he has seen it. */
  together?: readonly (keyof Header)[];
  /** Whether the header may be saved; required fields of the site are looked after. */
  isComplete: (header: Header) => boolean;
  /** The module of the site's own fields. */
  freefields?: string;
  /** Where the header is written, when it isn't `path`. */
  headers?: string;
  /** What creating sends, when it isn't the form. */
  newDocument?: (header: Header) => object;
  /** The workflow whose holders validate. */
  workflow: number;
  /** The validation may carry a signature. */
  signed?: boolean;
  /** The server's printed page. */
  printed?: (header: Header) => string;
  /** The screen that adds and changes lines, and whether it may do so. */
  lines: {
    form: (line: LineParams<Line>, header: Header) => Destination;
    isOpen?: (header: Header) => boolean;
  };
  /** Once a new document is stored, if its user is still there. */
  created?: () => void;
}

/** How a line's screen is opened: for a new line without `line`. Each family adds what its part picker needs. */
export interface LineParams<Line extends object> {
  /** The id of the line's document. */
  document: number | string;
  line?: Line;
  /** The document's lines as they are now; fails when nobody may change them any more. */
  lines: () => Promise<Line[]>;
  /** Takes over each line that the server has stored. */
  saved: (line: Line) => void;
}

/** A button of a document beside those that all have: submit, decline and the like. */
export interface DocumentStep {
  label: string;
  icon: string;
  color?: 'danger';
  run: () => Promise<unknown>;
}

/** Fails when the server has changed nothing: somebody may have validated the document. */
export function checkTaken(written: Pick<Written, 'rowCount'> | undefined): void {
  if (Number(written?.rowCount ?? 1) !== 0) return;
  throw new RequestFailure({ status: 200, body: { error: { message: 'DATA_NOT_UPDATED' } } });
}

/** Validated or cancelled: nothing of the document can be changed any more. */
export function isFinal(status: number | string): boolean {
  return Number(status) >= 6;
}
