import { readdirSync, readFileSync } from 'node:fs';
import { relative, resolve } from 'node:path';
import { expect, test } from 'vitest';

const SHARED_LAYERS: Record<string, number> = { platform: 0, kit: 1, data: 1, core: 2, ui: 3 };
const FEATURES = 4;
const src = resolve(import.meta.dirname, '../src');

/** The layer's folder and height. The modules beside the folders put the app together and stand above all of them. */
function layerOf(file: string): { folder: string; height: number } {
  const [folder = '', inside] = relative(src, file).split('/');
  return { folder, height: inside ? (SHARED_LAYERS[folder] ?? FEATURES) : FEATURES + 1 };
}

/** Modules that are loaded along with this one; imports of types vanish. */
function loadedBy(code: string): string[] {
  const statements = code.matchAll(/^(?:import|export)\s+(?!type\b)(?:[^'";]*?\sfrom\s+)?'(\.[^']+)'/gm);
  const lazy = code.matchAll(/await import\('(\.[^']+)'\)/g);
  return [...statements, ...lazy].map((match) => match[1]!);
}

test('imports point one way: features → ui → core → data and kit → platform', () => {
  const wrong: string[] = [];
  const files = readdirSync(src, { recursive: true, encoding: 'utf8' }).map((name) => resolve(src, name));
  for (const file of files.filter((name) => name.endsWith('.ts') && !name.endsWith('.test.ts'))) {
    const from = layerOf(file);
    for (const path of loadedBy(readFileSync(file, 'utf8'))) {
      const to = layerOf(resolve(file, '..', path));
      const line = `${relative(src, file)} loads ${path}`;
      if (to.height > from.height) {
        wrong.push(`${line}: ${from.folder} may not know ${to.folder}. Reach it through the App, or import its types only.`);
      } else if (from.height === FEATURES && to.height === FEATURES && from.folder !== to.folder) {
        wrong.push(`${line}: open the other feature's screen by its code, or reach it through the App.`);
      }
    }
  }
  expect(wrong).toEqual([]);
});
