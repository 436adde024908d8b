/** Left behind in a screen that goes, it makes the browser look for it at every frame, over the whole page. */
export function dropSelection(): void {
  getSelection()?.removeAllRanges();
}
