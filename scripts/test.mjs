/** `npm test`: every check of the project in order, up to the first that fails. */
import { spawnSync } from 'node:child_process';
import { existsSync, mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { findChromium, installChromium, missingChromium } from './browsers.mjs';
import { build, install, root } from './prepare.mjs';

const results = mkdtempSync(join(tmpdir(), 'test-results-'));
let passed = 0;
let failed = 0;

/** @param {string} tool a program of an installed package @param {string[]} args */
function run(tool, ...args) {
  const program = join(root, 'node_modules', tool);
  if (spawnSync(process.execPath, [program, ...args], { cwd: root, stdio: 'inherit' }).status !== 0) {
    throw new Error('see above');
  }
}

/** @param {string} projects by their names in vitest.config.ts */
function vitest(projects) {
  const report = join(results, 'report.json');
  rmSync(report, { force: true });
  try {
    run(
      'vitest/vitest.mjs',
      'run',
      '--project',
      projects,
      '--reporter=default',
      '--reporter=json',
      `--outputFile=${report}`,
    );
  } finally {
    // A run that broke down has left no report.
    if (existsSync(report)) {
      const { numPassedTests, numFailedTests } = JSON.parse(readFileSync(report, 'utf8'));
      passed += numPassedTests;
      failed += numFailedTests;
    }
  }
}

/** @type {[name: string, check: () => void][]} */
const stages = [
  ['Type check', () => run('typescript/bin/tsc', '--noEmit')],
  ['Lint and format', () => run('@biomejs/biome/bin/biome', 'check', '--error-on-warnings')],
  ['Unit tests', () => vitest('unit*')],
  ['Build', build],
  [
    'Browser tests',
    () => {
      installChromium();
      if (!findChromium()) throw new Error(missingChromium);
      vitest('browser');
    },
  ],
];

install();
for (const [name, check] of stages) {
  console.log(`\n== ${name}`);
  try {
    check();
  } catch (error) {
    console.error(`\n${name} failed: ${error instanceof Error ? error.message : error}`);
    // A check that is no test, or a run that broke down, counts as one failure.
    failed ||= 1;
    break;
  }
}
rmSync(results, { recursive: true });
console.log(`\n${passed} passed, ${failed} failed`);
process.exitCode = failed ? 1 : 0;
