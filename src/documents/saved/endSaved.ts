/**
 * How documents end that have changed nothing but their customer's stamp: what was found in a shop, or asked for there.
 *
 *   cancel: { write: endSaved({ prefix: 'Pricing', stamp: '_LastPricingDate' }) },
 */
import { renewStamp } from '../../core/product/renewStamp.ts';
import type { customerStamps } from '../../data/tables/customerStamps.ts';
import { CANCELLED, type Cancelling } from './savedKind.ts';

interface Ended {
  /** Its header is `bfru…Header`, with `…Type`, `…Number`, `…StatusID` and `…Date`. */
  prefix: string;
  stamp?: keyof typeof customerStamps;
}

/** The company hears of it with the next upload. Stamp and log tell of the customer of the document, whoever is visited just now. */
export const endSaved =
  ({ prefix, stamp }: Ended): NonNullable<Cancelling['write']> =>
  async ({ action }, tx, save, document) => {
    const { CustomerID, VoucherDate, VoucherNumber, VoucherType, VoucherValue } = document;
    const table = `bfru${prefix}Header`;
    const pk = { [`${prefix}Type`]: VoucherType, [`${prefix}Number`]: VoucherNumber };
    await tx.updateData({ [table]: [{ pk, dt: { [`${prefix}StatusID`]: CANCELLED } }] });
    if (stamp) {
      // Whoever has corrected it in a later visit has done that visit's work: no document was made at the moment of that stamp.
      await tx.executeSql(
        `UPDATE bfrdCustomer SET ${stamp} = ?2 WHERE CustomerID = ?1 AND ${stamp} > ?2 AND ${stamp} >= _LastVisitDate
         AND NOT EXISTS (SELECT 1 FROM ${table} h WHERE h.CustomerID = ?1 AND h.${prefix}Date = ${stamp})`,
        [CustomerID, VoucherDate],
      );
      await renewStamp(tx, { prefix, stamp, table }, { CustomerID, DocumentDate: VoucherDate });
    }
    await save.demand(
      action.onCancelVoucher(tx, CustomerID, VoucherValue ?? 0, VoucherType, VoucherNumber, VoucherDate),
    );
  };
