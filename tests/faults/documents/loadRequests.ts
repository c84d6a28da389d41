/*
 * Answers one waiting load request by accepting or rejecting each of its lines at random. The
 * decisions are first set on the lines in memory, then written together with the request in one
 * save.
 */
import { Decision, readRequestLines, readWaitingRequests } from '../../../src/stock/load-requests/queries.ts';
import { writeAnswer } from '../../../src/stock/load-requests/writeAnswer.ts';
import { documentKind } from '../documentKind.ts';

/** What a warehouse asks him to load is accepted or rejected, line by line. */
export default documentKind(async (app, random) => {
  const { lines, request } = await app.data.transaction(async (tx) => {
    const request = random.pick(await readWaitingRequests(tx));
    // Without a waiting request there are no lines to read, and the run ends below.
    return { request, lines: request ? await readRequestLines(app, tx, request) : [] };
  });
  if (!request) return;
  for (const line of lines) line.IsSelected = random.pick([Decision.accepted, Decision.rejected]);
  await app.tolka.saveDocument(async (tx, save) => {
    await writeAnswer(app, tx, save, { request, lines, vanStore: 7 });
    return true;
  });
});
