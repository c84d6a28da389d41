/**
 * What the device knows of a customer's earlier invoices: the list of them, all that one of them says of its goods, and what he has bought
 * of each item with any. What was sold here since the last download is among it: he may bring something back within the hour, and without
 * a network. What he has given back since is taken off.
 */
import type { App } from '../../../app.ts';
import { sumOf } from '../../../base/arrays.ts';
import { spread } from '../../../base/spread.ts';
import {
  byDocument,
  isFrom,
  type ReturnedBatch,
  type ReturnedGoods,
  readRequestedGoods,
  readReturnedBatches,
  readReturnedGoods,
  takeBack,
  withoutReturned,
  withTaxes,
} from '../../../core/product/returnedBefore.ts';
import type { Transaction } from '../../../data/database/Transaction.ts';
import { sql } from '../../../data/sql.ts';
import type {
  EarlierBatch,
  EarlierInvoice,
  EarlierLine,
  EarlierSerial,
  OutstandingLine,
} from '../../../data/tables/earlierInvoices.ts';
import { HAS_NUMBERED_PIECES } from '../../../data/tables/items.ts';
import type { OwnerVou } from '../../../data/tables/vouchers.ts';
import { readInvoicePromotions } from '../../promotions/earlierPromotions.ts';
import type { Promotion, StoredOutput } from '../../promotions/engine/promotion.ts';
import type { VoucherKind } from '../voucherKinds.ts';
import {
  type EarlierSale,
  invoiceKeyOf,
  type ReferencedInvoice,
  returnableQty,
  soldLines,
} from './soldBefore.ts';

/** An invoice as it is listed, with the name of its kind. */
export type ListedInvoice = EarlierInvoice &
  Pick<OwnerVou, `VouTypeNameLan${1 | 2 | 3 | 4}`> & {
    /** Of those that were made here. */
    InvoiceBarcode?: string | null;
  };

/** Which invoices are listed, and who knows what is on them. */
export const ListMode = { device: 1, outstanding: 2, company: 3 } as const;
export type ListMode = (typeof ListMode)[keyof typeof ListMode];

/** Requests to give goods back have a setting of their own. */
export const listModeOf = ({ tolka }: App, { isReturnRequest }: VoucherKind): ListMode =>
  tolka.getSetting(
    isReturnRequest ? 'invoiceListInReturnRequestFromInvoice' : 'invoiceListInReturnFromInvoice',
    ListMode.device,
  ) as ListMode;

/** The value of `ReturnFromInvoicePricingMode` with which prices are spread over free goods. */
const SPREAD = 2;

// Lists ---------------------------------------------------------------------------------------------------------------

const NAMED = `SELECT h.*, v.VouTypeNameLan1, v.VouTypeNameLan2, v.VouTypeNameLan3, v.VouTypeNameLan4, (SELECT InvoiceBarcode
  FROM bfruInvoiceHeader b WHERE b.InvoiceType = h.InvoiceType AND b.InvoiceNumber = h.InvoiceNumber) AS InvoiceBarcode`;
const WITH_NAMES = 'LEFT JOIN bfrdOwnerVou v ON v.VouTypeID = h.InvoiceType';

const KNOWN = sql<ListedInvoice, [customerId: number]>`
  ${NAMED} FROM bfrdInvoiceHistory h ${WITH_NAMES} WHERE h.CustomerID = ? ORDER BY h.Id`;

/** Invoices of this device. They have no id yet, which the company gives. */
const OWN = sql<ListedInvoice, [customerId: number]>`
  ${NAMED} FROM (
    SELECT 0 AS InvoiceID, InvoiceType, InvoiceNumber, NULL AS InvoiceGuid, InvoiceDate, CustomerID, InvoiceTotalVal,
      0 AS LiableOwnerID, ShippingAddressID, IsNetPrice, Id
    FROM bfruInvoiceHeader i WHERE CustomerID = ? AND InvoiceStatusID = 'A' AND NOT EXISTS (SELECT 1
      FROM bfrdInvoiceHistory k WHERE k.InvoiceType = i.InvoiceType AND k.InvoiceNumber = i.InvoiceNumber)
  ) h ${WITH_NAMES} ORDER BY h.Id`;

