/** Money that went from one salesman to another. Both have the same paper, each under his own number. */
import { toTolkaDate } from '../../base/dates.ts';
import {
  CASH,
  getSettlementVouchersData,
  type HeldLine,
  heldLines,
  paymentNumber,
} from '../../core/product/heldMoney.ts';
import { namesAs, sql } from '../../data/sql.ts';
import type { CashTransfer } from '../../data/tables/cashTransfers.ts';
import type { ExchangePartner } from '../../data/tables/itemExchanges.ts';
import { inAll, inWords, typeNames } from '../headers.ts';
import type { PrintRow } from '../printData.ts';
import { type PaperReader, printedDocument } from '../printedDocument.ts';

type Key = [type: number, number: string];

const HEADER = sql<CashTransfer, Key>`
  SELECT * FROM bfruCashTransferHeader WHERE CashTransferType = ? AND CashTransferNumber = ?`;

const PARTNER = sql<ExchangePartner, [id: number]>`SELECT * FROM bfrdOwnerExchange WHERE ToOwnerID = ?`;

interface Line extends PrintRow {
  CurrencyID: number;
  PaymentType: number;
  PaymentNumber: string;
  TransferredPaymentValue: number;
  CheckDueDate: string | null;
  VoucherType: number;
  VoucherNumber: string;
}

/** The currency is named where it is not the company's own. */
const LINES = sql<Line, [...Key, baseCurrency: number]>`
  SELECT d.CurrencyID, c.CurrencySymbol, d.PaymentNumber, d.PaymentType, ${namesAs('t.PaymentType', 'PaymentType')},
    d.PaymentValue AS TransferredPaymentValue,
    coalesce(d.BankID, 0) AS BankID, ${namesAs('b.Bank', 'BankName')}, coalesce(d.BankBranchID, 0) AS BankBranchID,
    coalesce(d.BankAccountID, 0) AS BankAccountID, d.CheckDueDate, coalesce(d.CreditCardTypeID, 0) AS CreditCardTypeID,
    d.DocumentType AS VoucherType, d.DocumentNumber AS VoucherNumber, d.CommissionRatio, d.CommissionValue
  FROM bfruCashTransferDetail d
  LEFT JOIN bfrdPaymentType t ON t.PaymentType = d.PaymentType
  LEFT JOIN bfrdBank b ON b.BankID = d.BankID
  LEFT JOIN bfrdCurrency c ON c.CurrencyID = d.CurrencyID AND c.CurrencyID <> ?3
  WHERE d.CashTransferType = ?1 AND d.CashTransferNumber = ?2 ORDER BY d.PaymentType, d.Id`;

export default printedDocument({
  codes: ['CASHTRANSFER'],
  layout: 208,
  needs: ['CashTransferHeader', 'CashTransferDetail'],
  async read(reader) {
    const { app, isDraft, tx, VoucherNumber, VoucherType } = reader;
    const header = await tx.getRecord(HEADER, VoucherType, VoucherNumber);
    if (!header) return { CashTransferHeader: [], CashTransferDetail: [] };
    const lines = await tx.getData(
      LINES,
      VoucherType,
      VoucherNumber,
      app.tolka.getSetting('BaseCurrencyID', 0),
    );
    const date = toTolkaDate(header.CashTransferDate);
    // Only before he hands it over is there more than he gives.
    const held = isDraft && header._IsSender ? heldLines(await getSettlementVouchersData(app, tx)) : [];
    return {
      CashTransferHeader: [
        {
          ...header,
          ...(await typeNames(reader, 'CashTransferType', VoucherType)),
          ...(await parties(reader, header)),
          CashTransferTypeID: VoucherType,
          CashTransferNumber: isDraft ? '' : VoucherNumber,
          CashTransferDate: date,
          CashTransferDateTime: date,
          ...inWords(app, 'CashTransferTotalValue', header.CashTransferTotalValue),
        },
      ],
      CashTransferDetail: lines.map((line) => {
        const { TransferredPaymentValue: value } = line;
        const expected = held.find((one) => isSame(one, line))?.TotalCurrencyValue ?? value;
        return {
          ...line,
          PaymentNumber: line.PaymentType === CASH ? '' : paymentNumber(line.PaymentNumber),
          CheckDueDate: toTolkaDate(line.CheckDueDate) ?? '',
          TotalPaymentValue: expected,
          VariancePaymentValue: app.utils.toMoney(expected - value),
        };
      }),
    };
  },
  held: {
    operation: 'GetCashTransferPrint',
    standard: ['dbVersion', 'companyId', 'ownerId'],
    read: async ({ app }, { data = [], data1 = [] }) => ({
      CashTransferHeader: data.map((header) => ({
        ...header,
        CashTransferDateTime: toTolkaDate(header.CashTransferDateTime as string),
        ...inWords(app, 'CashTransferTotalValue', Number(header.CashTransferTotalValue ?? 0)),
      })),
      CashTransferDetail: data1,
    }),
  },
  isCounted: true,
  log: {
    saved: 'cashTransfer',
    draft: 'cashTransferDraft',
    type: 'CashTransferTypeID',
    number: 'CashTransferNumber',
    date: 'CashTransferDateTime',
  },
});

/** He is one of the two himself; the other is a colleague. */
async function parties({ app, tx }: PaperReader, transfer: CashTransfer): Promise<PrintRow> {
  const { _IsSender, RecipientOwnerID: RecipientID, TransferorOwnerID: SenderID } = transfer;
  const own = await app.tolka.getOwner(tx);
  const partner = await tx.getRecord(PARTNER, _IsSender ? RecipientID : SenderID);
  const nameOf = (field: string, isOwn: boolean): PrintRow => {
    const names = inAll(
      field,
      (n) => (isOwn ? own?.[`OwnerDescLan${n}`] : partner?.[`ToOwnerDescLan${n}`]) ?? '',
    );
    return { [field]: names[`${field}Lan1`], ...names };
  };
  return {
    SenderID,
    ...nameOf('SenderName', _IsSender === 1),
    RecipientID,
    ...nameOf('RecipientName', _IsSender !== 1),
  };
}

/** Cash belongs to no document of its own. */
const isSame = (held: HeldLine, line: Line): boolean =>
  held.PaymentType === line.PaymentType &&
  held.CurrencyID === line.CurrencyID &&
  (held.PaymentType === CASH ||
    (held.PaymentNumber === line.PaymentNumber &&
      held.VoucherType === line.VoucherType &&
      held.VoucherNumber === line.VoucherNumber));
