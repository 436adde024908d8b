// Capacitor runs this whenever it has copied the built pages into a native project.
import { readdir, readFile, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';

const copies = { android: 'android/app/src/main/assets/public', ios: 'ios/App/App/public' };

/** Android's build takes a .gz for a second copy of the file beside it, and stops. */
async function dropCompressedFiles(folder) {
  const names = await readdir(folder, { recursive: true });
  await Promise.all(names.filter((name) => /\.(br|gz)$/.test(name)).map((name) => rm(join(folder, name))));
}

/** Android's project reads its version from package.json itself. */
async function setIosVersion() {
  const { version } = JSON.parse(await readFile('package.json', 'utf8'));
  const path = 'ios/App/App.xcodeproj/project.pbxproj';
  const project = await readFile(path, 'utf8');
  await writeFile(path, project.replace(/(?<=MARKETING_VERSION = )[^;]+/g, version));
}

const platform = process.env.CAPACITOR_PLATFORM_NAME;
if (platform in copies) await dropCompressedFiles(copies[platform]);
if (platform === 'ios') await setIosVersion();
