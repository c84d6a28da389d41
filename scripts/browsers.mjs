/** Finds the browsers for the walks and the benchmark, and installs Chromium where the system allows. */
import { spawnSync } from 'node:child_process';
import { accessSync, constants } from 'node:fs';
import { delimiter, join } from 'node:path';

/** @param {string[]} names @returns {string | undefined} the path of the first of these programs that is on the PATH */
function findProgram(...names) {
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

/** Chromium or Chrome: the one that `CHROMIUM_PATH` names, else the first one on the PATH. */
export const findChromium = () =>
  process.env.CHROMIUM_PATH ||
  findProgram('chromium', 'chromium-browser', 'google-chrome-stable', 'google-chrome', 'chrome');

/** Firefox in the same way, by `FIREFOX_PATH`. It is never installed: the walks that want it are skipped without it. */
export const findFirefox = () => process.env.FIREFOX_PATH || findProgram('firefox', 'firefox-esr');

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
