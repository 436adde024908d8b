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
  const index = join(folder, 'index.html');
  const page = await readFile(index, 'utf8');
  const scripts = Object.keys(outputs).filter((name) => name.endsWith('.js'));
  const needed = new Set(scripts.filter((name) => page.includes(name) || FIRST_SCREEN in outputs[name].inputs));
  for (const name of needed) {
    for (const { path, kind } of outputs[name].imports) if (kind === 'import-statement') needed.add(path);
  }

  // The browser asks for a few at a time: the small ones come while the large ones are on their way.
  const links = [...needed]
    .sort((one, other) => outputs[other].bytes - outputs[one].bytes)
    .map((name) => `<link rel="modulepreload" href="${name}">`);
  await writeFile(index, page.replace('</head>', `${links.join('')}</head>`));
  await rm(record);
}
