/** How much of each item a customer usually needs by now. An invoice can begin with it. */
import type { App } from '../../../app.ts';
import type { Transaction } from '../../../data/database/Transaction.ts';
import { sql } from '../../../data/sql.ts';
import type { SuggestedOrder } from '../../../data/tables/customerItems.ts';
import type { VoucherKind } from '../kinds.ts';

type Suggestion = Pick<SuggestedOrder, 'ItemID' | 'SuggestedQuantity'>;

const SUGGESTIONS = sql<Suggestion, [customerId: number]>`
  SELECT ItemID, SuggestedQuantity FROM bfrdCustomerSuggestedOrder WHERE CustomerID = ? AND SuggestedQuantity > 0`;

/** The value of `InvoiceClassDiscountMode` with which nothing is suggested. */
const SUGGESTS_NOTHING = 5;

export const suggests = ({ tolka }: App, kind: VoucherKind): boolean =>
  kind.suggestsQuantities && tolka.getSetting('InvoiceClassDiscountMode', 0) !== SUGGESTS_NOTHING;

export const readSuggestions = async (
  tx: Transaction,
  customerId: number,
): Promise<ReadonlyMap<number, number>> => quantitiesOf(await tx.getData(SUGGESTIONS, customerId));

export const quantitiesOf = (suggestions: readonly Suggestion[]): ReadonlyMap<number, number> =>
  new Map(
    suggestions
      .filter(({ SuggestedQuantity }) => SuggestedQuantity > 0)
      .map(({ ItemID, SuggestedQuantity }) => [ItemID, SuggestedQuantity]),
  );
