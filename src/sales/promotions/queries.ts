/** What a customer can earn by promotions, and what he has had of them. */
import { sql } from '../../data/sql.ts';
import type { Customer } from '../../data/tables/customers.ts';
import type { LoyaltyProgram, LoyaltyProgramCustomer } from '../../data/tables/loyaltyProgrammes.ts';
import type {
  PromotionExecutionCount,
  PromotionGroupRow,
  PromotionRow,
  ProTemplate,
} from '../../data/tables/promotions.ts';
import type { ItemBatch } from '../../data/tables/stock.ts';
import type { Given, Limits } from './engine/selectPromotions.ts';

/** Of several groups of a customer the first one counts. */
const GROUP =
  '(SELECT CustomerGroupID FROM bfrdCustomerGroupDetail WHERE CustomerID = ?1 ORDER BY Id LIMIT 1)';

export const ALL_PROMOTIONS = sql<PromotionRow>`SELECT * FROM bfrdPromotion ORDER BY Id`;

export const PROMOTIONS_OF_CUSTOMER = sql<PromotionRow, [customerId: number]>`
  SELECT * FROM bfrdPromotion WHERE ProIsForAllCustomers = 1
    OR ProID IN (SELECT ProID FROM bfrdPromotionCustomer WHERE CustomerID = ?1)
    OR ProID IN (SELECT ProID FROM bfrdPromotionCustomerGroup WHERE CustomerGroupID = ${GROUP})
  ORDER BY Id`;

export const TEMPLATES = sql<ProTemplate>`SELECT * FROM bfrdProTemplate`;

export const GROUPS = sql<PromotionGroupRow>`SELECT * FROM bfrdPromotionGroup ORDER BY GroupID, Id`;

export const EXECUTIONS = sql<PromotionExecutionCount, [customerId: number]>`
  SELECT * FROM bfrdPromotionExecutionCount WHERE CustomerID = ?`;

export type Membership = Pick<LoyaltyProgramCustomer, 'LoyaltyProgramID' | 'LoyaltyProgramCustomerIsActive'> &
  Pick<LoyaltyProgram, `LoyaltyProgramDescLan${1 | 2 | 3 | 4}`>;

export const PROGRAMMES = sql<Membership, [customerId: number]>`
  SELECT c.LoyaltyProgramID, c.LoyaltyProgramCustomerIsActive, p.LoyaltyProgramDescLan1, p.LoyaltyProgramDescLan2,
    p.LoyaltyProgramDescLan3, p.LoyaltyProgramDescLan4
  FROM bfrdLoyaltyProgramCustomer c LEFT JOIN bfrdLoyaltyProgram p ON p.LoyaltyProgramID = c.LoyaltyProgramID
  WHERE c.CustomerID = ?`;

/** In the period in which each promotion looks back now. */
export const ACCUMULATED = sql<{ ProID: number; Ratio: number }, [customerId: number]>`
  SELECT p.ProID, SUM(a.PromotionRatio) AS Ratio FROM bfrdAccumulatedPeriodPromotion a
  JOIN bfrdPromotion p ON p.ProID = a.PromotionID AND p.AccumulatedPeriodID = a.AccumulatedPeriodID
  WHERE a.CustomerID = ? GROUP BY p.ProID`;

// What was given in the present period. Whoever has a limit is there, even if he has had nothing yet.

const TOTALS = `COALESCE(i.TotalBonusQty, 0) AS TotalBonusQty, COALESCE(i.TotalValue, 0) AS TotalValue,
  COALESCE(i.TotalBonusAndValue, 0) AS TotalBonusAndValue`;
const NOW = '(i.FromDate <= ?2 AND (i.ToDate IS NULL OR i.ToDate > ?2))';

export const ISSUED_BY_OWNER = sql<Given & { ProID: number }, [now: string]>`
  SELECT i.ProID, ${TOTALS} FROM bfrdProOwnerIssuedBonus i
  WHERE i.FromDate <= ?1 AND (i.ToDate IS NULL OR i.ToDate > ?1)`;

export const ISSUED_TO_CUSTOMER = sql<Given & Limits & { ProID: number }, [customerId: number, now: string]>`
  SELECT l.ProID, l.MaxBonusQty, l.MaxValue, l.MaxBonusAndValue, ${TOTALS} FROM bfrdPromotionCustomer l
  LEFT JOIN bfrdProCustomerIssuedBonus i ON i.CustomerID = l.CustomerID AND i.ProID = l.ProID AND ${NOW}
  WHERE l.CustomerID = ?1`;

export const ISSUED_TO_GROUP = sql<Given & Limits & { ProID: number }, [customerId: number, now: string]>`
  SELECT l.ProID, l.MaxBonusQty, l.MaxValue, l.MaxBonusAndValue, ${TOTALS} FROM bfrdPromotionCustomerGroup l
  LEFT JOIN bfrdProCustomerGroupIssuedBonus i
    ON i.CustomerGroupID = l.CustomerGroupID AND i.ProID = l.ProID AND ${NOW}
  WHERE l.CustomerGroupID = ${GROUP}`;

// What is granted --------------------------------------------------------------------------------------------------

export const PRICED_CUSTOMER = sql<Pick<Customer, 'CustomerID' | 'ClassID'>, [customerId: number]>`
  SELECT CustomerID, ClassID FROM bfrdCustomer WHERE CustomerID = ?`;

export const BATCHES = sql<ItemBatch, [batchIds: string]>`
  SELECT * FROM bfrdItemBatch WHERE BatchID IN (SELECT value FROM json_each(?))`;

/** Whatever was calculated for a customer has its count, from none on. */
export const START_COUNT = `
  INSERT INTO bfrdPromotionExecutionCount (CustomerID, ProID, ProExecutionCount, LastCalculationTime)
  SELECT ?1, ?2, 0, ?3
  WHERE NOT EXISTS (SELECT 1 FROM bfrdPromotionExecutionCount WHERE CustomerID = ?1 AND ProID = ?2)`;