/** Where the device has no header of an invoice, the company's setting says whether its prices are spread. */
const OUTSTANDING = sql<ListedInvoice, [customerId: number, isNetPrice: number]>`
  ${NAMED} FROM (
    SELECT COALESCE(k.InvoiceID, 0) AS InvoiceID, o.InvoiceType, o.InvoiceNumber, k.InvoiceGuid, o.InvoiceDate, o.CustomerID,
      COALESCE(k.InvoiceTotalVal, SUM(o.InvoiceItemTotalVal)) AS InvoiceTotalVal, 0 AS LiableOwnerID, k.ShippingAddressID,
      COALESCE(k.IsNetPrice, own.IsNetPrice, ?2) AS IsNetPrice
    FROM bfrdOutstandingInvoiceDetail o
    LEFT JOIN bfrdInvoiceHistory k ON k.InvoiceType = o.InvoiceType AND k.InvoiceNumber = o.InvoiceNumber
    LEFT JOIN bfruInvoiceHeader own ON own.InvoiceType = o.InvoiceType AND own.InvoiceNumber = o.InvoiceNumber
    WHERE o.CustomerID = ?1 AND COALESCE(own.InvoiceStatusID, 'A') = 'A'
    GROUP BY o.InvoiceType, o.InvoiceNumber
  ) h ${WITH_NAMES}`;

const isNetPriced = ({ tolka }: App): 0 | 1 =>
  tolka.getSetting('ReturnFromInvoicePricingMode', 1) === SPREAD ? 0 : 1;

/** The invoices that the company has told of, in its order. */
export const listKnownInvoices = (tx: Transaction, customerId: number): Promise<ListedInvoice[]> =>
  tx.getData(KNOWN, customerId);

const HOLDING = sql<{ InvoiceType: number; InvoiceNumber: string }, [customerId: number, itemIds: string]>`
  SELECT h.InvoiceType, h.InvoiceNumber FROM bfrdInvoiceHistory h JOIN bfrdInvoiceDetailHistory d ON d.InvoiceID = h.InvoiceID
    WHERE h.CustomerID = ?1 AND d.ItemID IN (SELECT value FROM json_each(?2))
  UNION SELECT h.InvoiceType, h.InvoiceNumber FROM bfruInvoiceHeader h
    JOIN bfruInvoiceDetail d ON d.InvoiceType = h.InvoiceType AND d.InvoiceNumber = h.InvoiceNumber
    WHERE h.CustomerID = ?1 AND d.ItemID IN (SELECT value FROM json_each(?2))
  UNION SELECT InvoiceType, InvoiceNumber FROM bfrdOutstandingInvoiceDetail
    WHERE CustomerID = ?1 AND ItemID IN (SELECT value FROM json_each(?2))`;

/** The newest first; where items are named, those that hold one of them. */
export async function listReturnable(
  app: App,
  tx: Transaction,
  customerId: number,
  mode: ListMode,
  itemIds: readonly number[] = [],
): Promise<ListedInvoice[]> {
  const invoices =
    mode === ListMode.outstanding
      ? await tx.getData(OUTSTANDING, customerId, isNetPriced(app))
      : [...(await tx.getData(KNOWN, customerId)), ...(await tx.getData(OWN, customerId))];
  invoices.sort((a, b) => b.InvoiceDate.localeCompare(a.InvoiceDate));
  if (itemIds.length === 0) return invoices;
  const holding = new Set((await tx.getData(HOLDING, customerId, JSON.stringify(itemIds))).map(invoiceKeyOf));
  return invoices.filter((invoice) => holding.has(invoiceKeyOf(invoice)));
}

// One of them ---------------------------------------------------------------------------------------------------------

type ById = [invoiceId: number];
const LINES = sql<EarlierLine, ById>`SELECT * FROM bfrdInvoiceDetailHistory WHERE InvoiceID = ? ORDER BY Id`;
const SERIALS = sql<
  EarlierSerial,
  ById
>`SELECT * FROM bfrdInvoiceSerialDetailHistory WHERE InvoiceID = ? ORDER BY Id`;
const BATCHES = sql<
  EarlierBatch,
  ById
>`SELECT * FROM bfrdInvoiceBatchDetailHistory WHERE InvoiceID = ? ORDER BY Id`;

type ByNumber = [type: number, number: string];
const OF_NUMBER = 'd.InvoiceType = ? AND d.InvoiceNumber = ? ORDER BY d.Id';
const OWN_LINES = sql<EarlierLine, ByNumber>`
  SELECT d.*, 0 AS InvoiceID, 1 AS IsNetPrice FROM bfruInvoiceDetail d WHERE ${OF_NUMBER}`;
