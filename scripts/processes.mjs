import { spawn } from 'node:child_process';
import { compress } from './compress.mjs';
import { preloadFirstScreen } from './preload.mjs';

const running = new Set();

/** Starts Node with these arguments; the promise resolves with its exit code. */
export function run(args, { env = {}, stdio = 'inherit', onOutput } = {}) {
  const child = spawn(process.execPath, args, { stdio, env: { ...process.env, ...env } });
  running.add(child);
  child.stdout?.on('data', onOutput);
  child.stderr?.on('data', onOutput);
  return new Promise((resolve) => {
    child.once('close', (code) => {
      running.delete(child);
      resolve(code ?? 1);
    });
  });
}

export function stopAll(signal = 'SIGTERM') {
  for (const child of running) child.kill(signal);
}

for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) {
  process.on(signal, () => {
    stopAll(signal);
    if (!running.size) process.exit(1);
  });
}

/** For programs that need each other: when one ends, the others are ended too. */
export async function untilOneEnds(...programs) {
  const code = await Promise.race(programs);
  stopAll();
  await Promise.all(programs);
  return code;
}

export async function build(options) {
  // Many small scripts become few: on a phone each costs a round trip.
  const env = { ...options?.env, NG_BUILD_OPTIMIZE_CHUNKS: '1' };
  const date = JSON.stringify(new Date().toISOString().slice(0, 10));
  const build = ['build', '--progress=false', '--stats-json', `--define=BUILD_DATE=${date}`];
  const code = await run(['node_modules/@angular/cli/bin/ng.js', ...build], { ...options, env });
  if (code !== 0) return false;
  await preloadFirstScreen('dist/tarvo-mobile');
  await compress('dist/tarvo-mobile');
  return true;
}
