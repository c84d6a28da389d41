/** The log names what was changed on a return, and the card of whoever allowed it. */
import type { PartEntries } from '../../partFields.ts';
import { startPrices } from '../../startPrices.ts';
import type { CommitStep } from '../saveVoucher.ts';

/**
 * Each entry holds the method on app.action, the operation its approval is kept under, and the one
 * field that is compared.
 */
const changes = [
  ['onChangeBonusQty', 'BONUSQTY', 'BonusQty'],
  ['onChangeReturnItemPrice', 'CHNGITMPRICE', 'ItemPriceUnit1'],
  ['onChangeClassDiscount', 'CHNGITMDISCOUNT', 'ItemDiscountPer'],
  ['onChangeCashDiscount', 'CHNGCSHDISCOUNT', 'CashDiscountPer'],
  ['onChangeTax', 'CHNITMTAX', 'ItemTaxPer'],
] as const satisfies [string, string, keyof PartEntries][];

/**
 * Does nothing unless the save has made a return. Each kind of change is logged at most once,
 * however many lines it touches.
 */
const logChanges: CommitStep = async (tx, save, { app, approvals, stamp, voucher }) => {
  const vou = stamp.numbers.return;
  if (!vou) return;
  for (const [step, operation, field] of changes) {
    // A missing start value counts as 0, so an entered discount of 5 is a change and one of 0 is
    // not. Lines with nothing returned are left out.
    const changed = voucher.filled.filter(
      (line) =>
        line.Return[field] !== (startPrices(line, 'Return', voucher.terms)[field] ?? 0) &&
        line.ReturnTotalQty > 0,
    );
    if (changed.length === 0) continue;
    // An approval for one of the changed items goes before one for the operation as a whole.
    const approval =
      changed.map(({ ItemID }) => approvals.get(operation, ItemID)).find(Boolean) ?? approvals.get(operation);
    // Without an approval the change is logged with null for the card.
    const card = approval?.ACRecord.ACBarcode ?? null;
    await save.demand(app.action[step](tx, card, vou.VouTypeID, vou.VouNumber, stamp.date));
  }
};
export default logChanges;
