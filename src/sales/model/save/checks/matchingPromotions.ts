/** The lines give exactly what the promotions have earned: goods item by item, and all discounts. */
import { sumOf } from '../../../../base/arrays.ts';
import { messages } from '../../../../base/translations.ts';
import type { ProOutput } from '../../../../data/tables/promotions.ts';
import { byItem } from '../../../../documents/places.ts';
import type { Check } from '../../../../ui/asking/agree.ts';
import { PRICED_PARTS } from '../../entered.ts';
import type { Line } from '../../lines.ts';
import type { Draft } from '../saveVoucher.ts';

// Compares the draft's promotion output rows with what the voucher's lines carry, and objects with
// a single message when the two differ. Goods are compared item by item, while discounts are
// compared only as one rounded total over the whole voucher.
messages({
  ProDetailNotMatch: [
    'The promotions do not fit the items any more',
    'العروض لم تعد مطابقة للأصناف',
    'Les promotions ne correspondent plus aux articles',
  ],
  'ProDetailNotMatch.more': [
    'Go back to the items and on again, so that they are calculated anew.',
    'ارجع إلى الأصناف ثم تابع ليُعاد احتسابها.',
    'Revenez aux articles puis continuez pour les recalculer.',
  ],
});

const match: Check<Draft> = ({ rows, voucher }) => {
  const { toMoney } = voucher.terms;
  const outputs = (rows.bfruProOutput ?? []) as ProOutput[];
  // Adds up one field over the priced parts of a line. An item that has no line counts as 0, so
  // bonus goods earned for it make the match fail.
  const onLine = (line: Line | undefined, field: 'ProQty' | 'ProDiscount' | 'CNDiscount') =>
    sumOf(PRICED_PARTS, (part) => line?.[part][field] ?? 0);
  const isGiven = ([ItemID, ofItem]: [number, readonly ProOutput[]]): boolean =>
    sumOf(ofItem, ({ TotalBonusQty }) => TotalBonusQty) === onLine(voucher.line(ItemID), 'ProQty');
  // What comes back may bear the discounts of what the customer keeps.
  const discounts = sumOf(outputs, ({ TotalDiscountVal }) => TotalDiscountVal);
  const onLines = voucher.filled.reduce(
    (sum, line) => sum + onLine(line, 'ProDiscount') + onLine(line, 'CNDiscount'),
    0,
  );
  // Without output rows `every` holds by itself, and the discounts on the lines then have to round
  // to 0. Both sums are rounded before they are compared, so that tiny fractions left by adding do
  // not count as a difference.
  const isMatching = [...byItem(outputs)].every(isGiven) && toMoney(discounts) === toMoney(onLines);
  return isMatching ? undefined : { message: 'ProDetailNotMatch' };
};
export default match;
