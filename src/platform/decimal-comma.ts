/**
 * Whoever writes 2,5 on a device that writes 2.5 loses the comma in a number field, and books 25. Where the field
 * doesn't take the comma, it gets the point.
 */
export function keepDecimalComma(): void {
  let isTrying = false;
  document.addEventListener('beforeinput', (event) => {
    const { target: field } = event;
    if (isTrying || event.data !== ',' || !(field instanceof HTMLInputElement) || field.type !== 'number') return;
    event.preventDefault();
    isTrying = true;
    let isTaken = false;
    field.addEventListener('input', () => (isTaken = true), { once: true });
    document.execCommand('insertText', false, ',');
    if (!isTaken) document.execCommand('insertText', false, '.');
    isTrying = false;
  });
}
