/** What an invoice takes of its customer's discount balance: the company hears of it with the invoice. */
import { takenOfBalance } from '../../entries/discountCeilings.ts';
import type { RowsOf } from '../rows.ts';

const discountRows: RowsOf = (voucher, { date, fiscDate, madeBy, numbers: { invoice } }) => {
  const DiscountVal = takenOfBalance(voucher);
  if (!invoice || DiscountVal === 0) return undefined;
  return {
    bfruCustomerDiscountTransaction: [
      {
        CustomerID: voucher.terms.CustomerID,
        DocumentTypeID: invoice.VouTypeID,
        DocumentNumber: invoice.VouNumber,
        DiscountVal,
        DiscountTransactionDate: date,
        DiscountTransactionFiscDate: fiscDate,
        HHUserID: madeBy.HHUserID,
        _IsCounted: 0,
      },
    ],
  };
};
export default discountRows;
