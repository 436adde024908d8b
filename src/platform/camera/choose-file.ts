/** The browser's own choice of a file, on a phone with its camera app beside it; undefined for none. */
export function chooseFile(accept: string): Promise<File | undefined> {
  return new Promise((resolve) => {
    // Browsers open it only soon after a tap, and say nothing when they don't.
    if (navigator.userActivation?.isActive === false) return resolve(undefined);
    const input = document.createElement('input');
    input.type = 'file';
    input.accept = accept;
    input.onchange = () => resolve(input.files?.[0]);
    input.oncancel = () => resolve(undefined);
    input.click();
  });
}
