/** The lines give exactly what the promotions have earned, item by item. */
import { messages } from '../../../../base/texts.ts';
import type { ProOutput } from '../../../../data/tables/promotions.ts';
import type { Check } from '../../asking.ts';
import { PRICED_PARTS } from '../../entered.ts';
import { byItem } from '../../places.ts';
import type { Draft } from '../saveVoucher.ts';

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
  const isGiven = ([ItemID, outputs]: [number, readonly ProOutput[]]): boolean => {
    const line = voucher.line(ItemID);
    const ofLine = (field: 'ProQty' | 'ProDiscount' | 'CNDiscount') =>
      PRICED_PARTS.reduce((sum, part) => sum + (line?.[part][field] ?? 0), 0);
    const earned = (column: 'TotalBonusQty' | 'TotalDiscountVal') =>
      outputs.reduce((sum, output) => sum + output[column], 0);
    return (
      earned('TotalBonusQty') === ofLine('ProQty') &&
      toMoney(earned('TotalDiscountVal')) === toMoney(ofLine('ProDiscount') + ofLine('CNDiscount'))
    );
  };
  const earned = byItem((rows.bfruProOutput ?? []) as ProOutput[]);
  return [...earned].every(isGiven) ? undefined : { message: 'ProDetailNotMatch' };
};
export default match;
