/** Whether the salesman may give something away on a line. The company decides, for all items and for each. */
import type { App } from '../../../app.ts';
import type { Objection } from '../asking.ts';
import type { PricedPart } from '../kinds.ts';
import type { Line } from '../lines.ts';
import { documentOf } from '../save/documents.ts';
import type { Entry } from './lineChecks.ts';

/** The values of `EnableUserDefineBonus`. */
const BonusMode = {
  free: 1,
  approved: 2,
  never: 3,
  /** As 2, but nothing is given of what is sold by weight. */
  approvedByPiece: 4,
};

/** Why nothing of the item can be given away, whoever approves. */
function whyNot({ tolka }: App, { AllowChangeBonus, IsCWItem }: Line): string | undefined {
  const mode = tolka.getSetting('EnableUserDefineBonus', BonusMode.free);
  if (mode === BonusMode.never || AllowChangeBonus === 0) return 'CantEditBouns';
  return mode === BonusMode.approvedByPiece && IsCWItem ? 'BonusNotAllowedForCWItems' : undefined;
}

export const canHaveBonus = (app: App, line: Line): boolean => whyNot(app, line) === undefined;

export const mayGiveBonus = ({ app, line }: Entry): Objection | undefined => {
  const message = whyNot(app, line);
  return message ? { message } : undefined;
};

export const isBonusApproved =
  (part: PricedPart) =>
  ({ app, value }: Entry): Objection | undefined => {
    const mode = app.tolka.getSetting('EnableUserDefineBonus', BonusMode.free);
    if (mode !== BonusMode.approved && mode !== BonusMode.approvedByPiece) return undefined;
    return {
      message: 'ReadACToChangeBonus',
      approval: 'BONUSQTY',
      countsFor: 'entry',
      document: documentOf[part],
      details: { ACCustomField8: value },
    };
  };
