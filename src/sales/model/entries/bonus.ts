/** Whether the salesman may give something away on a line. The company decides, for all items and for each. */
import type { App } from '../../../app.ts';
import { sumOf } from '../../../base/arrays.ts';
import type { PlacedQuantities } from '../../../documents/places.ts';
import type { Objection } from '../../../ui/asking/agree.ts';
import type { PricedPart } from '../kinds.ts';
import type { Line } from '../lines.ts';
import { documentOf } from '../save/voucherDocuments.ts';
import { lineFigures } from './approvalDetails.ts';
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

/** What is sold by weight is given in pieces as well. */
export const isBonusApproved =
  (part: PricedPart, field: 'BonusQty' | 'ItemBonusCWQty' = 'BonusQty') =>
  (entry: Entry & { place?: PlacedQuantities | undefined }): Objection | undefined => {
    const { app, line, place, value } = entry;
    const mode = app.tolka.getSetting('EnableUserDefineBonus', BonusMode.free);
    if (mode !== BonusMode.approved && mode !== BonusMode.approvedByPiece) return undefined;
    const elsewhere = place ? sumOf(line[part].places, (one) => one[field]) - place[field] : 0;
    return {
      message: 'ReadACToChangeBonus',
      approval: 'BONUSQTY',
      covers: lineFigures({ ...entry, part }, { [field]: value + elsewhere }, 0),
      document: documentOf[part],
      details: { ACCustomField8: value },
    };
  };
