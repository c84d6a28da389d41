/** Customers rise in the tiers of their loyalty programmes as they collect points, and get some more for it. */
import type { App } from '../app.ts';
import { sumOf } from '../base/arrays.ts';
import { toTolkaDate } from '../base/dates.ts';
import { messages } from '../base/translations.ts';
import { pointExpiry, pointText } from '../core/product/loyaltyPoints.ts';
import type { DocumentSave } from '../core/product/saveDocument.ts';
import type { Transaction } from '../data/database/Transaction.ts';
import { sql } from '../data/sql.ts';
import type {
  LoyaltyProgram,
  LoyaltyProgramCustomer,
  LoyaltyProgramTier,
} from '../data/tables/loyaltyProgrammes.ts';
import { type PointMove, postPoints } from './pointMoves.ts';

messages({
  TotalUpgrade: ['New loyalty level: {0}', 'مستوى ولاء جديد: {0}', 'Nouveau niveau de fidélité : {0}'],
  'TotalUpgrade.more': [
    'The customer gets {1|# point|# points} for it.',
    'حصل العميل على {1|نقطة إضافية|نقطتين إضافيتين|# نقاط إضافية|# نقطة إضافية}.',
    'Le client gagne {1|# point|# points} de plus.',
  ],
});

type Reached = LoyaltyProgram & LoyaltyProgramTier;

/**
 * The highest tier that he has reached in each programme, above his own: of a group SQLite takes the other columns from the row with the
 * greatest value. What he has spent since he had it counts all the same; of what refers to earlier points only that of returned goods does
 * (10, 118).
 */
const REACHED = sql<Reached, [customerId: number, now: string]>`
  SELECT p.*, t.*, MAX(t.LoyaltyProgramTierID) FROM bfrdLoyaltyProgramCustomer c
  JOIN bfrdLoyaltyProgram p ON p.LoyaltyProgramID = c.LoyaltyProgramID AND p.LoyaltyProgramIsActive = 1
    AND p.LoyaltyProgramFromDate < ?2 AND (COALESCE(p.LoyaltyProgramToDate, '') = '' OR p.LoyaltyProgramToDate > ?2)
  JOIN (SELECT LoyaltyProgramID, ROUND(SUM(PointQty), 6) AS Points FROM bfrdLoyaltyProgramCustomerPointBalance
    WHERE CustomerID = ?1 AND (COALESCE(RefPointTransactionID, '') = '' OR DocumentTypeID IN (10, 118))
    GROUP BY LoyaltyProgramID) b ON b.LoyaltyProgramID = c.LoyaltyProgramID AND b.Points > 0
  JOIN bfrdLoyaltyProgramTier t ON t.LoyaltyProgramID = c.LoyaltyProgramID AND t.LoyaltyProgramTierIsActive = 1
    AND t.LoyaltyProgramTierID > c.LoyaltyProgramTierID
    AND b.Points BETWEEN t.LoyaltyProgramTierPointFrom AND t.LoyaltyProgramTierPointTo
  WHERE c.CustomerID = ?1 GROUP BY c.LoyaltyProgramID ORDER BY p.Id`;

/** His memberships that the company is to hear of: the given ones, and those that it was never told of from here. */
const UNTOLD = sql<LoyaltyProgramCustomer, [customerId: number, programmes: string]>`
  SELECT CustomerID, LoyaltyProgramID, LoyaltyProgramTierID, LoyaltyProgramCustomerEnrollmentDate, LoyaltyProgramCustomerIsActive
  FROM bfrdLoyaltyProgramCustomer c WHERE CustomerID = ?1
    AND (LoyaltyProgramID IN (SELECT value FROM json_each(?2)) OR (LoyaltyProgramCustomerIsActive = 1
      AND NOT EXISTS (SELECT 1 FROM bfruLoyaltyProgramCustomer u
        WHERE u.CustomerID = c.CustomerID AND u.LoyaltyProgramID = c.LoyaltyProgramID))) ORDER BY Id`;

/** For every save that changes the points of a customer, when it has changed them. */
export async function customerLoyaltyProgramTierUpgrade(
  app: App,
  tx: Transaction,
  save: DocumentSave,
  CustomerID: number,
): Promise<void> {
  const reached = await tx.getData(REACHED, CustomerID, save.date);
  if (reached.length === 0) return;
  const programmes = reached.map(({ LoyaltyProgramID }) => LoyaltyProgramID);
  for (const { LoyaltyProgramID, LoyaltyProgramTierID } of reached) {
    const pk = { CustomerID, LoyaltyProgramID };
    const dt = { LoyaltyProgramTierID, LoyaltyProgramTierUpdateDate: save.date };
    await tx.updateData({ bfrdLoyaltyProgramCustomer: [{ pk, dt }] });
    await tx.deleteData({ bfruLoyaltyProgramCustomer: pk });
  }
  const untold = await tx.getData(UNTOLD, CustomerID, JSON.stringify(programmes));
  await save.insertData({
    bfruLoyaltyProgramCustomer: untold.map((one) => ({ ...one, LoyaltyProgramTierUpdateDate: save.date })),
  });
  const rewarded = reached.filter((one) => rewardOf(one) > 0);
  if (rewarded.length === 0) return;
  await postPoints(
    save,
    rewarded.map((one) => rewardMove(one, CustomerID, save)),
  );
  const tiers = rewarded.map((tier) => app.core.lan(tier, 'LoyaltyProgramTierDesc'));
  save.tellWhenSaved(
    'TotalUpgrade',
    app.utils.series(tiers),
    pointText(app.utils, sumOf(rewarded, rewardOf)),
  );
}

/** The points for reaching a tier. Most programmes know whole points only. */
const rewardOf = ({
  LoyaltyProgramAcceptDecimal,
  LoyaltyProgramTierUpgradeExtraPointValue: points,
}: Reached): number => (LoyaltyProgramAcceptDecimal === 1 ? points : Math.floor(points));

function rewardMove(reached: Reached, CustomerID: number, { date, fiscDate }: DocumentSave): PointMove {
  const PointQty = rewardOf(reached);
  return {
    PointTransactionID: crypto.randomUUID(),
    CustomerID,
    LoyaltyProgramID: reached.LoyaltyProgramID,
    LoyaltyProgramTierID: reached.LoyaltyProgramTierID,
    LoyaltyProgramTierPointValue: reached.LoyaltyProgramTierPointValue,
    // They belong to him, whatever becomes of the document that is saved.
    DocumentTypeID: 0,
    DocumentNumber: 'Customer Enrollment',
    PointQty,
    PointValue: PointQty * reached.LoyaltyProgramTierPointValue,
    PointExpiryDate: pointExpiry(reached, toTolkaDate(date)!),
    PointTransactionDate: date,
    PointTransactionFiscDate: fiscDate,
    RefPointTransactionID: null,
    RefPointTransactionDate: null,
  };
}
