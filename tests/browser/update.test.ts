import { cp, mkdtemp, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join, relative } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { root } from '../../scripts/prepare.mjs';
import { openBrowser, patiently } from './browser.ts';

/** A build that can be replaced while the app is in use. */
async function copyOfBuild() {
  const folder = await mkdtemp(join(tmpdir(), 'tolka-'));
  onTestFinished(() => rm(folder, { recursive: true }));
  await cp(join(root, 'dist'), folder, { recursive: true });
  const edit = async (name: string, from: RegExp, to: string) => {
    const file = join(folder, name);
    await writeFile(file, (await readFile(file, 'utf8')).replace(from, to));
  };
  return {
    folder: relative(root, folder),
    async publish(title: string): Promise<void> {
      await edit('index.html', /<title>.*<\/title>/, `<title>${title}</title>`);
      await edit('sw.js', /(?<="index\.html",revision:")[^"]+/, title);
    },
  };
}

test('a new version comes beside the work, and begins when the user wants it', async () => {
  const build = await copyOfBuild();
  const t = await openBrowser({ folder: build.folder });
  await t.firstDownload();
  await t.signIn();
  await t.installed();
  const title = () => t.page.title();
  await build.publish('Next');
  await t.run((app) => app.core.update.updateApp());
  await t.sees('New version ready');
  await t.isAccessible();
  expect(await title()).toBe('Tolka');
  await t.tap('restart');
  await t.tap('yes');
  await expect.poll(title, patiently).toBe('Next');
  await t.key('login').waitFor();

  // Who only closes the app finds the next one as well.
  await build.publish('Third');
  await t.run((app) => app.core.update.updateApp());
  await t.signIn();
  await t.sees('New version ready');
  await t.kill();
  await t.key('login').waitFor();
  expect(await title()).toBe('Third');
});
