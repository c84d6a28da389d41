/** Two salesmen of one company with their phones, for tests. */
import { createCompany } from '../../../sandbox/company.ts';
import { startTestApp, type TestApp } from '../../../tests/app.ts';

export const WATER = 'Still water 600 ml';

export type Phones = { sami: TestApp; omar: TestApp };

/** Two phones in one company. */
export async function two(
  settings: Record<string, string | number> = {},
): Promise<{ sami: TestApp; omar: TestApp }> {
  const company = createCompany();
  for (const [code, value] of Object.entries(settings)) company.setSetting(code, value);
  const phone = (user: string, role: 'salesman' | 'colleague') =>
    startTestApp({ user, role, company, device: { identifier: `${user}-phone` } });
  return { sami: await phone('sami', 'salesman'), omar: await phone('omar', 'colleague') };
}

/** How much water is in his van. */
export const held = async (t: TestApp): Promise<number> => {
  const [row] = await t.rows<{ held: number }>(
    'SELECT sum(OwnerItemQty) AS held FROM bfrdOwnerItemQty JOIN bfrdItem USING (ItemID) WHERE ItemNameLan1 = ?',
    WATER,
  );
  return row!.held;
};