const OWN_SERIALS = sql<EarlierSerial, ByNumber>`
  SELECT 0 AS InvoiceID, d.ItemID, d.ItemBatch FROM bfruInvoiceDetail d
  JOIN bfrdItem i ON i.ItemID = d.ItemID AND ${HAS_NUMBERED_PIECES} WHERE ${OF_NUMBER}`;
const OWN_BATCHES = sql<EarlierBatch, ByNumber>`
  SELECT 0 AS InvoiceID, d.ItemID, d.BatchID, d.InvoiceItemQty, d.InvoiceItemQty AS InvoiceItemBatchQty,
    d.InvoiceItemBonusProQty AS InvoiceItemProQty, d.InvoiceItemBonusCustomQty
  FROM bfruInvoiceBatchDetail d WHERE ${OF_NUMBER}`;
const OUTSTANDING_LINES = sql<OutstandingLine, ByNumber>`
  SELECT d.* FROM bfrdOutstandingInvoiceDetail d WHERE ${OF_NUMBER}`;

type Header = ReferencedInvoice['InvoiceHeader'];

const BY_NUMBER = sql<Pick<EarlierInvoice, 'InvoiceID' | 'InvoiceGuid' | 'IsNetPrice'>, ByNumber>`
  SELECT InvoiceID, InvoiceGuid, IsNetPrice FROM bfrdInvoiceHistory WHERE InvoiceType = ? AND InvoiceNumber = ?`;

/** All that an invoice says of its goods, without what has come back since. Nothing where the device does not know them. */
export async function readEarlierInvoice(
  app: App,
  tx: Transaction,
  customerId: number,
  mode: ListMode,
  picked: Header,
  isRequest: boolean,
): Promise<ReferencedInvoice | undefined> {
  // A download may have brought what was only known here, less what has come back from it.
  const known = await tx.getRecord(BY_NUMBER, picked.InvoiceType, picked.InvoiceNumber);
  const header = { ...picked, ...known };
  const { InvoiceID, InvoiceNumber, InvoiceType } = header;
  const ofNumber: ByNumber = [InvoiceType, InvoiceNumber];
  const isKnown = InvoiceID > 0;
  const InvoiceDetail =
    mode === ListMode.outstanding
      ? (await tx.getData(OUTSTANDING_LINES, ...ofNumber)).map((line) => asEarlier(line, header, app))
      : isKnown
        ? await tx.getData(LINES, InvoiceID)
        : await tx.getData(OWN_LINES, ...ofNumber);
  if (InvoiceDetail.length === 0) return undefined;
  const invoice: ReferencedInvoice = {
    InvoiceHeader: header,
    InvoiceDetail,
    InvoiceSerialDetail: isKnown
      ? await tx.getData(SERIALS, InvoiceID)
      : await tx.getData(OWN_SERIALS, ...ofNumber),
    InvoiceBatchDetail: isKnown
      ? await tx.getData(BATCHES, InvoiceID)
      : await tx.getData(OWN_BATCHES, ...ofNumber),
    ...(await readInvoicePromotions(tx, header)),
  };
  // What is read from the rows of this device has never been lowered by anybody.
  const ofLines = isKnown || mode === ListMode.outstanding ? 'data' : 'nobody';
  const ofBatches = isKnown ? 'data' : 'nobody';
  return leftOf(
    invoice,
    [
      ...(await readReturnedGoods(tx, customerId, ofLines)),
      ...(await readRequestedGoods(tx, customerId, isRequest)),
    ],
    await readReturnedBatches(tx, customerId, ofBatches),
    (value) => app.utils.toMoney(value),
  );
}

/** The company counts what has come back by each line. */
function asEarlier(line: OutstandingLine, { InvoiceID, IsNetPrice }: Header, { utils }: App): EarlierLine {
  const sold = {
    ...line,
    InvoiceID,
    IsNetPrice,
    ItemNumber: '',
    InvoiceItemCWQty: 0,
    InvoiceItemLoyaltyDiscountVal: 0,
  };
  const { ReturnItemTaxBonusVal, ReturnItemTaxVal, ReturnItemTotalVal, ...goods } = line;
  const isTold = ReturnItemTaxBonusVal !== null && ReturnItemTaxVal !== null && ReturnItemTotalVal !== null;
  const back: ReturnedGoods = {
    ...goods,
    ReturnItemCWQty: 0,
    ...(isTold && { ReturnItemTaxBonusVal, ReturnItemTaxVal, ReturnItemTotalVal }),
  };
  return withoutReturned([sold], [back], (value) => utils.toMoney(value))[0]!;
}

