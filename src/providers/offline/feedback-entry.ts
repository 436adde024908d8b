import { typedHtml } from '../records/typed-text';

/** One entry of a work order's running feedback, as HTML. What was typed shows as it was typed. */
export function feedbackEntry(author: string, time: string, text: string): string {
  return `<strong>${typedHtml(author)} - ${time.slice(0, 16)}</strong><hr><p>${typedHtml(text)}</p>`;
}

/** How often somebody has written just that. */
export function timesWritten(text: string, feedback: string | null | undefined): number {
  return feedbackTexts(feedback ?? '').filter((entry) => entry.text === text).length;
}

/** What was typed in each entry of a running feedback, by whom and when. */
export function feedbackTexts(feedback: string): { author: string; text: string; time: string }[] {
  const page = new DOMParser().parseFromString(feedback, 'text/html');
  return [...page.querySelectorAll('strong + hr + p')].map((typed) => {
    const heading = typed.previousElementSibling!.previousElementSibling!.textContent;
    const [author, time] = [heading.slice(0, -' - YYYY-MM-DD HH:mm'.length), heading.slice(-'YYYY-MM-DD HH:mm'.length)];
    return { author, time, text: typed.textContent };
  });
}
