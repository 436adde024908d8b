import { readFile, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';

const FIRST_SCREEN = 'src/pages/session/login/login.page.ts';

/**
 * Names every script of the first screen in the page's head: else the browser learns of them wave by wave, each a
 * round trip later. The build's own record of what imports what goes: it is of no use to a browser.
 */
export async function preloadFirstScreen(folder) {
  const record = join(folder, 'stats.json');
  const { outputs } = JSON.parse(await readFile(record, 'utf8'));
  const first = Object.keys(outputs).find((name) => name.endsWith('.js') && FIRST_SCREEN in outputs[name].inputs);
  const needed = new Set([first]);
  for (const name of needed) {
    for (const { path, kind } of outputs[name].imports) if (kind === 'import-statement') needed.add(path);
  }

  const index = join(folder, 'index.html');
  const page = await readFile(index, 'utf8');
  const links = [...needed]
    .filter((name) => !page.includes(name))
    .map((name) => `<link rel="modulepreload" href="${name}">`);
  await writeFile(index, page.replace('</head>', `${links.join('')}</head>`));
  await rm(record);
}