/** An invoice without goods that have come back from it. */
export function leftOf(
  invoice: ReferencedInvoice,
  returned: readonly ReturnedGoods[],
  ofBatches: readonly ReturnedBatch[],
  toMoney: (value: number) => number,
): ReferencedInvoice {
  const goods = returned.filter(isFrom(invoice.InvoiceHeader));
  const batches = ofBatches.filter(isFrom(invoice.InvoiceHeader));
  const isBack = ({ ItemID, ItemBatch }: EarlierSerial) =>
    goods.some((one) => one.ItemID === ItemID && one.ItemBatch === ItemBatch);
  const InvoiceDetail = withoutReturned(invoice.InvoiceDetail, goods, toMoney);
  const { InvoicePromotionDefinition = [], InvoicePromotionOutput = [] } = invoice;
  return {
    ...invoice,
    InvoiceDetail,
    // Some companies do not tell what promotions took off each line.
    InvoicePromotionOutput:
      promotedOff(invoice.InvoiceDetail) > 0
        ? stillGiven(InvoicePromotionOutput, InvoicePromotionDefinition, InvoiceDetail, toMoney)
        : InvoicePromotionOutput,
    InvoiceSerialDetail: invoice.InvoiceSerialDetail.filter((serial) => !isBack(serial)),
    InvoiceBatchDetail: invoice.InvoiceBatchDetail.map((batch) => {
      const same = batches.filter(
        ({ ItemID, BatchID }) => ItemID === batch.ItemID && BatchID === batch.BatchID,
      );
      const left = (
        quantity: number,
        of: 'ReturnItemQty' | 'ReturnItemBonusCustomQty' | 'ReturnItemBonusProQty',
      ) =>
        Math.max(
          0,
          same.reduce((rest, one) => rest - one[of], quantity),
        );
      return {
        ...batch,
        InvoiceItemQty: left(batch.InvoiceItemQty, 'ReturnItemQty'),
        InvoiceItemBatchQty: left(batch.InvoiceItemBatchQty, 'ReturnItemQty'),
        InvoiceItemProQty: left(batch.InvoiceItemProQty, 'ReturnItemBonusProQty'),
        InvoiceItemBonusCustomQty: left(batch.InvoiceItemBonusCustomQty, 'ReturnItemBonusCustomQty'),
      };
    }),
  };
}

const promotedOff = (lines: readonly EarlierLine[]): number =>
  sumOf(lines, ({ InvoiceItemPromotionDiscountVal }) => InvoiceItemPromotionDiscountVal);

/**
 * What promotions gave, as far as they still take it off these lines: goods that came back together with those of other invoices have
 * taken their share of it along.
 */
export function stillGiven<Given extends StoredOutput>(
  given: readonly Given[],
  promotions: readonly Pick<Promotion, 'ProID' | 'ProApplyDiscountAsCreditNote'>[],
  lines: readonly EarlierLine[],
  toMoney: (value: number) => number,
): Given[] {
  // What comes as a credit note is on no line.
  const credited = new Set(
    promotions.filter((one) => one.ProApplyDiscountAsCreditNote).map(({ ProID }) => ProID),
  );
  const discounts = given.map(({ ProID, TotalDiscountVal }) => (credited.has(ProID) ? 0 : TotalDiscountVal));
  const all = sumOf(discounts, (value) => value);
  const shares = spread(toMoney(Math.min(all, promotedOff(lines))), discounts, toMoney);
  return given.map((output, index) =>
    credited.has(output.ProID) ? output : { ...output, TotalDiscountVal: shares[index]! },
  );
}

// Sales of each item --------------------------------------------------------------------------------------------------

/** A line of an invoice, with what names the invoice. */
export type SoldBefore = EarlierLine & Pick<EarlierInvoice, 'InvoiceType' | 'InvoiceNumber' | 'InvoiceDate'>;

const KNOWN_SALES = sql<SoldBefore, [customerId: number]>`
  SELECT d.*, h.InvoiceType, h.InvoiceNumber, h.InvoiceDate
  FROM bfrdInvoiceHistory h JOIN bfrdInvoiceDetailHistory d ON d.InvoiceID = h.InvoiceID
  WHERE h.CustomerID = ? ORDER BY h.InvoiceDate DESC, d.Id`;

