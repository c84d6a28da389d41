/** Finds the browser for the walks and the benchmark, and installs it where the system allows. */
import { spawnSync } from 'node:child_process';
import { accessSync, constants } from 'node:fs';
import { delimiter, join } from 'node:path';

const names = ['chromium', 'chromium-browser', 'google-chrome-stable', 'google-chrome', 'chrome'];

/** @returns {string | undefined} the path of Chromium or Chrome: `CHROMIUM_PATH`, else the first one on the PATH */
export function findChromium() {
  if (process.env.CHROMIUM_PATH) return process.env.CHROMIUM_PATH;
  const folders = (process.env.PATH ?? '').split(delimiter);
  return names
    .flatMap((name) => folders.map((folder) => join(folder, name)))
    .find((path) => {
      try {
        accessSync(path, constants.X_OK);
        return true;
      } catch {
        return false;
      }
    });
}

export const missingChromium =
  'No Chromium was found. Install Chromium or Chrome (on Debian: apt-get install chromium), or name it in CHROMIUM_PATH.';

/** On Debian and as root: installs the system's own package. */
export function installChromium() {
  if (findChromium() || process.getuid?.() !== 0 || spawnSync('apt-get', ['--version']).status !== 0) return;
  console.log('Installing Chromium for the browser tests …');
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' };
  // The network may fail for a moment, and another installation may be running.
  const patiently = ['-o', 'Acquire::Retries=5', '-o', 'DPkg::Lock::Timeout=600'];
  /** @param {string[]} command */
  const apt = (...command) =>
    spawnSync('apt-get', ['-qq', ...patiently, ...command], { env, stdio: ['ignore', 'ignore', 'inherit'] });
  apt('update');
  apt('install', '-y', '--no-install-recommends', 'chromium');
}
