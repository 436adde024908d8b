import { existsSync } from 'node:fs';
import { dirname, relative, resolve } from 'node:path';

const src = resolve(import.meta.dirname, '../src');
const layers = ['platform', 'providers', 'components', 'pages', 'app'];

/** Where a file of src/ stands: its layer and, for a file of a screen, the screen's folder, which is named like it. */
function place(path) {
  const [layer, area, folder] = relative(src, path).split(/[\\/]/);
  const isScreen = layer === 'pages' && existsSync(`${src}/pages/${area}/${folder}/${folder}.page.ts`);
  return { layer: layers.indexOf(layer), page: isScreen ? `${area}/${folder}` : undefined };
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
