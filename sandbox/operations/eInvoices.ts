/** What the company knows of e-invoices and their vouchers: the rejected ones of a customer, and whole documents for printing. */
import type { InvoiceAging } from '../../src/data/tables/customers.ts';
import type { ZatcaVoucher } from '../../src/data/tables/einvoice.ts';
import type { Item } from '../../src/data/tables/items.ts';
import type { PaymentType } from '../../src/data/tables/payments.ts';
import type { PriceListEntry } from '../../src/data/tables/prices.ts';
import type { ItemStatus } from '../../src/data/tables/stock.ts';
import { type CompanyData, tableOf } from '../data.ts';
import { owners } from '../demo/owners.ts';
import { type Fields, operations } from '../operation.ts';
import { CANCELLED, type Uploaded } from '../records.ts';
import { Decision } from '../taxAuthority/TaxAuthority.ts';
import { describe, rowsOf, type Voucher, vouchersOf } from '../taxVouchers.ts';

/** Only salesmen ask these, and do not say who they are. */
export const PRINTS = ['GetInvoiceForPrint', 'GetReturnForPrint'] as const;
/**
 * Stands in for the asking owner wherever a printed document needs master data.
 */
const SALESMAN = { id: owners.salesman.OwnerID, role: 'salesman' } as const;

