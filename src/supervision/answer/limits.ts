/**
 * Up to where she may allow what she is asked for. A code over the phone says little: its limits are fixed whole numbers. Of
 * an online request more is known, and the company may have limits for the very item or amount.
 */
import type { App } from '../../app.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import type { ACParameter } from '../../data/tables/accessCards.ts';
import { fixedLimits, type Limits, onlineLimits } from '../../ui/access-card/parameters.ts';
import { getAcItemDiscount } from './queries.ts';
import texts from './texts.ts';

/** What may be allowed of one parameter, and what she does allow. */
export interface Parameter {
  record: ACParameter;
  limits: Limits;
  /** None until she has thought of one. */
  value: number | null;
}

export interface LimitRules {
  /** Nothing when there should be some and nobody knows them. */
  limitsOf(app: App, parameter: ACParameter, values: readonly number[]): Promise<Limits | undefined>;
  /** What is proposed, unless he needs a certain value. */
  propose(limits: Limits): number | undefined;
}

export const fixed: LimitRules = {
  limitsOf: async (_app, parameter) => fixedLimits(parameter),
  propose: ({ min }) => min,
};

export const atHand: LimitRules = { limitsOf: limitsAtHand, propose: ({ max }) => max };

async function limitsAtHand(
  app: App,
  parameter: ACParameter,
  values: readonly number[],
): Promise<Limits | undefined> {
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

/** Only with `EnableUserDefineClassDiscount` 3 and 4 discounts of items have a ceiling. */
async function itemDiscount(
  { data, tolka }: App,
  [item, quantity = 1]: readonly number[],
): Promise<FoundLimits> {
  const hasCeiling = [3, 4].includes(tolka.getSetting('EnableUserDefineClassDiscount', 0));
  const highest =
    hasCeiling && item !== undefined ? await data.transaction((tx) => getAcItemDiscount(tx, item)) : 0;
  return { MinValue: 0, MaxValue: highest * quantity };
}

/** Asks the company. Without a network its usual limits hold. */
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

/** As she reads it: "1 to 500", "up to 500" or "from 1". */
export function rangeText(screen: ScreenController, { isDecimal, min, max }: Limits): string {
  const written = (value: number) =>
    isDecimal ? screen.utils.moneyText(value) : screen.utils.numberText(value, 0);
  if (!max) return screen.text(texts.from, written(min ?? 0));
  return min ? screen.text(texts.range, written(min), written(max)) : screen.text(texts.upTo, written(max));
}