/** Sales of this device that the company has not told of. */
const OWN_SALES = sql<SoldBefore, [customerId: number, withSent: 0 | 1]>`
  SELECT d.*, 0 AS InvoiceID, 1 AS IsNetPrice, h.InvoiceDate
  FROM bfruInvoiceHeader h JOIN bfruInvoiceDetail d ON d.InvoiceType = h.InvoiceType AND d.InvoiceNumber = h.InvoiceNumber
  WHERE h.CustomerID = ?1 AND h.InvoiceStatusID = 'A' AND (?2 OR h._IsUploaded IS NOT 1) AND NOT EXISTS (SELECT 1
    FROM bfrdInvoiceHistory k WHERE k.InvoiceType = h.InvoiceType AND k.InvoiceNumber = h.InvoiceNumber)
  ORDER BY h.InvoiceDate DESC, d.Id`;

/** What a customer has left of all that he has bought, the newest first. */
export async function readEarlierSales(
  app: App,
  tx: Transaction,
  customerId: number,
  isRequest: boolean,
): Promise<EarlierSale[]> {
  const known = await tx.getData(KNOWN_SALES, customerId);
  const back = await readReturnedGoods(tx, customerId);
  const requested = await readRequestedGoods(tx, customerId, isRequest);
  const own = await readOwnSales(app, tx, customerId, 1, requested);
  return newestFirst([...salesLeft(app, known, [...back, ...requested]), ...own]);
}

/** The sales that only this device knows: the downloaded data does not have them, or the company itself has not received them. */
export async function readOwnSales(
  app: App,
  tx: Transaction,
  customerId: number,
  withSent: 0 | 1 = 1,
  requested: readonly ReturnedGoods[] = [],
): Promise<EarlierSale[]> {
  const own = await tx.getData(OWN_SALES, customerId, withSent);
  // Nobody has lowered them by what came back.
  const back = await readReturnedGoods(tx, customerId, 'nobody');
  return salesLeft(app, own, [...back, ...requested]);
}

export const newestFirst = (sales: readonly EarlierSale[]): EarlierSale[] =>
  [...sales].sort((a, b) => b.InvoiceDate.localeCompare(a.InvoiceDate));

/**
 * What is left of these sales, without what has come back. Where a return names several invoices, the first of them that has any left has
 * it.
 */
export function salesLeft(
  { utils }: Pick<App, 'utils'>,
  lines: readonly SoldBefore[],
  returned: readonly ReturnedGoods[],
): EarlierSale[] {
  const invoices = new Map<string, SoldBefore[]>();
  for (const line of lines) {
    const known = invoices.get(invoiceKeyOf(line));
    const own = { ...withTaxes(line) };
    if (known) known.push(own);
    else invoices.set(invoiceKeyOf(line), [own]);
  }
  for (const goods of byDocument(returned)) {
    const numbers = goods.InvoiceNumber.split(',').map((InvoiceNumber) => ({ ...goods, InvoiceNumber }));
    const named = [...invoices.values()].filter(([line]) => numbers.some(isFrom(line!)));
    let rest = goods;
    for (const invoice of named) rest = takeBack(invoice, rest, (value) => utils.toMoney(value));
  }
  return [...invoices.values()].flatMap(salesOf);
}

/** What is left of the items of one invoice. */
function salesOf(lines: readonly SoldBefore[]): EarlierSale[] {
  const { InvoiceDate, InvoiceID, InvoiceNumber, InvoiceType, IsNetPrice } = lines[0]!;
  const sold = soldLines({ InvoiceHeader: { InvoiceType, IsNetPrice }, InvoiceDetail: lines });
  return [...sold]
    .map(([ItemID, line]): EarlierSale => {
      const ItemQty = returnableQty(line);
      const { InvoiceItemPrice: ItemPrice, promotionVal = 0 } = line;
      return {
        ItemID,
        InvoiceID,
        InvoiceType,
        InvoiceNumber,
        InvoiceDate,
        ItemQty,
        ItemPrice,
        promotionVal,
        pointsVal: ItemQty > 0 ? (line.InvoiceItemLoyaltyDiscountVal ?? 0) / ItemQty : 0,
        ItemDiscountPer: line.ItemDiscountPer + (ItemPrice > 0 ? promotionVal / ItemPrice : 0),
        ofPiece: { ...line.ofPiece!, discounts: [...line.ofPiece!.discounts, promotionVal] },
        CashDiscountPer: line.CashDiscountPer,
        ItemTaxPer: line.ItemTaxPer,
        taxRounding: line.taxRounding,
        isGiven: line.isGiven,
      };
    })
    .filter(({ ItemQty }) => ItemQty > 0);
}
