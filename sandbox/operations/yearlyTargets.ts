/** How a salesman stands against his targets of the year: what he had sold before, and what his devices have uploaded. */
import { sumOf } from '../../src/base/arrays.ts';
import { round } from '../../src/core/utils/numbers.ts';
import type { InvoiceHeader } from '../../src/data/tables/invoices.ts';
import type { ReturnHeader } from '../../src/data/tables/returns.ts';
import { GIFT_ORDER } from '../demo/deliveries.ts';
import { yearOf } from '../demo/yearlyTargets.ts';
import { DISCOUNT_NOTE } from '../effect.ts';
import { operations } from '../operation.ts';
import { CANCELLED } from '../records.ts';

const TAX = 0.15;
/** So much of what was sold comes back. */
const RETURNED = 0.03;

export default operations(({ now, records }) => ({
  GetYTDTargetPlan: async (_, { id }) => {
    const known = await records;
    const year = String(now().getFullYear());
    const invoices = (known.rows('bfruInvoiceHeader', id) as unknown as InvoiceHeader[]).filter(
      (one) => one.InvoiceStatusID !== CANCELLED && one.OrderType !== GIFT_ORDER,
    );
    const returns = (known.rows('bfruReturnHeader', id) as unknown as ReturnHeader[]).filter(
      (one) => one.ReturnStatusID !== CANCELLED && one.ReturnType !== DISCOUNT_NOTE,
    );
    const data = yearOf(id, now()).map(({ MonthID, sold, target }) => {
      const month = year + String(MonthID).padStart(2, '0');
      const own = invoices.filter(({ InvoiceFiscDate }) => InvoiceFiscDate.startsWith(month));
      const back = returns.filter(({ ReturnFiscDate }) => ReturnFiscDate.startsWith(month));
      const value = sold + sumOf(own, (one) => one.InvoiceTotalVal - one.InvoiceTaxVal);
      const netValue = sold * (1 + TAX) + sumOf(own, (one) => one.InvoiceTotalVal);
      const backValue = sold * RETURNED + sumOf(back, (one) => one.ReturnTotalVal - one.ReturnTaxVal);
      const backNetValue = sold * RETURNED * (1 + TAX) + sumOf(back, (one) => one.ReturnTotalVal);
      return {
        MonthID,
        MonthlyTargetVal: target,
        AchievementVal: round(value, 2),
        NetAchievementVal: round(netValue, 2),
        AchievementTotalVal: round(value - backValue, 2),
        NetAchievementTotalVal: round(netValue - backNetValue, 2),
      };
    });
    return { success: true, data };
  },
}));
