/**
 * The lines of a voucher: one for each item that is offered, whether or not anything was entered on it.
 *
 * A line is the row of its item as it was read, and stays so. What was entered on it and what follows from that are fields of
 * the line too (`line.InvoiceItemQty`, `line.InvoiceItemTotalVal`), but they lie with the voucher and are looked up when they
 * are read. So a value is never out of date, and 5,000 items cost no more than their rows.
 */
import type { CustomerItemInfo } from '../../data/tables/customerItems.ts';
import type { Item, ItemUnit } from '../../data/tables/items.ts';
import type { PriceListEntry } from '../../data/tables/prices.ts';
import { asEntries, type PlacedQuantities } from '../../documents/places.ts';
import type { OrderedLine } from './delivery/delivery.ts';
import { asFoundEntry } from './distribution/found.ts';
import { PRICED_PARTS } from './entered.ts';
import type { PricedPart } from './kinds.ts';
import {
  type DistributionLine,
  type NamedFields,
  nothingFound,
  type PartLine,
  type ToldOfItem,
  toldFields,
  untouched,
} from './partFields.ts';
import type { SoldLine } from './returns/earlierInvoice.ts';
import type { EarlierSale } from './returns/earlierSales.ts';
import type { Terms } from './terms.ts';

/** The columns that are read of thousands of items. */
// biome-ignore format: they stand by their subjects
export const itemColumns = [
  'ItemID', 'ItemNumber', 'ItemNameLan1', 'ItemNameLan2', 'ItemNameLan3', 'ItemNameLan4',
  'CategoryID', 'LineOfBusinessID', 'VoucherSplitCategoryID', 'ItemTypeID', 'BatchTrackingModeID', 'ItemKindID', 'ItemIsService',
  'MustStockItem', 'FavoriteItem', 'FavoriteSequence', 'SalesSequence', 'DistributionSequence',
  'ItemUnitListID', 'NumberOfUnits', 'ItemUnitID1', 'ItemUnitID2', 'ItemUnitID3', 'ItemUnitID4',
  'ItemPackSize12', 'ItemPackSize23', 'ItemPackSize34',
  'ItemUnitBarcode1', 'ItemUnitBarcode2', 'ItemUnitBarcode3', 'ItemUnitBarcode4',
  'EnableGroupBarcode', 'GroupBarcodeSplitter', 'GroupBarcodeStartIndex',
  'DefaultSalesUnit', 'MinSellingUnitID', 'DefaultReturnUnit', 'ItemDefaultDistUnitID', 'ItemEInvoicingUnitID',
  'IsCWItem', 'ItemCWUnitListID', 'CWNumberOfUnits', 'ItemCWUnitID1', 'ItemCWUnitID2', 'ItemCWUnitID3', 'ItemCWUnitID4',
  'ItemCWPackSize12', 'ItemCWPackSize23', 'ItemCWPackSize34', 'ItemCWDefaultSellUnitID', 'ItemCWDefaultReturnUnitID',
  'ItemCWNominalQty', 'ItemCWTolerance', 'ItemCWMinQty', 'ItemCWMaxQty', 'ItemWeight',
  'AllowChangePrice', 'AllowChangeDiscount', 'AllowChangeBonus', 'AllowChangeExtraCharge', 'AllowCreditSales',
  'DefaultReturnStatusID', 'IncludedInReturnLimitValidation', 'DisableSoldQtyWhenReplacement',
  'ItemTax1', 'ItemTax2', 'ItemTax3', 'ItemTaxExciseUnitID', 'ItemTaxExciseVal', 'ItemTaxExcisePer', 'WHQty', 'QuotaQty',
] as const satisfies (keyof Item)[];

/** An item with what belongs to it in this voucher. */
export interface OfferedItem
  extends Pick<Item, (typeof itemColumns)[number] | 'ViewInSales' | 'ViewInReturn' | 'ViewInOrderTaking'>,
    Pick<CustomerItemInfo, 'CustomerItemNumber'> {
  /** In the van, in smallest units; -1 of services. */
  VanQty: number;
  VanCWQty: number;
  /** The rows of the price lists for the sale and for the return. Without one the item is blocked. */
  selling?: PriceListEntry | undefined;
  returning?: PriceListEntry | undefined;
  /** What the invoice that goods come back from says of the item. */
  rfi?: SoldLine | undefined;
  /** Of an order that is delivered, or a quotation, at its own prices: what it says of the item. */
  ordered?: OrderedLine | undefined;
  /** Where goods come back from any of the customer's invoices: what they had of the item, the newest first. */
  rfmi?: readonly EarlierSale[] | undefined;
}