export default operations(({ masterData, now, records }) => {
  /** A voucher with what was saved beside it, in the order in which devices read it. */
  async function whole({ vouchernumber, vouchertype }: Fields) {
    const taken = await records;
    const data = await masterData(SALESMAN);
    // No owner is given, because the request doesn't name one; the voucher is looked for among
    // everybody's.
    const all = vouchersOf(taken);
    // Fields arrive as text, so the type is turned into text before it is compared.
    const voucher = all.find(({ of }) => of.Number === vouchernumber && String(of.Type) === vouchertype);
    if (!voucher) return undefined;
    // Takes the voucher as an argument, for a return also prints the lines of the invoices saved
    // beside it.
    const lines = (one: Voucher) =>
      rowsOf(taken, one, `bfru${one.kind}Detail`).map((row) => printedLine(data, one, row));
    const batches = (one: Voucher) =>
      rowsOf(taken, one, `bfru${one.kind}BatchDetail`).map((row) => printedLine(data, one, row));
    // Limits the batches to items that occur on this voucher; a set, since an item may stand on
    // several lines.
    const items = new Set(lines(voucher).map((line) => line.ItemID));
    const itemBatches = tableOf<Item>(data, 'bfrdItemBatch').filter(({ ItemID }) => items.has(ItemID));
    const owed = tableOf<InvoiceAging>(data, 'bfrdInvoiceAging').filter(
      ({ CustomerID }) => CustomerID === voucher.of.CustomerID,
    );
    // What is left to pay over all the customer's listed invoices: 100 with 40 paid and 50 with
    // nothing paid make 110. Without any it is 0.
    const TotalOutstandingValue = owed.reduce(
      (sum, one) => sum + one.InvoiceTotalVal - one.InvoicePaidVal,
      0,
    );
    const codes = taken.rows('bfruZatcaVoucher') as unknown as ZatcaVoucher[];
    const header = (one: Voucher) => {
      // A voucher can have several e-invoice rows; the last one gives the code to print.
      const of = codes.findLast(
        (code) => code.VoucherNumber === one.of.Number && code.VoucherType === one.of.Type,
      );
      // Without an e-invoice both values are null, so the paper still gets its header.
      const { VoucherQrCode = null, ZatcaVoucherTypeID: BusinessTypeID = null } = of ?? {};
      // printedHeader goes after describe, so its values win where both use the same name.
      return { ...describe(data, one), ...printedHeader(one), VoucherQrCode, BusinessTypeID };
    };
    return {
      all,
      batches,
      data,
      header,
      itemBatches,
      lines,
      outstanding: [{ TotalOutstandingValue }],
      taken,
      voucher,
    };
  }
  const nothing = { success: false, messageCode: 'NoVoucher' };

  return {
    GetZatcaVoucher: async ({ customerid = '0' }, owner) => {
      const taken = await records;
      const data = await masterData(owner);
      const eInvoices = taken.rows('bfruZatcaVoucher', owner.id) as unknown as ZatcaVoucher[];
      const rows = vouchersOf(taken, owner.id).flatMap((voucher) => {
        const { CustomerID, Number: number, Type } = voucher.of;
        // The rows stay in the order in which they are filed, on which taking the last one below
        // relies.
        const own = eInvoices.filter((one) => one.VoucherNumber === number && one.VoucherType === Type);
        // One rejection is enough to be listed, even when a later row was accepted; isOpen then
        // decides in which list the voucher goes.
        const rejected = own.some(({ ZatcaStatusID }) => ZatcaStatusID === Decision.rejected);
        if (!rejected || !['0', String(CustomerID)].includes(customerid)) return [];
        // The newest one holds.
        const { VoucherXml: _, PreVoucherXml: _before, VoucherPrintData: _printed, ...newest } = own.at(-1)!;
        const IsDeliveryNote = voucher.of.IsDeliveryNote ?? 0;
        // The newest e-invoice overrides the description, and the voucher's own note flag and
        // status override both.
        return {
          ...describe(data, voucher),
          ...newest,
          IsDeliveryNote,
          VoucherStatusID: voucher.of.StatusID,
        };
      });
      // Still to be dealt with: the newest row is itself rejected and not completed, and the
      // voucher stands. Rejected and later accepted means `data1`.
      const isOpen = ({ IsCompleted, VoucherStatusID, ZatcaStatusID }: (typeof rows)[number]) =>
        ZatcaStatusID === Decision.rejected && IsCompleted !== 1 && VoucherStatusID !== CANCELLED;
      return { success: true, data: rows.filter(isOpen), data1: rows.filter((row) => !isOpen(row)) };
    },

    GetInvoiceForPrint: async (fields) => {
      const found = await whole(fields);
      // Covers a voucher that wasn't found as well, since undefined is not 'Invoice' either.
      if (found?.voucher.kind !== 'Invoice') return nothing;
      const { batches, data, header, itemBatches, lines, outstanding, taken, voucher } = found;
      // Receipts point to the voucher by type and number; there may be none, and then data4 to
      // data6 are empty.
      const receipts = taken
        .rows('bfruReceiptHeader')
        .filter((row) => row.DocumentType === voucher.of.Type && row.DocumentNumber === voucher.of.Number);
      // Details and invoice rows don't name the voucher, so they are reached through the numbers
      // of its receipts.
      const ofReceipts = (table: string) =>
        taken
          .rows(table)
          .filter((row) => receipts.some(({ ReceiptNumber }) => ReceiptNumber === row.ReceiptNumber));
      // The lists are told apart by position alone, and a return has another order than an
      // invoice. A new list must not shift the others.
      return {
        success: true,
        data: [header(voucher)],
        data1: lines(voucher),
        data2: itemBatches,
        data3: batches(voucher),
        data4: receipts.map((row) => printedReceipt(row, ofReceipts('bfruReceiptDetail'))),
        data5: ofReceipts('bfruReceiptDetail').map((row) => printedPayment(data, row)),
        data6: ofReceipts('bfruReceiptInvoice').map((row) => ({
          ...row,
          InvoiceDate: voucher.of.Date ?? null,
          InvoiceDueDate: voucher.of.Date ?? null,
          InvoiceRemainingVal: 0,
        })),
        data7: outstanding,
      };
    },
    GetReturnForPrint: async (fields) => {
      const found = await whole(fields);
      // A number that belongs to an invoice is answered like an unknown one.
      if (found?.voucher.kind !== 'Return') return nothing;
      const { all, batches, header, itemBatches, lines, outstanding, voucher } = found;
      // What was saved together has the same moment.
      const beside = all.filter(
        ({ kind, of }) =>
          kind === 'Invoice' && of.Date === voucher.of.Date && of.CustomerID === voucher.of.CustomerID,
      );
      // data2 repeats those lines of data1 that name the invoice they came from; data4, data5 and
      // data7 belong to the invoices beside the return.
      return {
        success: true,
        data: [header(voucher)],
        data1: lines(voucher),
        data2: lines(voucher).filter(({ InvoiceNumber }) => InvoiceNumber),
        data3: batches(voucher),
        data4: beside.map(header),
        data5: beside.flatMap(lines),
        data6: itemBatches,
        data7: beside.flatMap(batches),
        data8: outstanding,
      };
    },

    ZatcaVoucherValidationLogInsert: async ({ customerid, voucherxml, zatcaerrormessage }, owner) => {
      const row = {
        CustomerID: Number(customerid),
        VoucherXml: voucherxml ?? null,
        ZatcaErrorMessage: zatcaerrormessage ?? null,
      };
      // Time and a random id make the key, so two reports in the same millisecond don't replace
      // each other.
      await (await records).note('TaxValidationLog', [now().getTime(), crypto.randomUUID()], row, owner.id);
      return { success: true };
    },
  };
});

// What papers say, by the names that their layouts know ------------------------------------------------------------------

const SAME = [
  'ExtraChargeVal',
  'TaxExciseItemVal',
  'TaxExciseBonusVal',
  'TaxExciseBonusActualVal',
  'TaxExciseTotalVal',
];

/**
 * Collects the values under bare names first and then puts the kind before each, so one list
 * serves both kinds.
 */
