/** The sales of an item that goods may come back from, as the page lists them and the keypad counts them. */
import { type Text, texts } from '../../../base/translations.ts';
import { returnedOf } from '../../model/entries/returnedQuantity.ts';
import type { Line } from '../../model/lines.ts';
import { type EarlierSale, quantityOf } from '../../model/returns/soldBefore.ts';
import type { Voucher } from '../../model/Voucher.ts';

const UNITS = [
  ...['ItemNumber', 'ItemNameLan1', 'ItemNameLan2', 'ItemNameLan3', 'ItemNameLan4'],
  ...['NumberOfUnits', 'ItemPackSize12', 'ItemPackSize23', 'ItemPackSize34', 'DefaultReturnUnit'],
  ...['ItemUnitID1', 'ItemUnitID2', 'ItemUnitID3', 'ItemUnitID4'],
] as (
  | `ItemNameLan${1 | 2 | 3 | 4}`
  | `ItemUnitID${1 | 2 | 3 | 4}`
  | `ItemPackSize${12 | 23 | 34}`
  | 'ItemNumber'
  | 'NumberOfUnits'
  | 'DefaultReturnUnit'
)[];

/** With the item's units, in which it is counted. */
export interface ReturnedSale extends Pick<Line, (typeof UNITS)[number]> {
  readonly sale: EarlierSale;
  /** How much of it comes back. */
  readonly ReturnMIItemQty: number;
}

export const returnedSales = (line: Line): ReturnedSale[] =>
  (line.rfmi ?? []).map((sale) => ({
    ...(Object.fromEntries(UNITS.map((name) => [name, line[name]])) as Pick<Line, (typeof UNITS)[number]>),
    sale,
    get ReturnMIItemQty() {
      return returnedOf(line, sale);
    },
  }));

const names = texts({
  invoiceDateNewest: ['Newest first', 'الأحدث أولًا', "Les plus récentes d'abord"],
  invoiceDateOldest: ['Oldest first', 'الأقدم أولًا', "Les plus anciennes d'abord"],
  sellingPriceHigher: ['Highest price first', 'الأعلى سعرًا أولًا', 'Prix décroissant'],
  sellingPriceLower: ['Lowest price first', 'الأقل سعرًا أولًا', 'Prix croissant'],
});

type Compare = (a: ReturnedSale, b: ReturnedSale) => number;
const byDate: Compare = (a, b) => a.sale.InvoiceDate.localeCompare(b.sale.InvoiceDate);
const byPrice: Compare = (a, b) => a.sale.ItemPrice - b.sale.ItemPrice;

export const saleOrders: readonly { OrderID: number; name: Text; compare: Compare }[] = [
  { OrderID: 0, name: names.invoiceDateNewest, compare: (a, b) => byDate(b, a) },
  { OrderID: 1, name: names.invoiceDateOldest, compare: byDate },
  { OrderID: 2, name: names.sellingPriceHigher, compare: (a, b) => byPrice(b, a) },
  { OrderID: 3, name: names.sellingPriceLower, compare: byPrice },
];

/** Whether the salesman says from which invoices an item comes back. */
export const choosesInvoices = ({ kind }: Voucher, { rfmi }: Line): boolean =>
  kind.isMultiInvoiceReturn && quantityOf(rfmi ?? []) > 0;
