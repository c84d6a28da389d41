/** What a supervisor has allowed for an order counts on when it is changed later: for as much as was saved of it. */
import type { Transaction } from '../../../data/database/Transaction.ts';
import { sql } from '../../../data/sql.ts';
import type { ACReason, ACTransaction } from '../../../data/tables/accessCards.ts';
import type { Approval } from '../../../ui/access-card/Approvals.ts';
import { discountFigures, voucherDiscount } from '../../model/entries/discountRules.ts';
import { lineFigures } from '../../model/entries/lineEntry.ts';
import { type PartEntries, untouched } from '../../model/lines.ts';
import { PRICES, startPrices } from '../../model/unitPrices.ts';
import type { InvoiceController } from '../InvoiceController.ts';

type Allowed = ACTransaction & Pick<ACReason, 'ACUserID' | 'IsOnline'>;

const ALLOWED = sql<Allowed, [type: number, number: string]>`
  SELECT DISTINCT o.*, r.ACUserID, r.IsOnline FROM bfruACReason r JOIN bfrdACTransaction o ON o.ACTransID = r.ACTransID
  WHERE r.ACReasonTransType = ? AND r.ACReasonTransNumber = ? AND r.IsUsingAC = 1`;

export const readAllowed = (tx: Transaction, type: number, number: string): Promise<Allowed[]> =>
  tx.getData(ALLOWED, type, number);

/** What each of them changes on a line. */
const changed: Readonly<Record<string, readonly (keyof PartEntries)[]>> = {
  CHNGITMPRICE: PRICES,
  EXDITMPRCMINMAX: PRICES,
  CHNGITMDISCOUNT: ['ItemDiscountPer'],
  CHNGCSHDISCOUNT: ['CashDiscountPer'],
  CHNITMCHARGE: ['ExtrachargePer'],
  CHNITMTAX: ['ItemTaxPer'],
  BONUSQTY: ['BonusQty', 'ItemBonusCWQty'],
};

/** Once the order is filled again. */
export function recallApprovals(
  { app, asker: { approvals }, voucher }: InvoiceController,
  allowed: readonly Allowed[],
): void {
  const { CustomerID: ACCustomField3 } = voucher.terms;
  for (const one of allowed) {
    const approval = approvalOf(one);
    if (one.ACTransCode === 'CHNGINVDISCOUNT') {
      const { amount, rate } = voucherDiscount(voucher, 'Order');
      const covers = { ...discountFigures('Order', rate, false), ...discountFigures('Order', amount, true) };
      approvals.add(approval, undefined, { covers, ACCustomField3 });
    }
    const fields = changed[one.ACTransCode] ?? [];
    for (const line of voucher.filled) {
      const start = { ...untouched, ...startPrices(line, 'Order', voucher.terms) };
      if (fields.every((field) => line.Order[field] === start[field])) continue;
      const values = Object.fromEntries(fields.map((field) => [field, line.Order[field]]));
      const covers = lineFigures({ app, line, part: 'Order', voucher }, values);
      approvals.add(approval, line.ItemID, { covers, ACCustomField3 });
    }
  }
}

function approvalOf({ ACUserID, IsOnline, TransACKey, ...operation }: Allowed): Approval {
  return {
    IsUsingAC: 1,
    ACMessage: operation.ACTransCode,
    ACTransRecord: operation,
    ACCode: String(ACUserID ?? ''),
    ACRecord: { ACID: 0, ACBarcode: '' },
    UserID: ACUserID,
    IsOnline,
    ReasonList: [],
    CustomReason: '',
    isSaved: true,
  };
}
