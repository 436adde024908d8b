import { readFileSync, rmSync } from 'node:fs';
import { ensureChromium } from './chromium.mjs';
import { build, run, stopAll } from './processes.mjs';

const tool =
  (path, ...args) =>
  (options) =>
    run([`node_modules/${path}`, ...args], options);
const tsc = (project) => tool('typescript/bin/tsc', '--noEmit', '-p', project);

const unitTests = tool('@angular/cli/bin/ng.js', 'test', '--no-watch', '--progress=false');

// All of these run at once; each one's output is printed whole, in this order.
const checks = {
  'types of the demo server': tsc('demo-server'),
  'types of the journeys': tsc('e2e'),
  'code rules': tool('eslint/bin/eslint.js', '.', '--max-warnings=0'),
  format: tool('prettier/bin/prettier.cjs', '--check', '--log-level=warn', '.'),
  texts: (options) => run(['scripts/check-texts.mjs'], options),
  // As the journeys, they have a second chance in CI; what failed at first stands in the output.
  'unit tests': async (options) => (await unitTests(options)) && (process.env.CI ? unitTests(options) : 1),
  'production build': async (options) => ((await build(options)) ? 0 : 1),
};

function start(check) {
  const began = Date.now();
  const output = [];
  const env = process.stdout.isTTY ? { FORCE_COLOR: '1' } : { NO_COLOR: '1' };
  const options = { env, stdio: ['ignore', 'pipe', 'pipe'], onOutput: (chunk) => output.push(chunk) };
  return check(options).then((code) => ({ code, seconds: seconds(began), output: Buffer.concat(output) }));
}

const seconds = (began) => ((Date.now() - began) / 1000).toFixed(1);

function announce(name, { code, seconds, output }) {
  console.log(`${code === 0 ? '✔' : '✘'} ${name} (${seconds} s)`);
  process.stdout.write(output);
}

function readReport(file) {
  try {
    return JSON.parse(readFileSync(`test-results/${file}`, 'utf8'));
  } catch {
    return undefined;
  }
}

/** A file that didn't load, and a failure outside any test, count as one failed test each. */
function totals() {
  const unit = readReport('unit.json');
  const journeys = readReport('journeys.json');
  const brokenFiles = unit?.testResults.filter((file) => file.status === 'failed' && !file.assertionResults.length);
  const passed = (unit?.numPassedTests ?? 0) + (journeys ? journeys.stats.expected + journeys.stats.flaky : 0);
  const failed =
    (unit ? unit.numFailedTests + brokenFiles.length : 0) +
    (journeys ? journeys.stats.unexpected + journeys.errors.length : 0);
  return `${passed} passed, ${failed} failed`;
}

async function runChecks() {
  const started = Object.entries(checks).map(([name, check]) => [name, start(check)]);
  for (const [name, result] of started) {
    const done = await result;
    announce(name, done);
    if (done.code === 0) continue;
    stopAll();
    await Promise.all(started.map(([, other]) => other));
    return done.code;
  }
  return 0;
}

async function runAlone(name, ...args) {
  const began = Date.now();
  console.log(`… ${name}`);
  const code = await run(args);
  console.log(`${code === 0 ? '✔' : '✘'} ${name} (${seconds(began)} s)`);
  return code;
}

export async function test() {
  rmSync('test-results', { recursive: true, force: true });
  if (!ensureChromium()) return 1;
  const code =
    (await runChecks()) ||
    (await runAlone('native projects', 'scripts/check-native.mjs')) ||
    (await runAlone('journeys', 'node_modules/@playwright/test/cli.js', 'test'));
  console.log(totals());
  return code;
}
