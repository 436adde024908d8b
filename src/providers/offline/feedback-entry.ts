/** One entry of a work order's running feedback, as HTML. What was typed shows as it was typed. */
export function feedbackEntry(author: string, time: string, text: string): string {
  return `<strong>${asHtml(author)} - ${time.slice(0, 16)}</strong><hr><p>${asHtml(text)}</p>`;
}

function asHtml(text: string): string {
  return text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;');
}

/** What was typed in each entry of a running feedback, and when. */
export function feedbackTexts(feedback: string): { text: string; time: string }[] {
  const entries = feedback.matchAll(/ - (\d{4}-\d\d-\d\d \d\d:\d\d)<\/strong><hr><p>([^]*?)<\/p>/g);
  return [...entries].map(([, time, text]) => ({
    time,
    text: text.replaceAll('&lt;', '<').replaceAll('&gt;', '>').replaceAll('&amp;', '&'),
  }));
}
