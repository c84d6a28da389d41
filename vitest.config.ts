import type { Plugin } from 'vite';
import { defineConfig } from 'vitest/config';

/** Tests that draw get a document; all others start without waiting for one. */
const documentForViews: Plugin = {
  name: 'document-for-views',
  transform: (code, id) =>
    /node_modules\/(@lit|lit)/.test(id) ? `import '/tests/document.ts';\n${code}` : undefined,
};

export default defineConfig({
  test: {
    projects: [
      {
        plugins: [documentForViews],
        // lit has another build for servers, which cannot draw.
        resolve: { conditions: ['browser', 'module', 'production'] },
        test: {
          name: 'unit',
          include: ['src/**/*.test.ts', 'sandbox/**/*.test.ts', 'tests/*.test.ts'],
          server: { deps: { inline: [/node_modules\/(@lit|lit)/] } },
          // The test files of a process share its modules, so that each starts in milliseconds. What a test may change
          // therefore belongs to its App, not to a module.
          isolate: false,
        },
      },
      {
        test: {
          name: 'browser',
          include: ['tests/browser/*.test.ts'],
          globalSetup: 'tests/browser/build.ts',
          testTimeout: 180_000,
        },
      },
    ],
  },
});
