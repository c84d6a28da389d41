/** Whether the salesman may give something away on a line. The company decides, for all items and for each. */
import type { App } from '../../../app.ts';
import type { Objection } from '../asking.ts';
import type { PricedPart } from '../kinds.ts';
import type { Line } from '../lines.ts';
import type { DocumentRole } from '../save/documents.ts';
import type { Entry } from './lineChecks.ts';

/** The values of `EnableUserDefineBonus`. */
const BonusMode = {
  free: 1,
  approved: 2,
  never: 3,
  /** As 2, but nothing is given of what is sold by weight. */
  approvedByPiece: 4,
};

const documents: Record<PricedPart, DocumentRole> = { Invoice: 'invoice', Return: 'return', Order: 'order' };

/** Whether there is anything to ask for. */
export const canHaveBonus = ({ tolka }: App, { AllowChangeBonus, IsCWItem }: Line): boolean => {
  const mode = tolka.getSetting('EnableUserDefineBonus', BonusMode.free);
  return (
    mode !== BonusMode.never && AllowChangeBonus !== 0 && !(mode === BonusMode.approvedByPiece && IsCWItem)
  );
};

export const mayGiveBonus =
  (part: PricedPart) =>
  ({ app, line, value }: Entry): Objection | undefined => {
    const mode = app.tolka.getSetting('EnableUserDefineBonus', BonusMode.free);
    if (mode === BonusMode.never || !line.AllowChangeBonus) return { message: 'CantEditBouns' };
    if (mode === BonusMode.free) return undefined;
    if (mode === BonusMode.approvedByPiece && line.IsCWItem) return { message: 'BonusNotAllowedForCWItems' };
    return {
      message: 'ReadACToChangeBonus',
      approval: 'BONUSQTY',
      countsFor: 'entry',
      document: documents[part],
      details: { ACCustomField8: value },
    };
  };
