/*
 * Plays both ends of the phone call: `writeRequest` makes the code that a salesman would read out,
 * the generator screen answers it for the supervisor, and `readAnswer` reads that answer back.
 * Both ends take their rules from `rulesOf`, so a code and its answer fit only when made for the
 * same day. Further tests cover codes that get no answer, a company without keys, and an online
 * request that is decided on the screen.
 */
import { expect, test } from 'vitest';
import { createCompany } from '../../../sandbox/company.ts';
import { tableOf } from '../../../sandbox/data.ts';
import { codeKeys, operationOf } from '../../../sandbox/demo/approvals.ts';
import { startTestApp } from '../../../tests/app.ts';
import type { ACParameter } from '../../data/tables/accessCards.ts';
import { readAnswer, writeRequest } from '../../ui/access-card/approvalCodes.ts';
import type { AccessCardGeneratorController } from './supervisor-accesscardgenerator.ts';

/** Of the second of the month, as the clock of the tests has it. */
const rulesOf = (day: number) => ({ ...codeKeys, vector: [0, 1, day, codeKeys.key] });
const SAMI = 101;
const CREDIT = 31;
const { TransACKey: forOthers } = operationOf('ADDANDEDITSPAN');

/**
 * By itself this makes a code that is accepted. The changes are spread last, so a test can spoil a
 * single field, and day 1 instead of 2 gives yesterday's code.
 */
const codeOf = (changes: { ownerKey?: number; transKey?: number } = {}, day = 2) =>
  writeRequest(rulesOf(day), { ownerKey: SAMI, transKey: CREDIT, challenge: '0046', values: [], ...changes });

/**
 * The limit of 500 is set in the company's data before the app starts with it. `answer` reads the
 * generator anew at each call, so it follows what the taps have changed.
 */
async function openGenerator() {
  const company = createCompany();
  company.change((data) => {
    const [credit] = tableOf<ACParameter>(data, 'bfrdACParameter');
    if (credit) credit.ACParameterMaxVal = 500;
  });
  const t = await startTestApp({ user: 'huda', company });
  await t.open('supervisor-accesscardgenerator');
  const { generator } = t.app.core.activePanel as AccessCardGeneratorController;
  const answer = () => readAnswer(rulesOf(2), generator.answer ?? '');
  return { t, answer };
}

test('a code is answered for a value between its limits', async () => {
  const { answer, t } = await openGenerator();
  await t.keys(codeOf());
  await t.tap('generate');
  expect(t.shown()).toContain("Sami Haddad Exceed the customer's credit");
  expect(answer()).toEqual({ userKey: '103', challenge: '0046', values: '11' });

  const allow = async (value: string) => {
    await t.tap('ACParam1');
    for (const digit of value) await t.tap(digit);
    await t.tap('ok');
  };
  // 501 is just above the limit set in `openGenerator`. A refused value leaves the earlier answer
  // standing; then `ok` closes the message and `cancel` the entry of the number.
  for (const tooFar of ['0', '501']) {
    await allow(tooFar);
    expect([t.message(), answer()?.values]).toEqual(['InvalidACParam', '11']);
    await t.tap('ok');
    await t.tap('cancel');
  }
  await allow('150');
  // The allowed 150 stands in the answer behind a 3, as the 1 before it stood behind a 1.
  expect([t.message(), answer()?.values]).toEqual([undefined, '3150']);
  await t.tap('next');
  expect(answer()).toBeUndefined();
});

// Each code but the empty one differs from the accepted one in a single point, so the message
// shows which check has stopped it.
test.each([
  ['nothing', '', 'EnterACKey'],
  ['a part of a code', codeOf().slice(0, -1), 'InvalidACTrans'],
  ['an unknown operation', codeOf({ transKey: 999 }), 'InvalidACTrans'],
  ["another supervisor's salesman", codeOf({ ownerKey: 999 }), 'InvalidSupervisorOwner'],
  ['what only others may allow', codeOf({ transKey: forOthers }), 'InvalidACPrivielge'],
  ["yesterday's code", codeOf({}, 1), 'ACRequestOfYesterday'],
])('%s gets no answer', async (_what, code, message) => {
  const { answer, t } = await openGenerator();
  await t.type('acKey', code);
  await t.tap('generate');
  expect([t.message(), answer()]).toEqual([message, undefined]);
});

test('without the keys of the company no code can be read', async () => {
  // One missing setting is enough: the same code that is answered elsewhere is refused here.
  const t = await startTestApp({ user: 'huda', settings: { ACUserLength: undefined } });
  await t.open('supervisor-accesscardgenerator');
  await t.type('acKey', codeOf());
  await t.tap('generate');
  expect(t.message()).toBe('ACCodesNotSetUp');
});

test('opened for an online request it tells the company her decision', async () => {
  const { t } = await openGenerator();
  // The generator opened for typed codes goes first, as the screen is opened again below with a
  // request, without which its controller decides nothing.
  await t.run(() => t.app.core.removePanel());
  const outcome = await t.app.sync.request<{ data: { ACRequestID: number; ACKeyCode: string }[] }>(
    'GetAvailableRequestedACs',
  );
  const [request] = outcome.ok ? outcome.reply.data : [];
  await t.open('supervisor-accesscardgenerator', request!);
  await t.tap('confirm');
  await t.tap('yes');
  // The screen closes itself only once the decision has gone through, which brings the home screen
  // back.
  expect(t.app.core.activePanel?.panelCode).toBe('tolka-home');
  await t.open('supervisor-accesscardrequest');
  expect(t.shown()).toContain('Allowed 3');
});
