import { cp, mkdtemp, readFile, rename, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join, relative } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { root } from '../../scripts/prepare.mjs';
import { openBrowser } from './browser.ts';

/** A build that can be replaced while the app is in use. */
async function copyOfBuild() {
  const folder = await mkdtemp(join(tmpdir(), 'tolka-'));
  onTestFinished(() => rm(folder, { recursive: true }));
  await cp(join(root, 'dist'), folder, { recursive: true });
  const edit = async (name: string, from: RegExp, to: string) => {
    const file = join(folder, name);
    const next = `${file}.next`;
    await writeFile(next, (await readFile(file, 'utf8')).replace(from, to));
    // The browser looks by itself as well, and never finds half a file.
    await rename(next, file);
  };
  return {
    folder: relative(root, folder),
    /** Takes a file away; the answer brings it back. */
    async lose(name: string): Promise<() => Promise<void>> {
      const file = join(folder, name);
      await rename(file, `${file}.lost`);
      return () => rename(`${file}.lost`, file);
    },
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
  /** A look joins one that the browser has begun itself, which may have been too early. */
  const findsNext = () =>
    expect
      .poll(async () => {
        await t.run((app) => app.core.update.updateApp());
        return t.page.getByText('New version ready').isVisible();
      })
      .toBe(true);
  const first = t.page;
  const second = await t.open();
  await t.sees('open in another window');
  t.page = first;
  await build.publish('Next');
  await findsNext();
  await t.isAccessible();
  expect(await title()).toBe('Tolka');
  await t.tap('restart');
  await t.tap('yes');
  await expect.poll(title).toBe('Next');
  await t.key('login').waitFor();

  // A window that was open all the time does not go on with the earlier version.
  t.page = second;
  expect(await title()).toBe('Tolka');
  await second.getByRole('button').click();
  await t.key('login').waitFor();
  expect(await title()).toBe('Next');
  await first.close();

  // Who only closes the app finds the next one as well.
  await build.publish('Third');
  await t.signIn();
  await findsNext();
  await t.kill();
  await t.key('login').waitFor();
  expect(await title()).toBe('Third');
});

test('an app that could not be stored at its first start says so, and is stored later', async () => {
  const build = await copyOfBuild();
  const bringBack = await build.lose('icon-512.png');
  const t = await openBrowser({ folder: build.folder });
  await t.firstDownload();
  await t.signIn();
  const looks = () => t.run((app) => app.core.activePanel!.refreshHome!());
  await expect
    .poll(async () => {
      await looks();
      return t.key('complete').isVisible();
    })
    .toBe(true);
  await t.isAccessible();
  await bringBack();
  await t.tap('complete');
  await t.installed();
  await t.offline();
  await t.kill();
  await t.key('login').waitFor();
});
