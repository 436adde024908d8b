/**
 * The sign, the whole digits, what parts their thousands, the decimal mark and the decimals. A number that begins
 * with 0 has no thousands.
 */
const NUMBER = /^([-+]?)([1-9]\d{0,2}(?:([.,'’ ])\d{3})(?:\3\d{3})*|\d*)(?:([.,])(\d*))?$/;

/**
 * The number that a user has written, as the server takes it: "1234.5"; undefined when it can't be told. A comma or
 * point is the decimal one in every language, also the "wrong" one that a device's keys may offer. Only where it
 * stands like a mark of thousands ("1,250") does the language decide: it is one where the language writes them so.
 */
export function readNumber(text: string, language?: string): string | undefined {
  const parts = NUMBER.exec(plainSigns(text));
  if (!parts || !/\d/.test(parts[0])) return undefined;
  const [, sign, whole, group, decimal, decimals = ''] = parts;
  if (decimal && decimal === group) return undefined;
  const digits = whole.split(group);
  const isFraction = /[.,]/.test(group ?? '') && digits.length === 2 && !decimal && group !== marks(language).group;
  const fraction = isFraction ? digits.pop() : decimals;
  return (sign === '-' ? '-' : '') + (digits.join('') || '0') + (fraction && `.${fraction}`);
}

/** A number as `readNumber` gives it back. Without marks of thousands it can be changed digit by digit. */
export function writeNumber(number: unknown, language?: string): string {
  const text = String(number ?? '').trim();
  return /^-?\d*\.\d+$/.test(text) ? text.replace('.', marks(language).decimal) : text;
}

/** Chinese keyboards write wide digits and marks; printed texts have spaces and a minus of their own. */
function plainSigns(text: string): string {
  return text
    .trim()
    .replace(/\s/g, ' ')
    .replace(/[\uff0b-\uff19]/g, (sign) => String.fromCharCode(sign.charCodeAt(0) - 0xfee0))
    .replace('\u2212', '-');
}

function marks(language?: string): { group: string; decimal: string } {
  const parts = new Intl.NumberFormat(language || undefined).formatToParts(12345.5);
  const mark = (type: string) => parts.find((part) => part.type === type)?.value ?? '';
  return { group: mark('group'), decimal: mark('decimal') };
}
