/** Money that he has given to a colleague, or got from one. The colleague has his own voucher about it, so nothing of it is cancelled here. */
import { toDMYString } from '../../base/dates.ts';
import { namesOf } from '../../base/names.ts';
import { CASH } from '../../core/product/heldMoney.ts';
import type { PaperLook } from '../../documents/saved/paperLook.ts';
import { savedKind } from '../../documents/saved/savedKind.ts';
import type { PrintRow } from '../../printing/printData.ts';
import texts from '../view-cash-transfer/texts.ts';

/**
 * Compared with the status of a transfer, both for the label of its total and for its state in the
 * list.
 */
const REJECTED = 'R';

interface Payment extends PrintRow {
  PaymentType: number;
  PaymentNumber: string;
  TransferredPaymentValue: number;
  /**
   * An empty string stands for no due date; it is falsy, so `line` leaves out the text about it.
   */
  CheckDueDate: Date | '';
  CurrencySymbol: string | null;
}

const look: PaperLook = {
  header: 'CashTransferHeader',
  parts: [
    {
      list: 'CashTransferDetail',
      /** Cash has no number, and is named with its currency where that is not the company's own. */
      line(screen, payment: Payment) {
        const { CheckDueDate, CurrencySymbol, PaymentNumber, PaymentType } = payment;
        const own = PaymentType === CASH ? CurrencySymbol : PaymentNumber;
        // Empty parts are filtered out before joining, so cash without a symbol shows its type
        // alone, with no space after it, and a missing bank leaves no gap.
        return {
          name: [screen.lan(payment, 'PaymentType'), own].filter(Boolean).join(' '),
          end: screen.utils.money(payment.TransferredPaymentValue),
          meta: [
            screen.lan(payment, 'BankName'),
            CheckDueDate ? screen.text(texts.due, toDMYString(CheckDueDate)) : '',
          ].filter(Boolean),
        };
      },
      search: (row) => [...namesOf(row, 'PaymentType'), row.PaymentNumber, ...namesOf(row, 'BankName')],
      // `Number` makes the key numeric whether the row holds the type as a number or as text, so
      // that equal types fall under one choice.
      choice: (screen, row) => ({ key: Number(row.PaymentType), text: screen.lan(row, 'PaymentType') }),
    },
  ],
  facts: (screen, header) => [
    [screen.text(texts.reference), header.CashTransferRefNumber as string | null],
    [screen.text(texts.note), header.CashTransferNote as string | null],
  ],
  // Rejection is looked at before direction: such a transfer was only offered, whoever sent it.
  // The amount has no minus sign here, because the label says which way the money went.
  total: (_, { _IsSender, CashTransferStatusID, CashTransferTotalValue }) => [
    CashTransferStatusID === REJECTED ? texts.offered : _IsSender ? texts.youGave : texts.youReceived,
    Number(CashTransferTotalValue),
  ],
};

/**
 * The query renames the columns to the common voucher names and takes the view of this salesman:
 * the party is the other one of the two, and money sent is negative. A transfer of 50 that he sent
 * has the value -50, one that he received 50.
 */
export default savedKind({
  lists: ['sales'],
  codes: ['CASHTRANSFER'],
  rows: `
    SELECT CashTransferType AS VoucherType, CashTransferNumber AS VoucherNumber, CashTransferSerial AS VoucherSerial,
      NULL AS VoucherBarcode, CashTransferDate AS VoucherDate, CashTransferStatusID AS StatusID, _IsUploaded,
      iif(_IsSender = 1, RecipientOwnerID, TransferorOwnerID) AS PartyID,
      iif(_IsSender = 1, -CashTransferTotalValue, CashTransferTotalValue) AS VoucherValue
    FROM bfruCashTransferHeader`,
  party: 'colleague',
  tells: ['VoucherValue'],
  // Reads the direction from the sign that the query has set: below 0 he gave the money, otherwise
  // he got it.
  partyText: ({ VoucherValue }) => (VoucherValue! < 0 ? texts.toWhom : texts.fromWhom),
  state: ({ StatusID }) => (StatusID === REJECTED ? texts.rejected : undefined),
  look,
  // Turns the common voucher names back into those that the transfer screen takes.
  view: (screen, { VoucherNumber, VoucherType }): unknown =>
    screen.core.addPanel('sales-viewcashtransfer', {
      CashTransferType: VoucherType,
      CashTransferNumber: VoucherNumber,
    }),
});
