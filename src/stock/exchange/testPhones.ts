/** What tests of exchanges look at in the vans of two salesmen. */
import type { TestApp } from '../../../tests/app.ts';

export const WATER = 'Still water 600 ml';

/** How much water is in his van. */
export const held = async (t: TestApp): Promise<number> => {
  const [row] = await t.rows<{ held: number }>(
    'SELECT sum(OwnerItemQty) AS held FROM bfrdOwnerItemQty JOIN bfrdItem USING (ItemID) WHERE ItemNameLan1 = ?',
    WATER,
  );
  return row!.held;
};
