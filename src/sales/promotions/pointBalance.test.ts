/*
 * Checks, with one customer in one programme, that the points an invoice was paid with are
 * reported net of what has come back since, and that a programme yet to begin reports none.
 */
import { expect, test } from 'vitest';
import { startRules } from '../../core/product/testRules.ts';
import { getCustomerloyaltyPointTransactionBalance } from './pointBalance.ts';

/**
 * `of` names the earning that a row uses up or gives back to; null marks an earning itself.
 */
const points = (
  PointTransactionID: string,
  DocumentNumber: string,
  PointValue: number,
  of: string | null = null,
) => ({
  PointTransactionID,
  CustomerID: 7,
  LoyaltyProgramID: 3,
  DocumentNumber,
  PointValue,
  PointTransactionDate: '20260101000000000',
  RefPointTransactionID: of,
});

/**
 * INV4 takes 20 from old and 5 from new, and RET1 returns 8 to old, which leaves -20 + 8 = -12 and
 * -5. No row refers to unused, so it must not appear.
 */
const rows = {
  bfrdLoyaltyProgram: [
    { LoyaltyProgramID: 3, LoyaltyProgramIsActive: 1, LoyaltyProgramFromDate: '20250101000000000' },
  ],
  bfrdLoyaltyProgramTier: [{ LoyaltyProgramTierID: 1, LoyaltyProgramID: 3 }],
  bfrdLoyaltyProgramCustomer: [
    { CustomerID: 7, LoyaltyProgramID: 3, LoyaltyProgramTierID: 1, LoyaltyProgramCustomerIsActive: 1 },
  ],
  bfrdLoyaltyProgramCustomerPointBalance: [
    points('old', 'INV1', 20),
    points('new', 'INV2', 30),
    points('unused', 'INV3', 9),
    points('use 1', 'INV4', -20, 'old'),
    points('use 2', 'INV4', -5, 'new'),
    points('back', 'RET1', 8, 'old'),
  ],
};

test.each([
  ['what is still used up', rows, { old: -12, new: -5 }],
  [
    'nothing of a programme that has not begun',
    {
      ...rows,
      bfrdLoyaltyProgram: [{ ...rows.bfrdLoyaltyProgram[0], LoyaltyProgramFromDate: '29990101000000000' }],
    },
    {},
  ],
])('the points that an invoice was paid with: %s', async (_, company, expected) => {
  const app = await startRules(company);
  const { TransactionRefRecord } = await app.data.transaction((tx) =>
    getCustomerloyaltyPointTransactionBalance(app, tx, 7, 'INV4'),
  );
  const used = TransactionRefRecord.map(({ PointTransactionID, RemPointValue }) => [
    PointTransactionID,
    RemPointValue,
  ]);
  // Compared by ID, so the order of the records is not tested.
  expect(Object.fromEntries(used)).toEqual(expected);
});
