import { sql } from '../../../src/data/sql.ts';
import { documentKind } from '../documentKind.ts';

const VOUCHERS = sql<{ VouTypeID: number; VouNumber: string }>`
  SELECT InvoiceType AS VouTypeID, InvoiceNumber AS VouNumber FROM bfruInvoiceHeader WHERE InvoiceStatusID = 'A'
  UNION ALL SELECT ReturnType, ReturnNumber FROM bfruReturnHeader WHERE ReturnStatusID = 'A'
  UNION ALL SELECT OrderType, OrderNumber FROM bfruOrderHeader WHERE OrderStatusID = 'A'`;

/** Something may be in the way of it, or the company may not answer. Nothing has changed then. */
const REFUSED = /Refused: (?!CheckData)/;

/** So many documents are saved at once, at most, or take back what they have passed on. */
export const CANCELLED_TOGETHER = 7;

/** An earlier voucher is cancelled, whatever the company has heard of it. */
export default documentKind(
  async (app, random) => {
    const voucher = random.pick(await app.data.transaction((tx) => tx.getData(VOUCHERS)));
    if (!voucher) return;
    await app.sales.cancelVoucher(voucher).catch((error) => {
      if (!REFUSED.test(String(error))) throw error;
    });
  },
  undefined,
  { changesEarlier: CANCELLED_TOGETHER },
);
