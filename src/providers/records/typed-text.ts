/*
 * Some texts are HTML on the server, though people type them into plain fields. The fields hold what was typed; it is
 * turned into HTML when it is sent, and back when it is edited again.
 */

/** What was typed, as HTML that shows just that. */
export function typedHtml(text: string): string {
  return text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;');
}

/** What was typed, from an HTML without markup. */
export function typedText(html: string): string {
  const decoder = document.createElement('textarea');
  decoder.innerHTML = withoutStrayMarks(html);
  return decoder.textContent;
}

/** Only real tags count: texts of earlier versions may hold a "<" as it was typed. */
export function hasMarkup(html: string): boolean {
  return withoutStrayMarks(html).includes('<');
}

/** The HTML to show. Without markup its lines are those that somebody has typed. */
export function shownHtml(html: string): string {
  const shown = withoutStrayMarks(html);
  return shown.includes('<') ? shown : shown.replace(/\r?\n/g, '<br>');
}

/** A "<", and the tag that may follow: its name alone, or with attributes. */
const MARK = /<(?!!--)(?=(?:\/?([a-z][\w:-]*)(?:\s+[^\s=<>]+\s*=[^>]*|\s*\/?)>)?)/gi;

function withoutStrayMarks(html: string): string {
  return html.replace(MARK, (mark, name?: string) => (name && isTag(name) ? mark : '&lt;'));
}

/** Office programs have tags of their own, such as "o:p". */
function isTag(name: string): boolean {
  return name.includes(':') || !(document.createElement(name) instanceof HTMLUnknownElement);
}
