/**
 * Some documents the device has no more, or never had: a colleague has made them. The company sends what their papers say, list by list. Amounts
 * and names are its own; quantities in words, dates and the names of units are written here, as on every other paper.
 */
import { toTolkaDate } from '../base/dates.ts';
import { completeHeader, currencies } from './headers.ts';
import { printedLine, type StoredLine, totalUnitText, withBonusLines } from './lines.ts';
import type { PrintData, PrintRow } from './printData.ts';
import type { PaperReader, PrintedDocument } from './printedDocument.ts';
import { qrRecord } from './qrRecord.ts';

/** An answer of `GetInvoiceForPrint` and its like. */
export type HeldDocument = Partial<Record<`data${'' | 1 | 2 | 3 | 4 | 5 | 6 | 7}`, PrintRow[]>>;

type Kind = 'Invoice' | 'Return';

/** The lists in their order. With goods that came back stands the invoice that was made with them. */
const RECEIPT = ['ReceiptHeader', 'ReceiptDetail', 'ReceiptInvoice'];
const INVOICE = ['InvoiceHeader', 'InvoiceDetail', 'ItemBatches', 'InvoiceBatchDetail'];
const LISTS: Readonly<Record<Kind, readonly string[]>> = {
  Invoice: [...INVOICE, ...RECEIPT],
  Return: ['ReturnHeader', 'ReturnDetail', 'ReturnInvoiceDetail', 'ReturnBatchDetail', ...INVOICE],
};

/** What a line has to say at least, so that the rest follows from it. */
const NOTHING: Partial<StoredLine> = {
  ...{ ItemSoldQty: 0, ItemBonus: 0, ItemSmartSoldQTY: 0, ItemSmartBonus: 0, ItemPrice: 0 },
  ...{ ItemTotalValueWithoutBonus: 0, ItemOwnDiscount: 0, ItemCashDiscount: 0, ItemNetDiscount: 0 },
  ...{ ItemTaxPercent: 0, ItemNetTax: 0, ItemStampVal: 0, ItemNetValue: 0, NumberOfUnits: 1 },
  ...{ ItemTaxExciseItemVal: 0, ItemTaxExciseBonusVal: 0, ItemTaxExciseBonusActualVal: 0 },
  ...{ ItemTaxExciseTotalVal: 0, ItemTaxBonusVal: 0 },
};

const DATE = /Date$/;
const dated = (row: PrintRow): PrintRow =>
  Object.fromEntries(
    Object.entries(row).map(([name, value]) => [
      name,
      DATE.test(name) ? (toTolkaDate(value as string | null) ?? null) : value,
    ]),
  );

/** Invoices and returns are asked for alike. */
export const heldAs = (kind: Kind): NonNullable<PrintedDocument['held']> => ({
  operation: `Get${kind}ForPrint`,
  standard: ['dbVersion', 'CompanyID'],
  read: (reader, held) => readHeld(reader, held, kind),
});

async function readHeld(reader: PaperReader, held: HeldDocument, kind: Kind): Promise<PrintData> {
  const { app, tx } = reader;
  const money = await currencies(app, tx);
  const lists: PrintData = Object.fromEntries(
    LISTS[kind].map((name, index) => [name, held[`data${index || ''}` as keyof HeldDocument] ?? []]),
  );
  const data: PrintData = {};
  for (const [name, rows] of Object.entries(lists)) {
    const isOfGoods = name.endsWith('Detail') || name === 'ItemBatches';
    data[name] = rows.map((row) =>
      isOfGoods && name !== 'ReceiptDetail'
        ? { ...printedLine(app, stored(row)), ...dated(row), ...money }
        : dated(row),
    );
  }
  for (const of of ['Invoice', 'Return'] as const) {
    const [own] = lists[`${of}Header`] ?? [];
    if (!own) continue;
    const lines = lists[`${of}Detail`]!.map(stored);
    const header = {
      ...(await completeHeader(reader, of, {
        ...own,
        CustomerID: Number(own.CustomerID),
        LOBID: (own.LOBID as number) ?? null,
      })),
      [`${of}TotalQtyStr`]: totalUnitText(
        app,
        lines.map((line) => printedLine(app, line)),
        'ItemTotalQty',
      ),
    };
    data[`${of}Header`] = [header];
    data[`${of}DetailWithBonusLine`] = withBonusLines(app, lines).map((line) => ({ ...line, ...money }));
    data[of === 'Invoice' ? 'EInvoiceQRCode' : 'EReturnQRCode'] = [qrRecord(app, header, of)];
  }
  // Free invoices have other names for their lists.
  return { ...data, tblHeader: data.InvoiceHeader ?? [], tblDetail: data.InvoiceDetail ?? [] };
}

const stored = (row: PrintRow): StoredLine => ({ ...NOTHING, ...row }) as StoredLine;
