import type { DocumentName } from '../../../src/core/product/posting.ts';
import { sql } from '../../../src/data/sql.ts';
import { SAVED } from '../../../src/payments/savedSale.ts';
import { documentKind } from '../documentKind.ts';

const VOUCHERS = sql<DocumentName>`SELECT VouTypeID, VouNumber FROM (${SAVED}) WHERE StatusID <> 'C'`;

/** Something may be in the way of it, or the company may not answer. Nothing has changed then. */
const REFUSED = /Refused: (?!CheckData)/;

/** So many documents are saved at once, at most, or take back what they have passed on. */
export const CANCELLED_TOGETHER = 7;

/** An earlier voucher is cancelled, whatever the company has heard of it. */
export default documentKind(
  async ({ data, sales }, random) => {
    const voucher = random.pick(await data.transaction((tx) => tx.getData(VOUCHERS)));
    if (!voucher) return;
    try {
      if (random.isOnceIn(2)) await sales.mayCancel(voucher);
      await sales.cancelVoucher(voucher);
    } catch (error) {
      if (!REFUSED.test(String(error))) throw error;
    }
  },
  undefined,
  { changesEarlier: CANCELLED_TOGETHER },
);
