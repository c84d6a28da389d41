/** The log names what was changed on the lines of a document, and the card of whoever allowed it. */
import type { Approval } from '../../../../ui/access-card/approval.ts';
import { startPrices } from '../../items/startPrices.ts';
import { PRICES } from '../../items/unitPrices.ts';
import type { PricedPart } from '../../kinds.ts';
import { type PartEntries, untouched } from '../../partFields.ts';
import type { Voucher } from '../../Voucher.ts';
import type { CommitStep } from '../saveVoucher.ts';

/**
 * The first entry is the name of the method on app.action that logs the change, the second is the
 * operation under which an approval is looked up, and the rest are fields of the part. A
 * difference in one of these fields is enough for a line to count as changed.
 */
type Change = readonly [step: string, operation: string, ...fields: (keyof PartEntries)[]];

/**
 * Stands apart from the lists below because a free order is checked for this change alone.
 */
const bonus = ['onChangeBonusQty', 'BONUSQTY', 'BonusQty'] as const satisfies Change;
const rates = [
  ['onChangeClassDiscount', 'CHNGITMDISCOUNT', 'ItemDiscountPer'],
  ['onChangeCashDiscount', 'CHNGCSHDISCOUNT', 'CashDiscountPer'],
] as const satisfies Change[];
const tax = ['onChangeTax', 'CHNITMTAX', 'ItemTaxPer'] as const satisfies Change;

const changes = {
  return: [bonus, ['onChangeReturnItemPrice', 'CHNGITMPRICE', ...PRICES], ...rates, tax],
  order: [
    bonus,
    ['onChangeOrderItemPrice', 'CHNGITMPRICE', ...PRICES],
    ...rates,
    ['onChangeExtraCharge', 'CHNITMCHARGE', 'ExtrachargePer'],
    tax,
  ],
} as const satisfies Record<string, readonly Change[]>;

/** Returns are logged with the card itself, orders with the code that it gave. */
const allowedBy = {
  return: ({ ACRecord }: Approval) => ACRecord.ACBarcode,
  order: ({ ACCode }: Approval) => ACCode,
};

const logChanges: CommitStep = async (tx, save, { app, approvals, stamp, voucher }) => {
  for (const [role, part] of [['return', 'Return'] as const, ['order', 'Order'] as const]) {
    // An approval given for one of the items goes before one given for the operation as a whole,
    // and among the items the first in line order that has one decides. So one card is logged for
    // the whole change, even if its lines were allowed by different ones. Without an approval the
    // card is null and the change is still logged.
    const cardOf = (operation: string, items: readonly number[]): string | null => {
      const approval =
        items.map((ItemID) => approvals.get(operation, ItemID)).find(Boolean) ?? approvals.get(operation);
      return approval ? allowedBy[role](approval) : null;
    };
    const vou = stamp.numbers[role];
    if (!vou || (role === 'order' && !voucher.kind.logsChanges)) continue;
    // Of what costs nothing only the quantities are his.
    const isFree = role === 'order' && voucher.header.orderType === 'freeOrder';
    for (const [step, operation, ...fields] of isFree ? [bonus] : changes[role]) {
      const changed = changedLines(voucher, part, fields);
      if (changed.length === 0) continue;
      const card = cardOf(operation, changed);
      await save.demand(app.action[step](tx, card, vou.VouTypeID, vou.VouNumber, stamp.date));
    }
    const ordered = voucher.filled.map(({ ItemID }) => ItemID);
    // This looks at all filled lines, not just changed ones, and unlike the changes above it is
    // logged only when there is a card.
    const card = role === 'order' && cardOf('EXDWHQTY', ordered);
    if (card) await save.demand(app.action.onExeedWHQty(tx, card, vou.VouTypeID, vou.VouNumber, stamp.date));
  }
};
export default logChanges;

/**
 * Gives the ids of the filled lines whose part has a quantity and differs from its start. With a
 * start price of 10 and an entry of 9 the line counts, but with a TotalQty of 0 it does not.
 */
function changedLines(voucher: Voucher, part: PricedPart, fields: readonly (keyof PartEntries)[]): number[] {
  return voucher.filled
    .filter((line) => {
      const start = startPrices(line, part, voucher.terms);
      return (
        line[part].TotalQty > 0 &&
        fields.some((field) => line[part][field] !== (start[field] ?? untouched[field]))
      );
    })
    .map(({ ItemID }) => ItemID);
}
