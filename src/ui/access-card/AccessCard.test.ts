/*
 * Plays the approval dialog in a running test app: a question is asked through Approvals, the
 * dialog is worked by taps, typing and scans, and the answer is read from the object that asking
 * returned. The supervisor's codes are computed with the same functions that the dialog checks
 * them with, so no code is written down here. The later tests put two devices into one sandbox
 * company, where a request sent by one is listed and decided on the other. Clock and network are
 * moved by hand, since codes change with the day and requests are followed up in the background.
 */
import { expect, test } from 'vitest';
import { type Company, createCompany } from '../../../sandbox/company.ts';
import { practiceCard } from '../../../sandbox/demo/approvals.ts';
import { owners } from '../../../sandbox/demo/owners.ts';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import type { AccessCardController } from './AccessCardController.ts';
import type { ApprovalDetails } from './Approvals.ts';
import { Approvals } from './Approvals.ts';
import { codeRules, readRequest, writeAnswer } from './approvalCodes.ts';

/** Hour by hour: the next day begins in between. */
const A_DAY = 24 * 60 * 60 * 1000;

/**
 * The salesman's device. A company is passed only where another device has to share it.
 */
const start = (settings = {}, company?: Company) => startTestApp({ user: 'sami', settings, company });

/**
 * Waits until the question is put, not until it is answered: `answer` and `isDone` of the result
 * are read after later steps.
 */
const ask = (t: TestApp, operation: string, details: ApprovalDetails = {}) =>
  t.run(() => new Approvals(t.app).ask(operation, details));

/**
 * The cast hides that nothing may be open, so this is for the time between asking and closing.
 */
const dialogOf = (t: TestApp) => t.app.core.modalPanels[0] as AccessCardController;

/** What Huda answers to the request code that she hears: on her own device, with the rules of the day. */
function answerTo(t: TestApp, code = dialogOf(t).Code!, value?: number): string {
  // The `!` marks fail the test where the company has no codes or the request cannot be read.
  const rules = codeRules(t.app)!;
  const { challenge } = readRequest(rules, code)!;
  const values = value === undefined ? [] : [{ value, isDecimal: true }];
  // The key 103 comes back in the approval twice: as the text ACCode '103' and as the number
  // UserID 103.
  return writeAnswer(rules, { userKey: 103, challenge, values })!;
}

/**
 * Taps the keys of the keypad one by one, so it fits codes of digits only, and only while the
 * keypad is shown.
 */
async function typeDigits(t: TestApp, code: string): Promise<void> {
  for (const digit of code) await t.tap(digit);
}

// The question is about 150. An answer that is good for 149.5 repeats the right digits and is
// still refused as InvalidAC; one for 150 is enough.
test('a supervisor allows it over the phone, up to an amount', async () => {
  const t = await start();
  const asked = await ask(t, 'EXDCUSTCREDIT', { ACCustomField8: 150 });
  // The code is shown in groups, so the spaces are taken out before comparing.
  expect(t.shown().replaceAll(' ', '')).toContain(dialogOf(t).Code);

  await typeDigits(t, answerTo(t, undefined, 149.5));
  await t.tap('ok');
  expect(t.message()).toBe('InvalidAC');
  await t.tap('ok');
  // The code is read from the dialog anew here, because a refused try may have made it draw other
  // digits.
  await typeDigits(t, answerTo(t, undefined, 150)); // takes the place of the refused one
  await t.tap('ok');
  expect(asked.answer).toMatchObject({
    ACTransRecord: { ACTransCode: 'EXDCUSTCREDIT' },
    ACCode: '103',
    UserID: 103,
    IsOnline: 1,
  });
});

// Ten openings have to show ten different codes. The restart comes after the fifth, so what was
// used before has to be remembered beyond the life of the app.
test('who opens the question again and again does not come to one that an earlier answer fits', async () => {
  const t = await start({ ACRandLength: 1 });
  const codes = new Set<string | undefined>();
  for (let times = 0; times < 10; times++) {
    await ask(t, 'BRKVISITSEQ');
    codes.add(dialogOf(t).Code);
    await t.tap('cancel');
    if (times === 4) await t.restart();
  }
  expect(codes.size).toBe(10);
});

