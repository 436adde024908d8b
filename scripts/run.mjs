// The project's commands: start, dev, build, test. Needs nothing but Node: it installs the packages first.
import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync, readdirSync, statSync } from 'node:fs';
import { createServer } from 'node:net';
import { join } from 'node:path';
import { build, run, untilOneEnds } from './processes.mjs';

const root = join(import.meta.dirname, '..');
process.chdir(root);

function packagesAreInstalled() {
  const packages = (file) => JSON.parse(readFileSync(file, 'utf8')).packages;
  if (!existsSync('node_modules/.package-lock.json')) return false;
  const installed = packages('node_modules/.package-lock.json');
  return Object.entries(packages('package-lock.json')).every(
    ([path, { version, optional }]) => !path || optional || installed[path]?.version === version,
  );
}

function install() {
  if (packagesAreInstalled()) return;
  console.log('Installing packages …');
  const { status } = spawnSync('npm ci', { shell: true, stdio: 'inherit' });
  if (status !== 0) process.exit(status ?? 1);
}

/** Folders count too: their time changes when a file in them is deleted. */
function buildIsCurrent() {
  const built = 'dist/tarvo-mobile/index.html';
  if (!existsSync(built)) return false;
  const sources = readdirSync('src', { recursive: true }).map((name) => join('src', name));
  const inputs = ['src', 'angular.json', 'tsconfig.json', 'tsconfig.app.json', 'package-lock.json', ...sources];
  const builtAt = statSync(built).mtimeMs;
  return inputs.every((path) => statSync(path).mtimeMs < builtAt);
}

function isFree(port) {
  return new Promise((resolve) => {
    const probe = createServer()
      .once('error', () => resolve(false))
      .listen(port, '127.0.0.1', () => probe.close(() => resolve(true)));
  });
}

/** The port that PORT asks for, or else the first free one from `first` on. */
async function choosePort(first) {
  const asked = Number(process.env.PORT);
  if (asked) {
    if (await isFree(asked)) return asked;
    console.error(`Port ${asked} is in use. Set PORT to another one.`);
    process.exit(1);
  }
  let port = first;
  while (!(await isFree(port))) port++;
  return port;
}

const commands = {
  async start() {
    if (!buildIsCurrent() && !(await build())) return 1;
    const port = await choosePort(8100);
    return run(['--import', 'tsx', 'demo-server/main.ts'], { env: { PORT: port } });
  },

  /** The pages come from the development server, which hands the requests for the server's own paths on. */
  async dev() {
    const port = await choosePort(8100);
    let apiPort = port + 1;
    while (!(await isFree(apiPort))) apiPort++;
    const env = { PORT: apiPort };
    const serve = ['node_modules/@angular/cli/bin/ng.js', 'serve', '--host=127.0.0.1', `--port=${port}`];
    return untilOneEnds(
      run(['--import', 'tsx', 'demo-server/main.ts'], {
        env,
        stdio: ['ignore', 'pipe', 'inherit'],
        onOutput: (text) => process.stdout.write(String(text).replace(`:${apiPort}`, `:${port}`)),
      }),
      run(serve, { env }),
    );
  },

  build: async () => ((await build()) ? 0 : 1),

  test: async () => (await import('./test.mjs')).test(),
};

const command = commands[process.argv[2]];
if (!command) {
  console.error(`Usage: node scripts/run.mjs ${Object.keys(commands).join('|')}`);
  process.exit(2);
}
install();
process.exit(await command());
