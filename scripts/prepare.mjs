/** What every command needs first: the packages, and a build of the app that is not older than its sources. */
import { spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';

export const root = fileURLToPath(new URL('..', import.meta.url));

const [major = 0, minor = 0] = process.versions.node.split('.').map(Number);
if (major < 20 || (major === 20 && minor < 19)) {
  console.error(`Node.js 20.19 or newer is needed; this is ${process.versions.node}.`);
  process.exit(1);
}

/** @param {string} file @returns {Record<string, { version?: string, optional?: boolean }>} */
function packagesIn(file) {
  try {
    return JSON.parse(readFileSync(join(root, file), 'utf8')).packages;
  } catch {
    return {};
  }
}

function isInstalled() {
  const installed = packagesIn('node_modules/.package-lock.json');
  return Object.entries(packagesIn('package-lock.json')).every(
    // Optional packages are those of other systems.
    ([name, wanted]) => name === '' || wanted.optional || installed[name]?.version === wanted.version,
  );
}

/** Installs the packages unless the ones that the lock file names are there. */
export function install() {
  if (isInstalled()) return;
  console.log('Installing packages (only needed once) …');
  const npm = spawnSync('npm', ['ci', '--loglevel=error'], {
    cwd: root,
    stdio: ['ignore', 'ignore', 'inherit'],
    shell: process.platform === 'win32',
  });
  if (npm.status !== 0) {
    console.error('The packages could not be installed. Is the npm registry reachable?');
    process.exit(1);
  }
}

const sources = ['src', 'public', 'index.html', 'vite.config.ts', 'package-lock.json'];

/** Changes whenever a source file is written, added or removed. */
function sourcesMark() {
  const mark = createHash('sha256');
  /** @param {string} path */
  const add = (path) => {
    const { mtimeMs, size } = statSync(join(root, path));
    mark.update(`${path} ${mtimeMs} ${size}\n`);
  };
  for (const source of sources) {
    if (statSync(join(root, source)).isFile()) add(source);
    else {
      const files = readdirSync(join(root, source), { recursive: true, withFileTypes: true });
      for (const file of files) {
        if (file.isFile() && !file.name.endsWith('.test.ts'))
          add(join(file.parentPath, file.name).slice(root.length));
      }
    }
  }
  return mark.digest('hex');
}

/** Builds the app into dist/ unless its sources are the ones of the last build. */
export function build() {
  const markFile = join(root, 'dist/.sources');
  const mark = sourcesMark();
  try {
    if (readFileSync(markFile, 'utf8') === mark) return;
  } catch {
    // not built yet
  }
  console.log('Building the app …');
  const vite = spawnSync(process.execPath, ['node_modules/vite/bin/vite.js', 'build', '--logLevel=warn'], {
    cwd: root,
    stdio: 'inherit',
    // Tests build the same app as everybody else.
    env: { ...process.env, NODE_ENV: 'production' },
  });
  if (vite.status !== 0) throw new Error('The app could not be built.');
  writeFileSync(markFile, mark);
}

/** For commands that need the whole app: everything installed and built, or the reason why not. */
export function prepare() {
  install();
  try {
    build();
  } catch (error) {
    console.error(error instanceof Error ? error.message : error);
    process.exit(1);
  }
}