test("yesterday's answer is told to be of yesterday; the code that is shown is always of today", async () => {
  const t = await start();
  await ask(t, 'BRKVISITSEQ');
  const { Code } = dialogOf(t);
  const answer = answerTo(t);
  await t.wait(A_DAY);
  // The digits to repeat were drawn once, but the code is written with the rules of the current
  // day, so it changes at midnight while the dialog stays open.
  expect(dialogOf(t).Code).not.toBe(Code);
  // Typed the way it is read out, with a space after every three characters: 1234567 would become
  // '123 456 7'. The entry has to cope with that.
  await t.type('AcCodeValue', answer.replace(/(...)/g, '$1 '));
  await t.tap('ok');
  expect(t.message()).toBe('ACOfYesterday');
  await t.tap('ok');
  await t.type('AcCodeValue', answerTo(t));
  await t.tap('ok');
  expect(t.app.core.getActiveModal()).toBeUndefined();
});

test('a card is scanned; what it does not cover it does not allow', async () => {
  const t = await start();
  const asked = await ask(t, 'BRKGPS');
  // A scan confirms at once, without a tap on ok. The card is accepted here, and only the missing
  // reason keeps the dialog open.
  await t.scan(practiceCard);
  expect(t.message()).toBe('ChooseReason');
  await t.tap('ok');
  await t.tap(`reason_${dialogOf(t).reasons.rows[1]!.ReasonUseACID}`);
  // The scanned code is still in the entry, so the card need not be scanned again.
  await t.tap('ok');
  expect(asked.answer).toMatchObject({
    ACCode: practiceCard,
    ACRecord: { ACID: 1 },
    UserID: null,
    IsOnline: 0,
    ReasonList: [{ ReasonUseACDescLan1: 'The position of the shop is wrong' }],
  });

  // The same card is known but has no privilege for this operation, which gets a message of its
  // own instead of InvalidAC.
  await ask(t, 'EXDCUSTCREDIT');
  await t.scan(practiceCard);
  expect(t.message()).toBe('ACCardNotAllowed');
});

test('without the keys of the company there is no code, and none is accepted', async () => {
  const t = await start({ ACRandLength: undefined });
  await ask(t, 'BRKVISITSEQ');
  expect(dialogOf(t).Code).toBeUndefined();
  // The empty code is refused before any card is looked up. The others belong to no card, and no
  // digits were drawn that they could repeat.
  for (const code of ['', '0', '0000000']) {
    await t.type('AcCodeValue', code);
    await t.tap('ok');
    expect(t.message()).toBe('InvalidAC');
    await t.tap('ok');
  }
});

// Two devices ----------------------------------------------------------------------------------------------------------

interface Listed {
  OwnerID: number;
  ACRequestID: number;
  ACKeyCode: string;
  ACRequestStatusID: string;
  ACCustomField7: string;
}

/**
 * Starts the supervisor's device and the salesman's in the same company, so that what one sends
 * reaches the other. `decide` answers as she would, `states` tells how his requests stand, newest
 * first.
 */
async function withSupervisor(settings = {}) {
  const company = createCompany();
  const huda = await startTestApp({
    user: 'huda',
    company,
    device: { identifier: 'her-device' },
  });
  const t = await start(settings, company);
  const listed = async (): Promise<Listed[]> => {
    const outcome = await huda.app.sync.request<{ data: Listed[] }>('GetAvailableRequestedACs');
    // His colleagues ask as well.
    return outcome.ok ? outcome.reply.data.filter(({ OwnerID }) => OwnerID === owners.salesman.OwnerID) : [];
  };
  const decide = async (acRequestStatusId: string) => {
    // The first in the list is his newest request; there has to be one, which the cast takes for
    // granted.
    const [{ ACKeyCode, ACRequestID }] = (await listed()) as [Listed];
    // The code comes from the request itself, as her app has no dialog open to read it from.
    const acKey = answerTo(huda, ACKeyCode);
    await huda.app.sync.request('UpdateSupervisorACRequest', {
      acRequestId: ACRequestID,
      acKey,
      acRequestStatusId,
    });
  };
  const states = async () => (await listed()).map(({ ACRequestStatusID }) => ACRequestStatusID);
  return { t, listed, decide, states };
}

test('the work goes on by itself when she has allowed it, also after a lost connection', async () => {
  const { t, listed, decide } = await withSupervisor({ OnlineACReasonFirst: 1, HHEntryReasonsMode: 1 });
  const asked = await ask(t, 'BRKGPS');
  await t.tap('request');
  // The setting holds the request back until a reason is chosen; nothing has been sent yet.
  expect(t.message()).toBe('OnlineACReasonFirst');
  await t.tap('ok');
  await t.tap(`reason_${dialogOf(t).reasons.rows[0]!.ReasonUseACID}`);
  await t.type('CustomReason', 'Next door now');
  await t.tap('request');
  // The chosen reason comes first and his own words follow on a new line.
  expect(await listed()).toMatchObject([
    { ACRequestStatusID: 'N', ACCustomField7: 'The shop has moved\nNext door now' },
  ]);

  // Only his device loses the network. She can decide meanwhile, and he learns of it after the
  // connection is back, without a tap.
  t.isOnline = false;
  await t.wait(60_000);
  await decide('A');
  expect(asked.isDone).toBe(false);
  t.isOnline = true;
  await t.wait(10_000);
  expect(asked.answer).toMatchObject({ UserID: 103, IsOnline: 1, CustomReason: 'Next door now' });
});

