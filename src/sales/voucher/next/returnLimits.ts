/** Some goods only come back as far as the company's limits allow. */
import { sumOf } from '../../../base/arrays.ts';
import { messages } from '../../../base/translations.ts';
import type { Check } from '../../../ui/asking/agree.ts';
import { exceededLimit } from '../../model/returns/returnLimits.ts';
import type { InvoiceController } from '../InvoiceController.ts';

// The ends of these keys are the periods that `exceededLimit` answers with: `Daily` leads to
// `ReturnLimitDaily`. A new period needs a text here, or its message has none.
messages({
  ReturnLimitDaily: [
    '{0}: only {1} may still come back today',
    '{0}: المسموح إرجاعه اليوم {1} فقط',
    "{0} : seulement {1} de retours possibles aujourd'hui",
  ],
  ReturnLimitWeekly: [
    '{0}: only {1} may still come back this week',
    '{0}: المسموح إرجاعه هذا الأسبوع {1} فقط',
    '{0} : seulement {1} de retours possibles cette semaine',
  ],
  ReturnLimitMonthly: [
    '{0}: only {1} may still come back this month',
    '{0}: المسموح إرجاعه هذا الشهر {1} فقط',
    '{0} : seulement {1} de retours possibles ce mois-ci',
  ],
});

/**
 * Limits are measured in money, not in pieces, and the first placeholder names the limited group,
 * not an item.
 */
const isWithinLimits: Check<InvoiceController> = (screen) => {
  const { context, utils, voucher } = screen;
  // Flagged lines count, others do not: returns of 30 and 12.50 with the flag and 100 without it
  // make 42.50. The sum is rounded as money before it is compared.
  const value = utils.toMoney(
    sumOf(
      voucher.filled.filter(({ IncludedInReturnLimitValidation: isLimited }) => isLimited),
      ({ Return }) => Return.ItemTotalVal,
    ),
  );
  // Without a return record there is nothing to measure against, so the voucher passes.
  if (value <= 0 || !context.returnRecord) return undefined;
  const exceeded = exceededLimit(context.returnRecord, value, screen.now());
  return (
    exceeded && {
      message: `ReturnLimit${exceeded.period}`,
      params: [exceeded.limit.ItemGroupLimitationDescription, utils.moneyText(exceeded.left)],
    }
  );
};
export default isWithinLimits;
