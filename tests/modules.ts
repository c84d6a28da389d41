/** The app's modules and what each of them loads, read from their text: for tests that look at all there is. */
import { readdirSync, readFileSync } from 'node:fs';
import { dirname, relative, resolve } from 'node:path';

const src = resolve(import.meta.dirname, '../src');
/** Tests, and the helpers that some of them share, such as `testVisits.ts`. */
const FOR_TESTS = /\.test\.ts$|\/test[A-Z]\w*\.ts$/;

export interface Module {
  /** Its path below src/. */
  file: string;
  code: string;
  /** What is loaded along with it; imports of types vanish. */
  loads: string[];
  /** What it loads when it needs it. */
  loadsLater: string[];
  /** All that it imports from, if only a type. */
  names: string[];
}

const files = readdirSync(src, { recursive: true, encoding: 'utf8' }).filter(
  (file) => file.endsWith('.ts') && !FOR_TESTS.test(file),
);

/** The modules of a folder that are loaded at once, such as `import.meta.glob('./texts/*.ts', { eager: true })`. */
function foldersOf(file: string, code: string): string[] {
  const eager = code.matchAll(/import\.meta\.glob(?:<.*>)?\(\[?'(\.[^']*)\/\*\.ts'.*eager: true/g);
  const folders = [...eager].map((match) => relative(src, resolve(src, file, '..', match[1]!)));
  return files.filter((one) => one !== file && folders.includes(dirname(one)));
}

export const modules: ReadonlyMap<string, Module> = new Map(
  files.map((file) => {
    const code = readFileSync(resolve(src, file), 'utf8');
    const find = (imports: RegExp) =>
      [...code.matchAll(imports)].map((match) => relative(src, resolve(src, file, '..', match[1]!)));
    const loads = find(/^(?:import|export)\s+(?!type\b)(?:[^'";]*?\sfrom\s+)?'(\.[^']+)'/gm);
    loads.push(...foldersOf(file, code));
    const loadsLater = find(/\bimport\('(\.[^']+)'\)/g);
    return [file, { file, code, loads, loadsLater, names: find(/\sfrom\s+'(\.[^']+)'/g) }];
  }),
);

/** The modules that are there once this one has been loaded. */
export function loadedWith(file: string, found = new Set<string>()): Set<string> {
  const module = modules.get(file);
  if (!module || found.has(file)) return found;
  found.add(file);
  for (const loaded of module.loads) loadedWith(loaded, found);
  return found;
}
