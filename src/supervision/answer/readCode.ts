/**
 * What a request code says to a supervisor: which of her salesmen asks, for what, and up to where she may allow it. A code that
 * is read to her over the phone says little: its limits are fixed whole numbers. Of a request that came over the network more is
 * known, and the company may have limits for the very item or amount.
 */
import type { App } from '../../app.ts';
import { addDays } from '../../base/dates.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import type { ACParameter, ACTransaction, SupervisorOwner } from '../../data/tables/accessCards.ts';
import { codeRules, readRequest } from '../../ui/access-card/approvalCodes.ts';
import { fixedLimits, onlineLimits, type ValueLimits } from '../../ui/access-card/approvalLimits.ts';
import { getAcItemDiscount, getOperation, getParameters, getSalesman, mayAllow } from './queries.ts';
import texts from './texts.ts';

export interface Asked {
  code: string;
  operation: ACTransaction;
  salesman: SupervisorOwner;
  /** What the answer repeats. */
  challenge: string;
  /** What the request is about, such as an item and its quantity. */
  values: readonly number[];
  parameters: readonly ACParameter[];
}

type Read = { ok: true; asked: Asked } | { ok: false; message: string };

export async function readCode(app: App, code: string): Promise<Read> {
  const today = app.core.getDate();
  const read = await readOn(app, code, today);
  if (read.ok || read.message === 'InvalidACPrivielge') return read;
  const yesterday = await readOn(app, code, addDays(today, -1));
  return yesterday.ok ? { ok: false, message: 'ACRequestOfYesterday' } : read;
}

async function readOn(app: App, code: string, day: Date): Promise<Read> {
  const rules = codeRules(app, day);
  if (!rules) return { ok: false, message: 'ACCodesNotSetUp' };
  const request = readRequest(rules, code);
  if (!request) return { ok: false, message: 'InvalidACTrans' };
  const { challenge, ownerKey, transKey, values } = request;
  return app.data.transaction(async (tx): Promise<Read> => {
    const operation = await getOperation(tx, transKey);
    if (!operation) return { ok: false, message: 'InvalidACTrans' };
    if (!(await mayAllow(tx, operation.ACTransID))) return { ok: false, message: 'InvalidACPrivielge' };
    const salesman = await getSalesman(tx, ownerKey);
    if (!salesman) return { ok: false, message: 'InvalidSupervisorOwner' };
    const parameters = await getParameters(tx, operation.ACTransID);
    return { ok: true, asked: { code, operation, salesman, challenge, values, parameters } };
  });
}

// Up to where she may allow it ----------------------------------------------------------------------------------------

/** One value up to which something is allowed: what may be allowed, and what the supervisor does allow. */
export interface Parameter {
  record: ACParameter;
  limits: ValueLimits;
  /** What she allows; nothing until she has thought of it. */
  value: number | null;
}

export interface LimitRules {
  /** The limits of a value; nothing when there should be some and nobody knows them. */
  limitsOf(app: App, parameter: ACParameter, values: readonly number[]): Promise<ValueLimits | undefined>;
  /** The value that is proposed, unless the salesman needs a certain one. */
  propose(limits: ValueLimits): number | undefined;
}

/** For codes that are read to her over the phone. */
export const limitsByPhone: LimitRules = {
  limitsOf: async (_app, parameter) => fixedLimits(parameter),
  propose: ({ min }) => min,
};

/** For requests that came over the network. */
export const limitsOnline: LimitRules = { limitsOf: limitsAtHand, propose: ({ max }) => max };

async function limitsAtHand(
  app: App,
  parameter: ACParameter,
  values: readonly number[],
): Promise<ValueLimits | undefined> {
  const { moneyRound } = app.utils;
  const { ACParameterCode, ACParameterOnline } = parameter;
  if (!ACParameterOnline) return onlineLimits(parameter, moneyRound);
  if (ACParameterCode === 'ItemDiscount') {
    return onlineLimits(parameter, moneyRound, await itemDiscount(app, values));
  }
  const found = await getAcParameterOnline(app, parameter, values);
  if (found === 'unreached') return onlineLimits(parameter, moneyRound);
  return found && onlineLimits(parameter, moneyRound, found);
}

interface FoundLimits {
  MinValue: number;
  MaxValue: number;
}

/** The limits for the discount of an item. It has a ceiling only with `EnableUserDefineClassDiscount` 3 and 4. */
async function itemDiscount(
  { data, tolka }: App,
  [item, quantity = 1]: readonly number[],
): Promise<FoundLimits> {
  const hasCeiling = [3, 4].includes(tolka.getSetting('EnableUserDefineClassDiscount', 0));
  const highest =
    hasCeiling && item !== undefined ? await data.transaction((tx) => getAcItemDiscount(tx, item)) : 0;
  return { MinValue: 0, MaxValue: highest * quantity };
}

/** Asks the company for the limits of the matter at hand. Without a network its usual ones hold. */
async function getAcParameterOnline(
  { sync }: App,
  { ACParameterCode }: ACParameter,
  values: readonly number[],
): Promise<FoundLimits | 'unreached' | undefined> {
  const [ACParameter1, ACParameter2, ACParameter3, ACParameter4] = values;
  const outcome = await sync.request<{ data?: FoundLimits[] }>(
    'GetACParameters',
    { ACParameterCode, ACParameter1, ACParameter2, ACParameter3, ACParameter4 },
    { silent: true, timeout: 5000 },
  );
  if (outcome.ok) return outcome.reply.data?.[0];
  return outcome.reason === 'noConnection' ? 'unreached' : undefined;
}

/** Limits as she reads them: "1 to 500", "up to 500" or "from 1". */
export function rangeText(screen: ScreenController, { isDecimal, min, max }: ValueLimits): string {
  const written = (value: number) =>
    isDecimal ? screen.utils.moneyText(value) : screen.utils.numberText(value, 0);
  if (!max) return screen.text(texts.from, written(min ?? 0));
  return min ? screen.text(texts.range, written(min), written(max)) : screen.text(texts.upTo, written(max));
}
