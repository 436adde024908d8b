// The native projects in the repository are those that the plugins, the settings and the version ask for.
import { spawnSync } from 'node:child_process';
import { readdirSync } from 'node:fs';

const execute = (command, ...args) => spawnSync(command, args, { encoding: 'utf8', maxBuffer: Infinity });
// Compared with before, so that a developer's own changes don't count.
const changes = () => execute('git', 'diff', '--', 'android', 'ios').stdout;

const before = changes();
const { status, stdout, stderr } = execute(process.execPath, 'node_modules/@capacitor/cli/bin/capacitor', 'sync');
if (status !== 0) {
  console.error(stdout + stderr);
  process.exit(1);
}
const problems = [];
const after = changes();
if (after !== before)
  problems.push(`"npx cap sync" has brought the native projects up to date; commit that:\n${after}`);
for (const folder of ['android/app/src/main/assets/public', 'ios/App/App/public']) {
  const compressed = readdirSync(folder, { recursive: true }).filter((name) => /\.(br|gz)$/.test(name));
  if (compressed.length) problems.push(`${folder} holds compressed copies, at which Android's build stops`);
}
for (const problem of problems) console.error(problem);
process.exit(problems.length ? 1 : 0);
