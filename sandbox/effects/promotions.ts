/** What was given by promotions counts towards their limits, and the points that customers have earned are theirs. */
import { toTolkaDate, toTolkaString } from '../../src/base/dates.ts';
import type {
  LoyaltyProgramCustomer,
  LoyaltyProgramTier,
  PointTransaction,
} from '../../src/data/tables/loyaltyProgrammes.ts';
import {
  bfrdAccumulatedPeriodPromotion,
  type PointOutput,
  type PromotionRow,
  type ProOutput,
} from '../../src/data/tables/promotions.ts';
import { periodOf } from '../../src/sales/promotions/issuedBonus.ts';
import { type CompanyData, tableOf, withColumns } from '../data.ts';
import { type Effect, effect, type Work } from '../effect.ts';

/**
 * Reads the uploaded invoice, return and order headers, and lets a promotion output through only
 * if its document is among them and not cancelled. The outputs that pass raise the issued bonus
 * totals and the execution counts, and those with points also become point transactions. Headers
 * and outputs meet through a text key of type and number, so both sides must build it alike.
 */
type Documented = { DocumentTypeID: number; DocumentNumber: string; DocumentStatusID: string };

const HEADERS = ['Invoice', 'Return', 'Order'];
const CANCELLED = ['C', 'L'];

const keyOf = ({ DocumentTypeID, DocumentNumber }: Documented) => `${DocumentTypeID} ${DocumentNumber}`;

const addPromotions: Effect = (data, work) => {
  // The column names are put together from the document name, which gives three differently named
  // headers one common shape.
  const headers = HEADERS.flatMap((name) =>
    work.uploaded(`bfru${name}Header`).map((row) => ({
      isReturn: name === 'Return',
      isSold: name !== 'Order',
      isValid: !CANCELLED.includes(String(row[`${name}StatusID`])),
      date: String(row[`${name}Date`]),
      key: `${row[`${name}Type`]} ${row[`${name}Number`]}`,
    })),
  );
  const valid = new Map(headers.filter(({ isValid }) => isValid).map((header) => [header.key, header]));
  // Two conditions must hold: the output's own status is 'A', and its document is in `valid`.
  const of = <Row extends Documented>(table: string): Row[] =>
    work.uploaded<Row>(table).filter((row) => row.DocumentStatusID === 'A' && valid.has(keyOf(row)));

  const outputs = of<ProOutput>('bfruProOutput');
  const points = of<PointOutput>('bfruPromotionLoyaltyProgramPointOutput');
  countBonus(data, outputs);
  // Goods and points are counted in one call, so a promotion that gave both on one document counts
  // once.
  countExecutions(data, work, [...outputs, ...points]);
  tableOf(data, bfrdAccumulatedPeriodPromotion.name).push(
    ...of('bfruAccumulatedPeriodPromotion').map((row) =>
      withColumns<object>(bfrdAccumulatedPeriodPromotion, row),
    ),
  );
  // Orders and quotations only promise them.
  for (const output of points) {
    // The key is sure to be found, since `of` kept only rows whose key is in `valid`.
    const header = valid.get(keyOf(output))!;
    if (header.isSold) givePoints(data, output, header);
  }
};
export default effect(addPromotions);

function countBonus(data: CompanyData, outputs: readonly ProOutput[]): void {
  const promotions = new Map(tableOf<PromotionRow>(data, 'bfrdPromotion').map((one) => [one.ProID, one]));
  const groups = tableOf<{ CustomerID: number; CustomerGroupID: number }>(data, 'bfrdCustomerGroupDetail');
  for (const { ProID, CustomerID, DocumentDate, IsIssued, ...output } of outputs) {
    const promotion = promotions.get(ProID);
    if (!promotion || !IsIssued) continue;
    // Only the first group found for the customer is credited; without one, the group total is
    // left out.
    const CustomerGroupID = groups.find((one) => one.CustomerID === CustomerID)?.CustomerGroupID;
    // With an ItemPrice of 10, a bonus quantity of 2 and a discount of 5, TotalBonusAndValue is 10
    // * 2 + 5 = 25.
    const row = {
      ProID,
      ...periodOf(promotion, DocumentDate),
      TotalBonusQty: output.TotalBonusQty,
      TotalValue: output.TotalDiscountVal,
      TotalBonusAndValue: output.ItemPrice * output.TotalBonusQty + output.TotalDiscountVal,
    };
    add(data, 'bfrdProOwnerIssuedBonus', row);
    add(data, 'bfrdProCustomerIssuedBonus', { CustomerID, ...row });
    if (CustomerGroupID) add(data, 'bfrdProCustomerGroupIssuedBonus', { CustomerGroupID, ...row });
  }
}

