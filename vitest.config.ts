import { readdirSync, readFileSync } from 'node:fs';
import type { Plugin } from 'vite';
import { defineConfig, type TestProjectInlineConfiguration } from 'vitest/config';

const LIT = /node_modules\/(@lit|lit)/;

/**
 * In milliseconds. Limits end what hangs, and nothing else: a machine that is shared can stand still for minutes, and no test
 * may fail for that.
 */
const PATIENCE = 180_000;

/** Tests that draw get a document; all others start without waiting for one. */
const documentForViews: Plugin = {
  name: 'document-for-views',
  transform: (code, id) => (LIT.test(id) ? `import '/tests/document.ts';\n${code}` : undefined),
};

const unitTests = (test: TestProjectInlineConfiguration['test']): TestProjectInlineConfiguration => ({
  plugins: [documentForViews],
  // lit has another build for servers, which cannot draw.
  resolve: { conditions: ['browser', 'module', 'production'] },
  test: {
    server: { deps: { inline: [LIT] } },
    testTimeout: PATIENCE,
    hookTimeout: PATIENCE,
    expect: { poll: { timeout: PATIENCE } },
    ...test,
  },
});

/** Tests that replace modules, or look at all there are, get modules of their own. */
const alone = ['src', 'sandbox', 'tests']
  .flatMap((folder) =>
    readdirSync(folder, { recursive: true, encoding: 'utf8' }).map((file) => `${folder}/${file}`),
  )
  .filter((file) => file.endsWith('.test.ts') && !file.startsWith('tests/browser/'))
  .filter((file) => /\bvi\.(do)?[mM]ock\(|import\.meta\.glob/.test(readFileSync(file, 'utf8')));

export default defineConfig({
  test: {
    projects: [
      unitTests({
        name: 'unit',
        include: ['src/**/*.test.ts', 'sandbox/**/*.test.ts', 'tests/*.test.ts'],
        exclude: alone,
        // The test files of a process share its modules, so that each starts in milliseconds. What a test may change
        // therefore belongs to its App, not to a module.
        isolate: false,
      }),
      unitTests({ name: 'unit-alone', include: alone }),
      {
        test: {
          name: 'browser',
          include: ['tests/browser/*.test.ts'],
          globalSetup: 'tests/browser/build.ts',
          testTimeout: 5 * PATIENCE,
          hookTimeout: PATIENCE,
          expect: { poll: { timeout: PATIENCE } },
        },
      },
    ],
  },
});
