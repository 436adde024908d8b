import { dirname, relative, resolve } from 'node:path';

const src = resolve(import.meta.dirname, '../src');
const layers = ['platform', 'providers', 'components', 'pages', 'app'];

/** Where a file of src/ stands: its layer and, for a file of a screen, the screen's folder. */
function place(path) {
  const parts = relative(src, path).split(/[\\/]/);
  const page = parts[0] === 'pages' && parts.length > 3 ? parts.slice(1, 3).join('/') : undefined;
  return { layer: layers.indexOf(parts[0]), page };
}

/** Imports go one way: app → pages → components → providers → platform, and never into another screen's folder. */
export const importDirection = {
  meta: { type: 'problem', schema: [] },
  create(context) {
    const from = place(context.filename);
    const check = ({ source }) => {
      if (typeof source?.value !== 'string' || !source.value.startsWith('.') || from.layer < 0) return;
      const to = place(resolve(dirname(context.filename), source.value));
      if (to.layer > from.layer) {
        context.report({ node: source, message: `${layers[from.layer]} must not import from ${layers[to.layer]}.` });
      } else if (to.page && to.page !== from.page && layers[from.layer] === 'pages') {
        context.report({ node: source, message: 'Open another screen by its name; move what both need up a folder.' });
      }
    };
    return {
      ImportDeclaration: check,
      ImportExpression: check,
      ExportNamedDeclaration: check,
      ExportAllDeclaration: check,
    };
  },
};
