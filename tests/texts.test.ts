/*
 * Searches the code of the modules as text for message keys, and compares where they are declared
 * with where they are named. The map of declared keys is built once, and both tests read it: one
 * looks for keys declared more than once, the other follows what each screen loads and collects
 * keys without a text there.
 */
import { expect, test } from 'vitest';
import { loadedWith, modules } from './modules.ts';

/** The message keys that each module gives texts to. */
const told = new Map(
  [...modules.values()].map(({ file, code }) => {
    // A table counts only if its call starts a line and its end does too. Keys are indented by one
    // or two spaces, so deeper lines are passed over.
    const tables = [...code.matchAll(/^messages\(\{(.*?)\}\);$/gms)].map((match) => match[1]!);
    return [
      file,
      tables.flatMap((table) => [...table.matchAll(/^ {1,2}'?([\w.]+)'?: /gm)].map((of) => of[1]!)),
    ];
  }),
);

const COMMENTS = /\/\*[\s\S]*?\*\/|\/\/.*/g;
/** Where code names a message. */
const NAMED =
  /\b(?:showMessage|showConfirmMessage|refuse|busy|getText|getFormatString|text|setMask|refuseField\('\w+', )\(?'(\w+)'|\bmessage(?:Code)?: '(\w+)'/g;

test('every message has one text', () => {
  const places = new Map<string, string[]>();
  for (const [file, keys] of told)
    for (const key of keys) places.set(key, [...(places.get(key) ?? []), file]);
  // A key declared twice in one file is found too, as its file is then listed twice.
  const twice = [...places].filter(([, files]) => files.length > 1);
  expect(twice, 'Keep one of them. What several features say belongs into src/core/messages/texts/.').toEqual(
    [],
  );
});

test('every message has its text wherever it is shown', () => {
  const atStart = loadedWith('main.ts');
  const screens = [...modules.keys()].filter((file) => /\/[a-z]+-\w+\.ts$/.test(file));
  const missing = new Set<string>();
  for (const screen of ['main.ts', ...screens]) {
    const loaded = loadedWith(screen);
    for (const file of loaded) {
      const { code, loadsLater } = modules.get(file)!;
      // A text may come with the start, with the screen, or with what this file itself loads
      // later.
      const known = [...atStart, ...loaded, ...loadsLater.flatMap((later) => [...loadedWith(later)])];
      const keys = new Set(known.flatMap((one) => told.get(one) ?? []));
      for (const [, called, named] of code.replace(COMMENTS, '').matchAll(NAMED)) {
        const key = called ?? named ?? '';
        if (!keys.has(key)) missing.add(`${file}: ${key}`);
      }
    }
  }
  expect(
    [...missing],
    'Declare them in the texts.ts of the feature, or of several features in src/core/messages/texts/.',
  ).toEqual([]);
});
