/*
 * Plays wrong codes and wrong passwords through the running app and checks the waits that
 * WrongTries imposes. Each test goes on from the count its earlier steps have left, so the order
 * of the steps and the times between them decide every expected message. `t.wait` lets the app's
 * running time pass, which shortens a wait; `t.setClock` moves only the device's clock, which does
 * not.
 */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import type { AccessCardController } from '../../ui/access-card/AccessCardController.ts';
import { Approvals } from '../../ui/access-card/Approvals.ts';
import { codeRules, readRequest, writeAnswer } from '../../ui/access-card/approvalCodes.ts';

const SECOND = 1000;
const logged = (t: TestApp) =>
  t.rows(`SELECT HHLogCustomCharField1 AS kind, HHLogCustomCharField2 AS user, HHLogCustomIntField1 AS wrong
    FROM bfruHHUserLog WHERE HHActionID = 314 ORDER BY Id`);

/** The message that it leads to, with its first words. */
async function told(t: TestApp): Promise<string> {
  const text = t.shown();
  await t.tap('ok');
  return text;
}

test('who tries codes has to wait, longer each time, for a code that answers another one', async () => {
  const t = await startTestApp({ user: 'sami' });
  // Looked up at each call, since the restart below puts another dialog in the place of the first.
  const dialog = () => t.app.core.modalPanels[0] as AccessCardController;
  const ask = () => t.run(() => new Approvals(t.app).ask('BRKVISITSEQ'));
  const type = async (code: string) => {
    await t.type('AcCodeValue', code);
    await t.tap('ok');
    // The first `ok` sends the code, the one in `told` closes the message.
    return told(t);
  };
  // Answers the code that the dialog shows at this moment, in the name of user 103.
  const answer = () => {
    const rules = codeRules(t.app)!;
    const { challenge } = readRequest(rules, dialog().Code!)!;
    return writeAnswer(rules, { userKey: 103, challenge, values: [] })!;
  };
  await ask();
  const first = dialog().Code;
  // Made while the first code is still shown. The third wrong try replaces that code, so this
  // answer fits nothing later on.
  const late = answer();
  for (const code of ['1111111', '2222222']) expect(await type(code)).toContain('This code does not fit');
  expect(dialog().Code).toBe(first);
  expect(await type('3333333')).toContain('try again in 30 seconds');
  expect(dialog().Code).not.toBe(first);
  // Neither another clock nor a restart is any help, nor the right answer.
  t.setClock(new Date(Date.now() + 3600 * SECOND));
  await t.restart();
  await t.signIn('sami');
  const asked = await ask();
  // The check does not even run during a wait, so this try is not counted. Some of the 30 seconds
  // may have gone by, hence any number.
  expect(await type(answer())).toMatch(/try again in \d+ seconds/);

  await t.wait(30 * SECOND);
  // The fourth wrong one: 30 seconds doubled once.
  expect(await type(late)).toContain('try again in 1 minute');
  await t.wait(60 * SECOND);
  await t.type('AcCodeValue', answer());
  await t.tap('ok');
  expect(asked.answer).toMatchObject({ UserID: 103 });
  expect(await logged(t)).toEqual([3, 4].map((wrong) => ({ kind: 'approval', user: null, wrong })));

  // One right code makes up for nothing: time does.
  await ask();
  // The right code has put the count back to 4, not to 0. This is the fifth: 30 seconds doubled
  // twice.
  expect(await type('1111111')).toContain('try again in 2 minutes');
  // One wrong try is forgotten per hour, so five hours clear all five and the next is a first slip
  // again.
  await t.wait(5 * 3600 * SECOND);
  expect(await type('1111111')).toContain('This code does not fit');
});

test('who tries the passwords of a colleague keeps him from his work for five minutes at most', async () => {
  const t = await startTestApp();
  const enter = async (user: string, password: string) => {
    await t.tap('userName');
    await t.pick(user);
    await t.type('password', password);
    await t.tap('login');
  };
  for (let tries = 0; tries < 12; tries++) {
    await enter('Sami Haddad', '2222');
    await t.tap('ok');
    // Five minutes is the longest wait for a password, so each round is really checked. Each wrong
    // one starts the hour of forgetting anew, so none of the twelve is lost.
    await t.wait(300 * SECOND);
  }
  await enter('Sami Haddad', '2222');
  expect(await told(t)).toContain('try again in 5 minutes');
  expect((await logged(t)).at(-1)).toEqual({ kind: 'password', user: '1', wrong: 13 });
  // Passwords are counted per user, so she gets in while he still has to wait.
  await enter('Maya', '2222');
  expect(t.app.core.activePanel?.panelCode).toBe('tolka-home');
  await t.run(() => t.app.menu.onMenuLabelTap({ key: 'logoutButton' }));
  await t.wait(300 * SECOND);
  await enter('Sami Haddad', '1111');
  expect(t.app.core.activePanel?.panelCode).toBe('tolka-home');
});
