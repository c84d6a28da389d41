/**
 * The built app and the practice company on one address: `npm start`, or `npx tsx sandbox/server.ts` after a build. With
 * `--large` the company has 5,000 items and 3,000 customers.
 */
import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { root } from '../scripts/prepare.mjs';
import { createCompany } from './company.ts';
import type { Role } from './demo/owners.ts';
import { journeyCodes } from './demo/settings.ts';
import { exitUpload, noonUpload } from './demo/synchronisation.ts';
import { users } from './demo/users.ts';
import { dueWork } from './demo/visits.ts';
import { dayCodes } from './demo/workingDay.ts';
import { largeData } from './large.ts';
import { listen } from './listen.ts';
import { practice } from './practice.ts';
import { site } from './site.ts';

const port = Number(process.env.PORT ?? 4173);

/** In one browser, each name of this machine is a device of its own. */
const SUPERVISOR_HOST = '127.0.0.1';
const COLLEAGUE_HOST = 'omar.localhost';
const roleAt = (host: string): Role =>
  ({ [SUPERVISOR_HOST]: 'supervisor' as const, [COLLEAGUE_HOST]: 'colleague' as const })[host] ?? 'salesman';

const trial = { explains: true, hasPrinter: true, roleAt };
const company = process.argv.includes('--large')
  ? createCompany({ ...trial, file: join(root, '.practice/large.db'), data: largeData })
  : createCompany({ ...trial, file: join(root, '.practice/company.db') });
company.change((data) => {
  for (const { table, rows } of [noonUpload, exitUpload]) data.set(table.name, rows);
});
const { app } = company;

app.route('/practice', practice(company));
app.get('*', site(join(root, 'dist')));

const server = listen(company, port);
server.on('listening', () => {
  if (!existsSync(join(root, 'dist/index.html')))
    console.log('There is no app in dist/ yet: `npm start` builds it.');
  console.log(`\nOpen http://localhost:${port} and sign in as one of these:\n`);
  const row = (title: string, name: string, password: string) =>
    console.log(`  ${title.padEnd(18)}${name.padEnd(11)}${password}`);
  row('Role', 'User', 'Password');
  for (const { title, name, password } of users) row(title, name, password);
  console.log(`\nWhat the company has received, and what may go wrong: http://localhost:${port}/practice`);
  console.log(
    `\nA journey starts with the code ${journeyCodes.start} and an odometer reading from 12,000 to 12,300, and ends with ${journeyCodes.end}.`,
    `A break starts with ${dayCodes.breakStart} and ends with ${dayCodes.breakEnd}.`,
  );
  console.log(
    `The supervisor has a device of her own at http://${SUPERVISOR_HOST}:${port}: there she allows what the others ask for.`,
  );
  console.log(
    `Omar, who exchanges goods with Sami, has his at http://${COLLEAGUE_HOST}:${port}: open both side by side.`,
  );
  console.log(
    `The last ${Object.keys(dueWork).length} customers of the route ask for some work before you leave them.\n`,
  );
});

server.on('error', (error: NodeJS.ErrnoException) => {
  if (error.code !== 'EADDRINUSE') throw error;
  console.error(`Port ${port} is taken. Choose another: PORT=${port + 1} npm start`);
  process.exit(1);
});
