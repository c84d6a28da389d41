/** What terminals and gateways have said to payments: each has a slip of its own, also one that was refused. */
import { texts } from '../../base/translations.ts';
import { savedKind } from '../../documents/saved/savedKind.ts';

const { refused } = texts({ refused: ['refused', 'مرفوضة', 'refusé'] });

/** They have the number of the document that they were asked for with. */
export default savedKind({
  lists: ['sales'],
  codes: ['E-Payments'],
  name: ['Card payment', 'دفعة إلكترونية', 'Paiement par carte'],
  rows: `
    SELECT VoucherType, VoucherNumber, NULL AS VoucherSerial, VoucherNumber AS VoucherBarcode, PaymentRequestDate AS VoucherDate,
      iif(PaymentTransactionStatusID = 2, 'A', 'R') AS StatusID, _IsUploaded, CustomerID AS PartyID, PaymentVal AS VoucherValue,
      VoucherPaymentTransactionID
    FROM bfruVoucherPaymentTransaction WHERE PaymentTransactionStatusID IN (2, 3)`,
  tells: ['VoucherValue', 'VoucherPaymentTransactionID'],
  party: 'customer',
  state: ({ StatusID }) => (StatusID === 'R' ? refused : undefined),
});
