/** What a code is worth: that of a card, or a supervisor's answer to the request that is shown. */
import type { App } from '../../app.ts';
import { addDays } from '../../base/dates.ts';
import type { Approval, ApprovalDetails } from './approval.ts';
import { codeRules } from './codeRules.ts';
import { type ReadAnswer, readAnswer } from './codes.ts';
import { isEnough } from './parameters.ts';
import { getACPrivileges, getAccessCard } from './queries.ts';

/** What it has to be good for. */
interface Asked {
  ACTransID: number;
  /** What an answer has to repeat; empty where there are no codes. */
  challenge: string;
  details: ApprovalDetails;
}

/** Who allowed it, or why the code does not count. */
type Checked =
  | { ok: true; by: Pick<Approval, 'ACCode' | 'ACRecord' | 'UserID' | 'IsOnline'> }
  | { ok: false; message: string; params?: readonly unknown[] };

export async function checkCode(app: App, code: string, asked: Asked): Promise<Checked> {
  if (!code) return { ok: false, message: 'InvalidAC' };
  const { card, isAllowed } = await app.data.transaction(async (tx) => {
    const card = await getAccessCard(tx, code);
    return { card, isAllowed: card && (await getACPrivileges(tx, card.ACID, asked.ACTransID)) };
  });
  if (!card) return checkAnswer(app, code, asked);
  if (!isAllowed) return { ok: false, message: 'ACCardNotAllowed' };
  const { ACID, ACBarcode } = card;
  return { ok: true, by: { ACCode: code, ACRecord: { ACID, ACBarcode }, UserID: null, IsOnline: 0 } };
}

function checkAnswer(app: App, code: string, { ACTransID, challenge, details }: Asked): Checked {
  const answerOf = (day: Date): ReadAnswer | undefined => {
    const rules = codeRules(app, day);
    const answer = rules && readAnswer(rules, code);
    return challenge && answer?.challenge === challenge ? answer : undefined;
  };
  const today = app.core.getDate();
  const answer = answerOf(today);
  if (!answer) return { ok: false, message: answerOf(addDays(today, -1)) ? 'ACOfYesterday' : 'InvalidAC' };
  if (!isEnough(answer.values, ACTransID, details)) return { ok: false, message: 'InvalidAC' };
  const { userKey } = answer;
  const noCard = { ACID: 0, ACBarcode: '' };
  return { ok: true, by: { ACCode: userKey, ACRecord: noCard, UserID: Number(userKey), IsOnline: 1 } };
}
