/** What an invoice gave by promotions is known with it, so that it can be taken back when its goods are returned. */
import type { EarlierInvoice, EarlierLine } from '../../src/data/tables/earlierInvoices.ts';
import {
  bfrdInvoicePromotionDefinitionHistory as definitions,
  type EarlierOutput,
  bfrdInvoicePromotionOutputHistory as outputs,
  type PromotionRow,
  bfrdInvoicePromotionPointHistory as points,
} from '../../src/data/tables/promotions.ts';
import { stillGiven } from '../../src/sales/model/returns/readSoldBefore.ts';
import { tableOf, withColumns } from '../data.ts';
import { effect } from '../effect.ts';
import type { Uploaded } from '../records.ts';

/** What is uploaded, the table of what earlier invoices gave, and what tells its rows apart. */
const kinds = [
  {
    from: 'bfruProOutput',
    to: outputs,
    key: ['ProID', 'ItemID', 'BatchID'],
    amounts: ['TotalBonusQty', 'TotalDiscountVal'],
  },
  {
    from: 'bfruPromotionLoyaltyProgramPointOutput',
    to: points,
    key: ['ProID', 'LoyaltyProgramID'],
    amounts: ['PointQty'],
  },
];

/**
 * Rounds to two decimals; handed to `stillGiven` as its rounding rule.
 */
const money = (value: number): number => Math.round(value * 100) / 100;

/**
 * First writes for each earlier invoice what its promotions gave, less what its returns took back.
 * The bonus outputs then pass through `stillGiven`, and the promotion definitions come last,
 * because they depend on the rows that remain.
 */
export default effect((data, { uploaded }) => {
  const returns = uploaded('bfruReturnHeader').filter(({ ReturnStatusID }) => ReturnStatusID === 'A');
  for (const { from, to, key, amounts } of kinds) {
    const given = uploaded(from).filter(({ DocumentStatusID }) => DocumentStatusID === 'A');
    // Serves invoices and returns alike, as the outputs of both are uploaded in the same table.
    const of = (type: unknown, number: unknown): Uploaded[] =>
      given.filter((row) => row.DocumentTypeID === type && row.DocumentNumber === number);
    for (const { InvoiceID, InvoiceNumber, InvoiceType } of tableOf<EarlierInvoice>(
      data,
      'bfrdInvoiceHistory',
    )) {
      // A return belongs here if it names this invoice by both type and number; its own outputs
      // are what came back.
      const back = returns
        .filter((row) => row.ReturnInvoiceType === InvoiceType && row.ReturnInvoiceNumber === InvoiceNumber)
        .flatMap(({ ReturnType, ReturnNumber }) => of(ReturnType, ReturnNumber));
      for (const row of of(InvoiceType, InvoiceNumber)) {
        const same = back.filter((one) => key.every((column) => one[column] === row[column]));
        // An output of 5 with returns of 2 and 1 leaves 2. The row is kept even when nothing is
        // left.
        const left = amounts.map((column) => [
          column,
          same.reduce((rest, one) => rest - Number(one[column]), Number(row[column])),
        ]);
        tableOf(data, to.name).push(withColumns(to, { ...row, ...Object.fromEntries(left), InvoiceID }));
      }
    }
  }
  // Goods that came back together with those of other invoices have taken their share of it along.
  const given = tableOf<EarlierOutput>(data, outputs.name);
  const lines = tableOf<EarlierLine>(data, 'bfrdInvoiceDetailHistory');
  const promotions = tableOf<PromotionRow>(data, 'bfrdPromotion');
  // Each invoice is worked out with only its own outputs and lines.
  const left = [...new Set(given.map(({ InvoiceID }) => InvoiceID))].flatMap((id) =>
    stillGiven(
      given.filter(({ InvoiceID }) => InvoiceID === id),
      promotions,
      lines.filter(({ InvoiceID }) => InvoiceID === id),
      money,
    ),
  );
  // `left` is complete before the array is emptied, and the table keeps the same array.
  given.splice(0, given.length, ...left);
  // Collected after the replacement above, so a promotion whose last output was dropped there
  // brings no definition, unless points still refer to it.
  const used = new Set(
    [outputs, points].flatMap(({ name }) => tableOf<Uploaded>(data, name)).map(({ ProGuid }) => ProGuid),
  );
  tableOf(data, definitions.name).push(
    ...tableOf<Uploaded>(data, 'bfrdPromotion')
      .filter(({ ProGuid }) => used.has(ProGuid))
      .map((promotion) => withColumns<object>(definitions, promotion)),
  );
});
