/** Reads what the engine has to know of a customer: his promotions, and what he has had of them. */
import { unpackedText } from '../../base/encodings.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import type { PromotionGroupRow, PromotionRow } from '../../data/tables/promotions.ts';
import type { History, Promotion } from './engine/promotion.ts';
import type { Issued } from './engine/selectPromotions.ts';
import {
  ACCUMULATED,
  ALL_PROMOTIONS,
  EXECUTIONS,
  GROUPS,
  ISSUED_BY_OWNER,
  ISSUED_TO_CUSTOMER,
  ISSUED_TO_GROUP,
  type Membership,
  PROGRAMMES,
  PROMOTIONS_OF_CUSTOMER,
  TEMPLATES,
} from './queries.ts';

/**
 * Filled by `readPromotions` in three rounds of queries: promotions with their templates and
 * groups, then the customer's own counts, memberships and ratios, then what has been issued. Rows
 * that are looked up by a number become maps.
 */
export interface KnownPromotions {
  promotionList: readonly Promotion[];
  /** The text of each kind of program. */
  templates: ReadonlyMap<number, string>;
  groups: readonly PromotionGroupRow[];
  programmes: ReadonlyMap<number, Membership>;
  /**
   * The intersection types `executions` as a writable Map, so whoever holds this object can update
   * the counts in place.
   */
  history: History & { executions: Map<number, number> };
  issued: Issued;
}

export async function readPromotions(
  tx: Transaction,
  customerId: number,
  now: string,
): Promise<KnownPromotions> {
  const [promotionList, templates, groups] = await Promise.all([
    getCustomerPromotion(tx, customerId),
    tx.getData(TEMPLATES),
    tx.getData(GROUPS),
  ]);
  const [executions, programmes, accumulated] = await Promise.all([
    tx.getData(EXECUTIONS, customerId),
    tx.getHash('LoyaltyProgramID', PROGRAMMES, customerId),
    tx.getData(ACCUMULATED, customerId),
  ]);
  // All three maps are keyed by `ProID` and asked with the same `now`. `ISSUED_BY_OWNER` gets no
  // customer, so `byOwner` is not narrowed to him.
  const [byOwner, toCustomer, toCustomerGroup] = await Promise.all([
    tx.getHash('ProID', ISSUED_BY_OWNER, now),
    tx.getHash('ProID', ISSUED_TO_CUSTOMER, customerId, now),
    tx.getHash('ProID', ISSUED_TO_GROUP, customerId, now),
  ]);
  // A membership whose `LoyaltyProgramCustomerIsActive` is not 1 stays in `history.programmes` as
  // false, while a programme without a row is absent. If rows repeat a `ProID`, the last one
  // counts in `executions` and `accumulated`.
  return {
    promotionList,
    templates: new Map(templates.map(({ ProTemplateID, ProJSTemplate }) => [ProTemplateID, ProJSTemplate])),
    groups,
    programmes,
    history: {
      executions: new Map(executions.map(({ ProID, ProExecutionCount }) => [ProID, ProExecutionCount])),
      programmes: new Map([...programmes].map(([id, one]) => [id, one.LoyaltyProgramCustomerIsActive === 1])),
      accumulated: new Map(accumulated.map(({ ProID, Ratio }) => [ProID, Ratio])),
    },
    issued: { byOwner, toCustomer, toCustomerGroup },
  };
}

export const getPromotion = async (tx: Transaction): Promise<PromotionRow[]> =>
  (await tx.getData(ALL_PROMOTIONS)).map(unpacked);

export const getCustomerPromotion = async (tx: Transaction, customerId: number): Promise<PromotionRow[]> =>
  (await tx.getData(PROMOTIONS_OF_CUSTOMER, customerId)).map(unpacked);

/**
 * Returns a copy, so the row that was read keeps its packed texts.
 */
function unpacked(promotion: PromotionRow): PromotionRow {
  const texts = ([1, 2, 3, 4] as const).map((number) => {
    const packed = promotion[`ProFullDescLan${number}`];
    // An empty or null description is passed on as it is and never reaches `unpackedText`.
    return [`ProFullDescLan${number}`, packed && unpackedText(packed)];
  });
  // The texts are spread last, or the packed ones would overwrite them.
  return { ...promotion, ...Object.fromEntries(texts) };
}
