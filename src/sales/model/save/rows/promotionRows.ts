/** What the documents of a voucher give by promotions, and by which lines it was earned. */
import {
  type EarnedPromotion,
  outputsOf,
  type PromotionOutput,
  ProType,
} from '../../../promotions/engine/EarnedPromotion.ts';
import type { Voucher } from '../../Voucher.ts';
import { PRICED_PARTS, type PricedPart } from '../../voucherKinds.ts';
import type { RowsOf } from '../draft.ts';
import type { Stamp } from '../stamp.ts';
import { documentOf } from '../voucherDocuments.ts';

/**
 * Collects the promotion rows of a voucher over its priced parts, each part under the number of
 * its own document. rowsOfPart picks the outputs that were really given and passes them to
 * goodsOf, pointsOf, inputsOf and accumulatedBy, which each shape one table and merge duplicates
 * through addedUp. The four lists of each part are then joined table by table.
 */
export const promotionRows: RowsOf = (voucher, stamp) => {
  const documents = PRICED_PARTS.map((part) => rowsOfPart(part, voucher, stamp));
  return {
    bfruProOutput: documents.flatMap(({ outputs }) => outputs),
    bfruProInput: documents.flatMap(({ inputs }) => inputs),
    bfruPromotionLoyaltyProgramPointOutput: documents.flatMap(({ points }) => points),
    bfruAccumulatedPeriodPromotion: documents.flatMap(({ accumulated }) => accumulated),
  };
};

function rowsOfPart(part: PricedPart, voucher: Voucher, { date, madeBy, numbers }: Stamp) {
  const vou = numbers[documentOf[part]];
  // An output that was earned but has neither a quantity nor a discount entered leaves no trace in
  // any of the four tables.
  const given = outputsOf(voucher.promotions?.[part] ?? []).filter(
    ({ EnteredProQty, EnteredProDiscount }) => EnteredProQty > 0 || EnteredProDiscount > 0,
  );
  // The caller flattens all four lists of each part, so a part without a document or gifts must
  // still hand over empty ones.
  if (!vou || given.length === 0) return { outputs: [], inputs: [], points: [], accumulated: [] };
  const document = { DocumentTypeID: vou.VouTypeID, DocumentNumber: vou.VouNumber, DocumentStatusID: 'A' };
  const { CustomerID } = voucher.terms;
  // Without a delivery this is an empty set, and then only returns are kept from counting.
  const ordered = new Set(voucher.delivery?.promised.definitions.map(({ ProID }) => ProID));
  /** What was ordered has counted then. */
  const countOf = (ProID: number) => ({ IsIssued: part === 'Return' || ordered.has(ProID) ? 0 : 1 });
  const { RouteID, TodayRouteID } = madeBy;
  const rest = { CustomerID, DocumentDate: date, RouteID, TodayRouteID };
  // Outputs with IsIssued 0 are still saved as goods or points, but they must not raise the period
  // count a second time.
  const counted = given.filter((output) => countOf(promotionOf(output).ProID).IsIssued);
  return {
    outputs: goodsOf(given, voucher).map((row) => ({ ...document, ...row, ...rest, ...countOf(row.ProID) })),
    inputs: inputsOf(given).map((row) => ({ ...document, ...row })),
    points: pointsOf(given).map((row) => ({ ...document, ...row, CustomerID, ...countOf(row.ProID) })),
    accumulated: accumulatedBy(counted).map((row) => ({
      ...document,
      ...row,
      CustomerID,
      AccumulatedPeriodExecuationDate: date,
    })),
  };
}

type Outputs = readonly PromotionOutput[];
const promotionOf = ({ parentData }: { parentData: EarnedPromotion }) => parentData.proData;

/**
 * Items with neither quantity nor discount are dropped. If two outputs of one promotion give 2 and
 * 3 pieces of the same item and batch, one row with TotalBonusQty 5 remains. The price is 0 when
 * the voucher has no such line or the line has no selling price.
 */
const goodsOf = (given: Outputs, voucher: Voucher) =>
  addedUp(
    given.flatMap((output) =>
      output.promotionItemList
        .filter(({ ItemID, ItemQty, ItemDiscount }) => ItemID && (ItemQty > 0 || ItemDiscount > 0))
        .map(({ ItemID, BatchID, ItemQty, ItemDiscount }) => ({
          ProID: promotionOf(output).ProID,
          ProGuid: promotionOf(output).ProGuid,
          ItemID,
          BatchID,
          TotalBonusQty: ItemQty,
          TotalDiscountVal: ItemDiscount,
          ItemPrice: voucher.line(ItemID)?.selling?.PListSellPrice1 ?? 0,
        })),
    ),
    ['ProID', 'ItemID', 'BatchID'],
    ['TotalBonusQty', 'TotalDiscountVal'],
  );

const pointsOf = (given: Outputs) =>
  addedUp(
    given.flatMap((output) =>
      output.promotionItemList
        .filter(({ LoyaltyProgramID, ItemQty }) => LoyaltyProgramID && ItemQty > 0)
        .map(({ LoyaltyProgramID, ItemQty }) => ({
          ProID: promotionOf(output).ProID,
          ProGuid: promotionOf(output).ProGuid,
          LoyaltyProgramID,
          PointQty: ItemQty,
          AccumulatedPeriodID: promotionOf(output).AccumulatedPeriodID ?? null,
        })),
    ),
    ['ProID', 'LoyaltyProgramID'],
    ['PointQty'],
  );

/** All outputs of a promotion were earned by the same lines. */
const inputsOf = (given: Outputs) =>
  addedUp(
    [...new Map(given.map((output) => [promotionOf(output).ProID, output]))].flatMap(([ProID, { input }]) =>
      input.map(({ ItemId, ...entry }) => ({ ProID, ItemID: ItemId, ...entry })),
    ),
    ['ProID', 'ItemID', 'ConditionIndex'],
    ['InputQty', 'InputValue'],
  );

/** Promotions that look back on a period count how often they were earned in it. */
const accumulatedBy = (given: Outputs) =>
  addedUp(
    given.flatMap((output) => {
      const { AccumulatedPeriodID, ProID } = promotionOf(output);
      // The empty array vanishes in flatMap, so only points outputs of a promotion with a period
      // are counted.
      if (output.ProType !== ProType.Points || !AccumulatedPeriodID) return [];
      return { AccumulatedPeriodID, PromotionID: ProID, PromotionRatio: output.ratio };
    }),
    ['PromotionID'],
    ['PromotionRatio'],
  );

/** One row for each key, with the amounts of all that have it. */
function addedUp<Row extends object>(
  rows: readonly Row[],
  key: readonly (keyof Row)[],
  amounts: readonly (keyof Row)[],
): Row[] {
  // A Map keeps the place of a key's first row, so merging does not change the order of the rest.
  const known = new Map<string, Row>();
  for (const row of rows) {
    // JSON keeps the columns apart, so 1 and 23 do not meet 12 and 3. A missing value and null
    // both become null here and share a row.
    const name = JSON.stringify(key.map((column) => row[column]));
    const before = known.get(name);
    const sums = before && amounts.map((column) => [column, Number(before[column]) + Number(row[column])]);
    // Columns outside the key and the amounts come from the latest row; the sums are spread last
    // so that they replace its own amounts.
    known.set(name, { ...row, ...(sums && Object.fromEntries(sums)) });
  }
  return [...known.values()];
}
