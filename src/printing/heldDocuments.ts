/**
 * Some documents the device has no more, or never had: a colleague has made them. The company sends what their papers say, list by list, by the
 * names that layouts know. Here these rows become what the device would have stored, so that the same is made of them as of its own documents.
 */
import { toTolkaDate } from '../base/dates.ts';
import type { StoredLine } from './lines.ts';
import type { PrintRow } from './printData.ts';
import type { PrintedDocument } from './printedDocument.ts';

/** An answer of `GetInvoiceForPrint` and its like. */
export type HeldDocument = Partial<Record<`data${'' | 1 | 2 | 3 | 4 | 5 | 6 | 7 | 8}`, PrintRow[]>>;

/** Invoices and returns are asked for alike. */
export const heldAs = (kind: 'Invoice' | 'Return'): NonNullable<PrintedDocument['held']> => ({
  operation: `Get${kind}ForPrint`,
  standard: ['dbVersion', 'CompanyID'],
});

const DATE = /Date$/;
/** With its dates as dates. */
export const dated = (row: PrintRow): PrintRow =>
  Object.fromEntries(
    Object.entries(row).map(([name, value]) => [
      name,
      DATE.test(name) ? (toTolkaDate(value as string | null) ?? null) : value,
    ]),
  );

interface HeldHeader extends PrintRow {
  CustomerID: number;
  LOBID: number | null;
  BusinessTypeID: number;
}

/** Whom the company does not call a business is none, whatever the device thinks of him. */
export const heldHeader = ([row]: readonly PrintRow[] = []): HeldHeader | undefined =>
  row && {
    ...dated(row),
    CustomerID: Number(row.CustomerID),
    LOBID: (row.LOBID as number | undefined) ?? null,
    BusinessTypeID: Number(row.BusinessTypeID) === 1 ? 1 : 2,
  };

/** What a line has to say at least, so that the rest follows from it. */
const NOTHING: Partial<StoredLine> = {
  ItemSoldQty: 0,
  ItemBonus: 0,
  ItemSmartSoldQTY: 0,
  ItemSmartBonus: 0,
  ItemPrice: 0,
  ItemTotalValueWithoutBonus: 0,
  ItemCashDiscount: 0,
  ItemNetDiscount: 0,
  ItemTaxPercent: 0,
  ItemNetTax: 0,
  ItemStampVal: 0,
  ItemNetValue: 0,
  NumberOfUnits: 1,
  ItemTaxExciseItemVal: 0,
  ItemTaxExciseBonusVal: 0,
  ItemTaxExciseBonusActualVal: 0,
  ItemTaxExciseTotalVal: 0,
  ItemTaxBonusVal: 0,
};

const discountOf = ({ ItemCashDiscount, ItemNetDiscount }: PrintRow): number =>
  Number(ItemNetDiscount ?? 0) - Number(ItemCashDiscount ?? 0);

/** The taxes of a line have the word of its document before their names on invoices. */
const TAX = /^Invoice(?=Item(Tax|Stamp))/;

export const heldLines = <Own = unknown>(rows: readonly PrintRow[] = []): (StoredLine & Own)[] =>
  rows.map((row) => {
    const named = Object.entries(dated(row)).map(([name, value]) => [name.replace(TAX, ''), value] as const);
    const told = Object.fromEntries(named.filter(([, value]) => value !== null));
    return { ...NOTHING, ItemOwnDiscount: discountOf(row), ...told } as StoredLine & Own;
  });

/** What the customer owes by now, all invoices together. */
export const heldDebt = ([row]: readonly PrintRow[] = []): number => Number(row?.TotalOutstandingValue ?? 0);