type Numbered<Prefix extends string, Field extends string> = `${Prefix}${1 | 2 | 3 | 4}${Field}`;
type UnitNames = Readonly<
  Record<
    Numbered<'ItemUnit' | 'ItemCWUnit', `DescLan${1 | 2 | 3 | 4}` | 'Prefix' | 'Short'>,
    string | null | undefined
  >
>;
type PlaceList = `${'invoice' | 'return'}Item${'Status' | 'Batch' | 'Serial' | 'Coupone'}`;

export interface Line
  extends Readonly<OfferedItem>,
    Readonly<Record<PricedPart, PartLine>>,
    NamedFields,
    Readonly<ToldOfItem>,
    UnitNames,
    /** The places of a part, as keypads show them: the item has one of these lists, by the way it is tracked. */
    Readonly<Record<PlaceList, readonly PlacedQuantities[]>> {
  readonly Distribution: DistributionLine;
  /** What was found, as keypads show it: by serial, or by date where `DistItemIsBatch` says so. */
  readonly distributionItemSerial: readonly object[];
  readonly distributionItemBatch: readonly object[];
  readonly DistItemIsBatch: 0 | 1;
  /** How the units of the selling prices hang together, as keypads ask it. */
  readonly PLModeID: number;
}

/** What lines are asked for and do not hold themselves. */
export interface Lookup {
  partOf(line: Line, part: PricedPart): PartLine;
  distributionOf(line: Line): DistributionLine;
  toldOf(line: Line, field: keyof ToldOfItem): number;
  /** What is found in shops is told by its date. */
  findsDates(): 0 | 1;
  terms(): Pick<Terms, 'findsMonths' | 'listsReadSerials'>;
  unitOf(id: number): ItemUnit | undefined;
}

const NUMBERS = [1, 2, 3, 4] as const;
const UNIT_FIELDS = ['DescLan1', 'DescLan2', 'DescLan3', 'DescLan4', 'Prefix', 'Short'] as const;

/** Makes a line of an item's row, which from then on also answers for the fields below. */
export function lineMaker({
  partOf,
  distributionOf,
  toldOf,
  findsDates,
  terms,
  unitOf,
}: Lookup): (item: OfferedItem) => Line {
  const fields: PropertyDescriptorMap = {};
  const field = (name: string, read: (line: Line) => unknown): void => {
    fields[name] = {
      get(this: Line) {
        return read(this);
      },
    };
  };

  for (const part of PRICED_PARTS) {
    field(part, (line) => partOf(line, part));
    for (const name of Object.keys(untouched) as (keyof typeof untouched)[]) {
      field(`${part}${name}`, (line) => partOf(line, part)[name]);
    }
    for (const type of ['Status', 'Batch', 'Serial', 'Coupone']) {
      const isSold = part === 'Invoice' && type === 'Serial';
      field(`${part.toLowerCase()}Item${type}`, ({ [part]: { places } }) => {
        const isRead = isSold && terms().listsReadSerials;
        return asEntries(part, places).filter(({ TotalQty }) => !isRead || TotalQty > 0);
      });
    }
  }
  for (const name of toldFields) field(name, (line) => toldOf(line, name));
  field('Distribution', distributionOf);
  field('DistItemIsBatch', findsDates);
  for (const type of ['Serial', 'Batch']) {
    field(`distributionItem${type}`, (line) =>
      distributionOf(line).counts.map((count) => asFoundEntry(count, terms().findsMonths)),
    );
  }
  for (const name of Object.keys(nothingFound) as (keyof typeof nothingFound)[]) {
    field(`Distribution${name}`, (line) => distributionOf(line)[name]);
  }
  for (const kind of ['ItemUnit', 'ItemCWUnit'] as const) {
    for (const number of NUMBERS) {
      for (const name of UNIT_FIELDS) {
        const of = (line: Line) => unitOf(line[`${kind}ID${number}`] ?? 0);
        field(`${kind}${number}${name}`, (line) => of(line)?.[`ItemUnit${name}`]);
      }
    }
  }
  field('PLModeID', ({ selling }) => selling?.PLModeID);

  const line = Object.create(Object.prototype, fields);
  return (item) => Object.setPrototypeOf(item, line);
}
