/**
 * The built app and the practice company on one address: `npm start`, or `npx tsx sandbox/server.ts` after a build. With
 * `--large` the company has 5,000 items and 3,000 customers.
 */
import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { root } from '../scripts/prepare.mjs';
import { createCompany } from './company.ts';
import { journeyCodes } from './demo/settings.ts';
import { dayUploads, noonUpload } from './demo/synchronisation.ts';
import { hostOf, users } from './demo/users.ts';
import { dueWork } from './demo/visits.ts';
import { dayCodes } from './demo/workingDay.ts';
import { largeData } from './large.ts';
import { listen } from './listen.ts';
import { practice } from './practice.ts';
import { site } from './site.ts';

const port = Number(process.env.PORT ?? 4173);

const trial = { explains: true, hasPrinter: true };
/**
 * Each size has a file of its own, so the two do not mix.
 */
const company = process.argv.includes('--large')
  ? createCompany({ ...trial, file: join(root, '.practice/large.db'), data: largeData })
  : createCompany({ ...trial, file: join(root, '.practice/company.db') });
company.change((data) => {
  for (const { table, rows } of [noonUpload, dayUploads]) data.set(table.name, rows);
});
const { app } = company;

app.route('/practice', practice(company));
// The wildcard fits every GET path, so it comes after /practice. What site finds no file for, it
// passes on.
app.get('*', site(join(root, 'dist')));

const server = listen(company, port);
server.on('listening', () => {
  // A missing build brings only a note. Since site reads its files at each request, a later build
  // is served without a restart.
  if (!existsSync(join(root, 'dist/index.html')))
    console.log('There is no app in dist/ yet: `npm start` builds it.');
  console.log('\nEach of them has a device of his own, all in one browser. Sign in there:\n');
  // The first three columns are 18, 8 and 10 signs wide; longer texts are not cut, and push the
  // rest to the right.
  const row = (title: string, name: string, password: string, address: string) =>
    console.log(`  ${title.padEnd(18)}${name.padEnd(8)}${password.padEnd(10)}${address}`);
  row('Role', 'User', 'Password', 'Address');
  // Browsers keep storage apart by host and port, so users on different hosts can be signed in
  // side by side.
  for (const user of users) row(user.title, user.name, user.password, `http://${hostOf(user)}:${port}`);
  console.log(`\nWhat the company has received, and what may go wrong: http://localhost:${port}/practice`);
  console.log(
    `\nA journey starts with the code ${journeyCodes.start} and an odometer reading from 12,000 to 12,300, and ends with ${journeyCodes.end}.`,
    `A break starts with ${dayCodes.breakStart} and ends with ${dayCodes.breakEnd}.`,
  );
  console.log(
    'Huda allows what the others ask for, and Omar exchanges goods with Sami: open two side by side.',
  );
  console.log(
    `The last ${Object.keys(dueWork).length} customers of the route ask for some work before you leave them.\n`,
  );
});

server.on('error', (error: NodeJS.ErrnoException) => {
  // Anything but a taken port is thrown again, which ends the process with its stack trace.
  if (error.code !== 'EADDRINUSE') throw error;
  // The number proposed is just the next one, 4174 after 4173; whether that is free is not tested.
  console.error(`Port ${port} is taken. Choose another: PORT=${port + 1} npm start`);
  process.exit(1);
});
