import { typedHtml, typedText } from '../records/typed-text';

/** One entry of a work order's running feedback, as HTML. What was typed shows as it was typed. */
export function feedbackEntry(author: string, time: string, text: string): string {
  return `<strong>${typedHtml(author)} - ${time.slice(0, 16)}</strong><hr><p>${typedHtml(text)}</p>`;
}

/** What was typed in each entry of a running feedback, and when. */
export function feedbackTexts(feedback: string): { text: string; time: string }[] {
  const entries = feedback.matchAll(/ - (\d{4}-\d\d-\d\d \d\d:\d\d)<\/strong><hr><p>([^]*?)<\/p>/g);
  return [...entries].map(([, time, text]) => ({ time, text: typedText(text) }));
}
