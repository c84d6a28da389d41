/*
 * Grants a special discount out of the first budget that is valid now, and accepts being refused
 * when too little is left. The check adds up afterwards what each owner has granted in all the
 * stored rows, and fails if one of them went beyond the budget.
 */
import type { App } from '../../../src/app.ts';
import { toTolkaString } from '../../../src/base/dates.ts';
import { getBudgets } from '../../../src/sales/special-discount/queries.ts';
import { saveSpecialDiscount } from '../../../src/sales/special-discount/saveSpecialDiscount.ts';
import { documentKind } from '../documentKind.ts';
import type { Random } from '../random.ts';

/** What the practice company has left in its budget, for each of its people. */
const LEFT = 220;

/** The budget is soon empty: then nothing may be saved. */
async function save(app: App, random: Random): Promise<void> {
  const [budget] = await app.data.transaction((tx) => getBudgets(tx, toTolkaString(app.core.getDate())));
  if (!budget) return;
  const allowances = {
    CustomerID: 1,
    SpecialDiscountInvoiceDiscountPer: 1,
    SpecialDiscountInvoiceDiscountVal: 100,
    SpecialDiscountItemDiscountPer: 0,
  };
  // Values run from 20 to 99. Two grants come to 198 at most and always fit into 220, while a
  // third may already be too much.
  const grant = { type: 2, budget, rate: 0.1, value: 20 + random.below(80) } as const;
  const SpecialDiscountGuid = crypto.randomUUID();
  // Only the refusal for lack of budget is expected; any other error fails the run.
  await saveSpecialDiscount(app, grant, { SpecialDiscountGuid, allowances }).catch((error) => {
    if (!String(error).includes('WrongRemBudget')) throw error;
  });
}

export default documentKind(save, (rowsOf) => {
  const spent = new Map<unknown, number>();
  for (const { _OwnerID: owner, SpecialDiscountInvoiceDiscountVal: value } of rowsOf('bfruSpecialDiscount'))
    spent.set(owner, (spent.get(owner) ?? 0) + Number(value));
  // The zero covers the case of no grants, where the maximum of nothing would be minus infinity.
  // Exactly 220 is still allowed.
  const most = Math.max(0, ...spent.values());
  if (most > LEFT) throw new Error(`${most} was granted out of a budget of ${LEFT}`);
});