/** To the row of the same promotion, period and customer. */
function add(data: CompanyData, table: string, row: Record<string, string | number | null>): void {
  const rows = tableOf<typeof row>(data, table);
  const isTotal = (column: string) => column.startsWith('Total');
  // Columns that start with "Total" are summed and all others form the key. A new column must
  // follow this naming, or it will split the rows or be left out of the sums.
  const same = rows.find((one) =>
    Object.keys(row).every((column) => isTotal(column) || one[column] === row[column]),
  );
  if (!same) rows.push(row);
  else
    for (const column of Object.keys(row).filter(isTotal))
      same[column] = Number(same[column]) + Number(row[column]);
}

/** Once for each document, whatever it gave. */
function countExecutions(
  data: CompanyData,
  { now }: Work,
  given: readonly (Documented & { CustomerID: number; ProID: number; IsIssued: 0 | 1 })[],
): void {
  // The set holds document keys, so two outputs of one promotion on the same invoice give a count
  // of 1.
  const counts = new Map<string, { CustomerID: number; ProID: number; documents: Set<string> }>();
  for (const output of given) {
    const { CustomerID, ProID } = output;
    const count = counts.get(`${CustomerID} ${ProID}`) ?? { CustomerID, ProID, documents: new Set() };
    // An output that was not issued still creates the entry, which can then be written with a
    // count of 0.
    if (output.IsIssued) count.documents.add(keyOf(output));
    counts.set(`${CustomerID} ${ProID}`, count);
  }
  tableOf(data, 'bfrdPromotionExecutionCount').push(
    ...[...counts.values()].map(({ documents, ...key }) => ({
      ...key,
      ProExecutionCount: documents.size,
      LastCalculationTime: toTolkaString(now),
    })),
  );
}

const YEAR = 365;

function givePoints(
  data: CompanyData,
  output: PointOutput,
  { date, isReturn }: { date: string; isReturn: boolean },
): void {
  const { CustomerID, DocumentNumber, DocumentTypeID, LoyaltyProgramID, ProID } = output;
  const member = tableOf<LoyaltyProgramCustomer>(data, 'bfrdLoyaltyProgramCustomer').find(
    (one) => one.CustomerID === CustomerID && one.LoyaltyProgramID === LoyaltyProgramID,
  );
  const tier = tableOf<LoyaltyProgramTier>(data, 'bfrdLoyaltyProgramTier').find(
    (one) => one.LoyaltyProgramTierID === member?.LoyaltyProgramTierID,
  );
  // Points need the value of a tier, so a customer who is no member, or whose tier is unknown,
  // gets none.
  if (!tier) return;
  // A return of 20 points at a tier value of 0.5 is booked as -20 points worth -10.
  const PointQty = isReturn ? -output.PointQty : output.PointQty;
  const expires = toTolkaDate(date)!;
  // setDate carries days over into later months and years. The step is 365 days, not a calendar
  // year: from 1 March 2023 it leads to 29 February 2024.
  expires.setDate(expires.getDate() + YEAR);
  tableOf<PointTransaction>(data, 'bfrdLoyaltyProgramCustomerPointBalance').push({
    PointTransactionID: `${DocumentTypeID}-${DocumentNumber}-${ProID}-${LoyaltyProgramID}`,
    CustomerID,
    LoyaltyProgramID,
    LoyaltyProgramTierID: tier.LoyaltyProgramTierID,
    LoyaltyProgramTierPointValue: tier.LoyaltyProgramTierPointValue,
    DocumentTypeID,
    DocumentNumber,
    PointQty,
    PointValue: PointQty * tier.LoyaltyProgramTierPointValue,
    PointExpiryDate: toTolkaString(expires),
    PointTransactionDate: date,
    PointTransactionFiscDate: date,
    RefPointTransactionID: null,
    RefPointTransactionDate: null,
  });
}
