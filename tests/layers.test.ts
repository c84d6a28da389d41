/*
 * These tests read the import lists of the app's modules and fail with one sentence for each
 * import that breaks a rule of the architecture. Folders get a height, and a module may load only
 * from its own height or below, with features kept apart from each other. The rest look closer at
 * the sales folders, at circles among the model's imports and at what the sandbox loads. Each
 * gathers its findings in a list and expects it to be empty, so one run shows them all.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { relative, resolve } from 'node:path';
import { expect, test } from 'vitest';
import { loadedWith, modules } from './modules.ts';

/**
 * Only a greater height is refused, so kit and data, both at 2, may load each other. A folder that
 * is not listed here counts as a feature.
 */
const SHARED_LAYERS: Record<string, number> = {
  base: 0,
  platform: 1,
  kit: 2,
  data: 2,
  core: 3,
  ui: 4,
  documents: 5,
};
const FEATURES = 6;

/** The layer's folder and height. The modules beside the folders put the app together and stand above all of them. */
function layerOf(file: string): { folder: string; height: number } {
  const [folder = '', inside] = file.split('/');
  // 'core/menu/menuEntries.ts' gives core and 3, 'sales/model/x.ts' gives sales and 6, and a bare
  // 'main.ts' has nothing inside and gets 7.
  return { folder, height: inside ? (SHARED_LAYERS[folder] ?? FEATURES) : FEATURES + 1 };
}

test('imports point one way: features → documents → ui → core → data and kit → platform → base', () => {
  const wrong: string[] = [];
  for (const { file, loads, loadsLater } of modules.values()) {
    const from = layerOf(file);
    for (const loaded of [...loads, ...loadsLater]) {
      const to = layerOf(loaded);
      if (to.height > from.height) {
        wrong.push(
          `${file} loads ${loaded}: ${from.folder} may not know it. Reach it through the App, or import its types only.`,
        );
      } else if (from.height === FEATURES && to.height === FEATURES && from.folder !== to.folder) {
        wrong.push(
          `${file} loads ${loaded}: open that feature's screen by its code, or reach it through the App.`,
        );
      }
    }
  }
  expect(wrong).toEqual([]);
});

/** What customers earn, and the voucher that they earn it with, are no part of its screens. */
test.each([
  ['sales/promotions/', ['sales/promotions/']],
  ['sales/model/', ['sales/promotions/', 'sales/model/']],
])('%s knows of the sales only %j', (folder, known) => {
  const wrong = [...modules.values()]
    .filter(({ file }) => file.startsWith(folder))
    .flatMap(({ file, names }) =>
      names
        .filter((name) => name.startsWith('sales/') && !known.some((place) => name.startsWith(place)))
        .map((name) => `${file} imports ${name}`),
    );
  expect(wrong).toEqual([]);
});

test('in sales/model/ types lie below what uses them: no imports run in a circle', () => {
  const known = [...modules.values()].filter(({ file }) => file.startsWith('sales/model/'));
  const left = new Map(known.map(({ file, names }) => [file, names]));
  // Whoever imports nothing that is left goes. What stays is a circle, or uses one.
  for (let before = 0; before !== left.size; ) {
    before = left.size;
    // Deleting from a Map while walking it is allowed in JavaScript. If a imports b and b imports
    // nothing, b goes and then a, in the next pass at the latest; a pass that removes nothing ends
    // the loop.
    for (const [file, names] of left) if (!names.some((name) => left.has(name))) left.delete(file);
  }
  expect([...left.keys()]).toEqual([]);
});

test('the practice company starts without Vite: nothing of the app that it loads is found by a glob', () => {
  const [src, sandbox] = ['../src', '../sandbox'].map((folder) => resolve(import.meta.dirname, folder));
  const wrong = readdirSync(sandbox!, { recursive: true, encoding: 'utf8' })
    .filter((file) => file.endsWith('.ts') && !file.endsWith('.test.ts'))
    .flatMap((file) => {
      const code = readFileSync(resolve(sandbox!, file), 'utf8');
      // Takes static imports of relative paths in single quotes, also those for side effects
      // alone, and skips `import type`, which is gone at run time.
      const loads = [...code.matchAll(/^import\s+(?!type\b)(?:[^'";]*?\sfrom\s+)?'(\.[^']+)'/gm)];
      return loads
        .map(([, name]) => relative(src!, resolve(sandbox!, file, '..', name!)))
        .filter((name) =>
          [...loadedWith(name)].some((one) => modules.get(one)!.code.includes('import.meta.glob')),
        )
        .map((name) => `sandbox/${file} loads ${name}`);
    });
  expect(wrong).toEqual([]);
});
