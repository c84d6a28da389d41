/** The last look before a document counts. */
import type { Check } from '../../asking.ts';
import { amountOf } from '../../totals.ts';
import { pointsTold } from '../pointsTold.ts';
import type { Draft } from '../saveVoucher.ts';

const isConfirmed: Check<Draft> = (draft) => {
  const { app, voucher, stamp } = draft;
  // An order can still be changed after it is saved.
  if (voucher.kind.hasBasket) return undefined;
  const vou =
    stamp.numbers.invoice ?? stamp.numbers.order ?? stamp.numbers.return ?? stamp.numbers.distribution;
  const total = stamp.numbers.distribution
    ? voucher.filled.length
    : `${app.utils.moneyText(amountOf(voucher.kind, voucher.totals))} ${app.core.getSetting('CurrencySymbol', '')}`;
  // Of gifts it is no matter whether their invoice is one for cash.
  const { isGiftDelivery, name } = voucher.kind;
  return (
    vou && {
      message: 'ConfirmVoucher',
      params: [
        isGiftDelivery ? app.core.getText(name) : app.core.lan(vou, 'VouTypeName'),
        vou.VouNumber,
        total,
        pointsTold(app, draft),
      ],
      isQuestion: true,
    }
  );
};
export default isConfirmed;