test('her no is told, and he may ask again', async () => {
  const { t, decide, states } = await withSupervisor();
  await ask(t, 'BRKVISITSEQ');
  await t.tap('request');
  await decide('R');
  await t.wait(10_000);
  expect(t.message()).toBe('RequestIsRejected');
  await t.tap('ok');
  await t.tap('request');
  // After her no, the same button sends a new request; the refused one keeps its state.
  expect(await states()).toEqual(['N', 'R']);
  // While a request is waiting, the button takes it back.
  await t.tap('request');
  expect(await states()).toEqual(['C', 'R']);
});

test.each<[string, (t: TestApp) => Promise<unknown>]>([
  ['with a typed code', async (t) => t.type('AcCodeValue', answerTo(t)).then(() => t.tap('ok'))],
  ['with a card', (t) => t.scan(practiceCard)],
  ['without an answer', (t) => t.tap('cancel')],
  [
    'without a network',
    async (t) => {
      t.isOnline = false;
      await t.tap('cancel');
      // Closed without a network, the request cannot be taken back at once. That has to be made up
      // for when the connection returns.
      await t.wait(120_000);
      t.isOnline = true;
      await t.wait(60_000);
    },
  ],
  [
    'with the app, and he asks for something else',
    async (t) => {
      await t.restart();
      await t.signIn('sami');
      await ask(t, 'BONUSQTY');
      await t.tap('request');
      await t.tap('cancel');
    },
  ],
])('nobody decides about a request whose dialog has closed %s', async (_how, close) => {
  // With this setting the request goes out as the dialog opens, so no tap on the button is needed.
  const { t, states } = await withSupervisor({ AllowSendACCodeRequest: 2 });
  await ask(t, 'BRKVISITSEQ');
  expect(await states()).toEqual(['N']);
  await close(t);
  // A set, because the last case leaves two requests behind, and both have to be taken back.
  expect(new Set(await states())).toEqual(new Set(['C']));
});

// Without `reasons` in the question they are asked for whatever the company says; 'ifWanted'
// follows its setting, and 'never' wins over it.
test.each<[reasons: ApprovalDetails['reasons'], companyWantsThem: 0 | 1, isAsked: boolean]>([
  [undefined, 0, true],
  ['ifWanted', 0, false],
  ['ifWanted', 1, true],
  ['never', 1, false],
])('a supervisor is told why: %s, where the company says %d', async (reasons, companyWantsThem, isAsked) => {
  const t = await start({ MustSelectCancelVouReason: companyWantsThem });
  const asked = await ask(t, 'BRKGPS', { reasons });
  await t.scan(practiceCard);
  expect(t.message()).toBe(isAsked ? 'ChooseReason' : undefined);
  // Where no reason is due, the scan alone has already closed the dialog with an answer.
  expect(asked.answer !== undefined).toBe(!isAsked);
});

test('reasons alone need no supervisor', async () => {
  const t = await start();
  const approvals = new Approvals(t.app);
  // Mode 4 lets him choose one reason only, which the two taps below run into.
  const asked = await t.run(() => approvals.askReasons('RTVREASON', { HHEntryReasonsMode: 4 }));
  const [first, second] = (t.app.core.getActiveModal() as unknown as AccessCardController).reasons.rows;
  await t.tap('ok');
  expect(t.message()).toBe('ChooseReason');
  await t.tap('ok');
  await t.tap(`reason_${first!.ReasonUseACID}`);
  await t.tap(`reason_${second!.ReasonUseACID}`);
  await t.tap('ok');
  expect(t.message()).toBe('OneReasonOnly');
  await t.tap('ok');
  // A second tap takes the reason away again, so the first one is left: 'Expired'.
  await t.tap(`reason_${second!.ReasonUseACID}`);
  await t.tap('ok');
  expect(asked.answer).toMatchObject({ IsUsingAC: 0, ReasonList: [{ ReasonUseACDescLan1: 'Expired' }] });
  // Choosing reasons is no approval, so none is kept for the operation.
  expect(approvals.get('RTVREASON')).toBeUndefined();
});