function printedHeader({ kind, of }: Voucher): Uploaded {
  const { CashDiscountVal = 0, LineOfBusinessID = null, TotalDiscountVal = 0, Type = null } = of;
  // A missing discount counts as 0, so the difference is a number: a total of 30 with 10 in cash
  // leaves 20.
  const named = {
    TypeID: Type,
    Number: of.Number,
    Date: of.Date,
    Barcode: of.Barcode,
    Note: of.Note,
    TotalValueWithoutBonus: of.QtyPriceVal,
    TotalDiscount: TotalDiscountVal,
    CashDiscount: CashDiscountVal,
    NonCashDiscount: Number(TotalDiscountVal) - Number(CashDiscountVal),
    TotalTax: of.TaxVal,
    NetValue: of.TotalVal,
    StampVal: of.StampVal,
    ...Object.fromEntries(SAME.map((name) => [name, of[name]])),
  };
  // `Number` becomes InvoiceNumber or ReturnNumber. What is undefined becomes null, as JSON would
  // drop the name altogether. The names below the spread are the same for both kinds and get no
  // prefix.
  return {
    ...Object.fromEntries(Object.entries(named).map(([name, value]) => [kind + name, value ?? null])),
    CustomerID: of.CustomerID ?? null,
    LOBID: LineOfBusinessID,
    IsDeliveryNote: of.IsDeliveryNote ?? 0,
  };
}

/** With the names, units and codes of its item. */
function printedLine(data: CompanyData, { kind }: Voucher, row: Uploaded): Uploaded {
  // Builds the column name from the kind: 'Qty' reads InvoiceItemQty or ReturnItemQty. A missing
  // value is 0.
  const of = (name: string) => row[`${kind}Item${name}`] ?? 0;
  const item = tableOf<Item>(data, 'bfrdItem').find(({ ItemID }) => ItemID === row.ItemID);
  // Class and item together choose the price; if several entries fit, the last one is used.
  const prices = tableOf<PriceListEntry>(data, 'bfrdPriceList').findLast(
    (one) => one.ItemID === row.ItemID && one.ClassID === row.ClassID,
  );
  const status = tableOf<ItemStatus>(data, 'bfrdItemStatus').find(
    (one) => one.ItemStatusID === row.ItemStatusID,
  );
  // Chooses the columns for the "Smart" amounts below: InvoiceItemCWQty and
  // InvoiceItemBonusTotalCWQty for a CW item, or else the same columns as ItemSoldQty and
  // ItemBonus.
  const pieces = item?.IsCWItem ? 'CWQty' : 'Qty';
  // Order matters: the row overrides the item and the status, so what was saved with the sale wins
  // over today's master data. An unknown item or status adds nothing. The OriginalPListSellPrice
  // names carry return prices when the voucher is a return.
  return {
    ...(item as unknown as Uploaded),
    ...(status as unknown as Uploaded),
    ...row,
    ...Object.fromEntries(
      ([1, 2, 3, 4] as const).map((unit) => [
        `OriginalPListSellPrice${unit}`,
        prices?.[`${kind === 'Return' ? 'PListReturnPrice' : 'PListSellPrice'}${unit}`] ?? null,
      ]),
    ),
    ItemSoldQty: of('Qty'),
    ItemBonus: of('BonusTotalQty'),
    ItemPrice: of('Price'),
    ItemSmartSoldQTY: of(pieces),
    ItemSmartBonus: of(`BonusTotal${pieces}`),
    ItemTotalValueWithoutBonus: of('QtyPriceVal'),
    ItemNetDiscount: of('TotalDiscountVal'),
    ItemCashDiscount: row[`${kind}CashDiscountVal`] ?? 0,
    ItemTaxPercent: of('TaxPer'),
    ItemNetTax: of('TaxVal'),
    ItemNetValue: of('TotalVal'),
  };
}

/**
 * The PaymentType whose payments are added up as TotalCash.
 */
const CASH = 1;

/**
 * ReceiptType is taken out of the row and told as ReceiptTypeID instead.
 */
function printedReceipt({ ReceiptType, ...row }: Uploaded, payments: readonly Uploaded[]): Uploaded {
  const { ReceiptNumber, ReceiptTotalAllowance, ReceiptTotalVal } = row;
  // The payments handed in are those of all the voucher's receipts, so they are narrowed to this
  // one. Payments of 20 and 30 in cash and 50 of another type give a TotalCash of 50.
  const cash = payments.filter((one) => one.ReceiptNumber === ReceiptNumber && one.PaymentType === CASH);
  return {
    ...row,
    ReceiptTypeID: ReceiptType ?? null,
    ReceiptTotalValue: ReceiptTotalVal ?? null,
    TotalAllowance: ReceiptTotalAllowance ?? null,
    TotalCash: cash.reduce((sum, { PaymentVal }) => sum + Number(PaymentVal), 0),
  };
}

function printedPayment(data: CompanyData, row: Uploaded): Uploaded {
  // A payment type that isn't in the master data leaves all four names null, and the payment is
  // printed all the same.
  const way = tableOf<PaymentType>(data, 'bfrdPaymentType').find(
    ({ PaymentType }) => PaymentType === row.PaymentType,
  );
  const { CheckDueDate = null, PaymentNumber = null, PaymentVal = null } = row;
  const names = [1, 2, 3, 4].map((n) => `PaymentTypeLan${n}` as keyof PaymentType);
  // The check fields are filled from the general ones for every type of payment, beside the
  // original columns.
  return {
    ...row,
    ...Object.fromEntries(names.map((name) => [name, way?.[name] ?? null])),
    CheckNumber: PaymentNumber,
    CheckValue: PaymentVal,
    CheckDate: CheckDueDate,
  };
}
