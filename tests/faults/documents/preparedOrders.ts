import { Answer, answerOrder } from '../../../src/stock/prepared/answerOrder.ts';
import { readPreparedLines, readWaitingOrders } from '../../../src/stock/prepared/queries.ts';
import { documentKind } from '../documentKind.ts';

/** What a warehouse has prepared is taken, or goes back. Either way it waits no more. */
export default documentKind(async (app, random) => {
  const status = random.pick([Answer.taken, Answer.taken, Answer.sentBack]);
  const { lines, order } = await app.data.transaction(async (tx) => {
    const order = random.pick(await readWaitingOrders(app, tx));
    return { order, lines: order ? await readPreparedLines(app, tx, order) : [] };
  });
  if (!order) return;
  await app.tolka.saveDocument(async (tx, save) => {
    await answerOrder(app, tx, save, order, { lines, status });
    return true;
  });
});
