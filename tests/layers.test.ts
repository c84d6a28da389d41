import { readdirSync, readFileSync } from 'node:fs';
import { relative, resolve } from 'node:path';
import { expect, test } from 'vitest';

const SHARED_LAYERS: Record<string, number> = { base: 0, platform: 1, kit: 2, data: 2, core: 3, ui: 4 };
const FEATURES = 5;

const src = resolve(import.meta.dirname, '../src');

/** The layer's folder and height. The modules beside the folders put the app together and stand above all of them. */
function layerOf(file: string): { folder: string; height: number } {
  const [folder = '', inside] = file.split('/');
  return { folder, height: inside ? (SHARED_LAYERS[folder] ?? FEATURES) : FEATURES + 1 };
}

/** Modules that are loaded along with this one; imports of types vanish. */
function loadedBy(code: string): string[] {
  const statements = code.matchAll(/^(?:import|export)\s+(?!type\b)(?:[^'";]*?\sfrom\s+)?'(\.[^']+)'/gm);
  const lazy = code.matchAll(/await import\('(\.[^']+)'\)/g);
  return [...statements, ...lazy].map((match) => match[1]!);
}

test('imports point one way: features → ui → core → data and kit → platform → base', () => {
  const wrong: string[] = [];
  const files = readdirSync(src, { recursive: true, encoding: 'utf8' });
  for (const file of files.filter((name) => name.endsWith('.ts') && !name.endsWith('.test.ts'))) {
    const from = layerOf(file);
    const paths = loadedBy(readFileSync(resolve(src, file), 'utf8'));
    const modules = paths.map((path) => relative(src, resolve(src, file, '..', path)));
    // What loads the practice company serves tests and is not part of the app.
    if (modules.some((loaded) => loaded.startsWith('..'))) continue;
    for (const loaded of modules) {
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
