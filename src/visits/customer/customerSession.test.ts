/*
 * Checks how the online session decides whether a visit opens. The first tests script the
 * connection, the service's replies and the user's answers, and look at the result of the visit;
 * the last one runs the whole app through an exit offline and a new visit online.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import type { Outcome } from '../../data/outcomes.ts';
import { startVisits } from './testVisits.ts';

const TAKEN = 'There is an open session';
const noConnection = { ok: false, reason: 'noConnection', message: 'InvalidConnection' } as const;

/** What the service answers, try after try; a text, or nothing while it cannot be reached. */
async function visitWith(CustomerSessionMode: number, replies: (string | undefined)[], answers: object) {
  const t = await startVisits({ CustomerSessionMode });
  Object.assign(t.answers, answers);
  const requests: URLSearchParams[] = [];
  t.app.sync.url = 'http://company.example';
  // Only looks at the next reply, while `fetch` below takes it away. With `[TAKEN, '{}']` the
  // first try is refused and the second succeeds; an empty list stays offline at every try.
  t.app.sync.connect = async () => (replies[0] === undefined ? noConnection : { ok: true }) as Outcome<never>;
  Object.assign(t.app.platform, {
    fetch: async (_: string, { body }: { body: URLSearchParams }) => {
      requests.push(body);
      return new Response(replies.shift());
    },
  });
  return { opened: await t.visit(), requests, steps: t.steps };
}

test('a company that keeps sessions knows of the visit before it opens', async () => {
  const { opened, requests } = await visitWith(2, ['{}'], {});
  expect(opened).toBe(true);
  // No position is known here, so the latitude goes out as an empty text.
  expect(Object.fromEntries(requests[0]!)).toMatchObject({
    CustomerID: '7',
    SessionStatusID: 'O',
    CustomerSessionMode: '2',
    OpenSessionLatitude: '',
    dbVersion: 'Tolka',
  });
});

// Button1 tries again, button2 goes on without a session, and anything else, even no answer, gives
// the visit up. Mode 3 is not among the online-only modes.
test.each([
  ['taken, then free', 2, [TAKEN, '{}'], { ActiveSessionMessage: { key: 'button1' } }, true],
  ['taken, and left alone', 2, [TAKEN], { ActiveSessionMessage: { key: 'cancel' } }, undefined],
  ['offline, and going on', 3, [], { InvalidConnectionMessage: { key: 'button2' } }, true],
  ['offline, turned away', 3, [], { InvalidConnectionMessage: { key: 'cancel' } }, undefined],
  ['offline, without an answer', 3, [], {}, undefined],
])('%s', async (_, mode, replies, answers, expected) => {
  expect((await visitWith(mode, replies, answers)).opened).toBe(expected);
});

test('a visit that ended without a network does not keep the next one out', async () => {
  const t = await startTestApp({ user: 'sami', settings: { CustomerSessionMode: 2 } });
  await t.visitCustomer();
  t.isOnline = false;
  await t.run(() => t.app.customer.exitCustomer());
  // Says yes to whatever the exit asks, at most three times, so that an unexpected question cannot
  // loop forever.
  for (let taps = 0; taps < 3 && t.message(); taps++) await t.tap('yes');
  expect(await t.rows('SELECT SessionCloseModeID FROM bfruCustomerCloseSession')).toEqual([
    { SessionCloseModeID: 1 },
  ]);
  // Whatever tries to send it meanwhile puts it into a batch.
  await t.run(() => t.app.sync.fullUpload());
  t.isOnline = true;
  // Opening a session first sends the closings that wait, which is why the table is empty
  // afterwards.
  await t.visitCustomer();
  expect(t.app.core.getIntSetting('VisitCustomerID', 0)).toBeGreaterThan(0);
  expect(await t.rows('SELECT * FROM bfruCustomerCloseSession')).toEqual([]);
});
