/** The last look before a document counts. */
import { texts } from '../../../../base/texts.ts';
import type { Check } from '../../asking.ts';
import { amountOf } from '../../totals.ts';
import { pointsTold } from '../pointsTold.ts';
import type { Draft } from '../saveVoucher.ts';

const words = texts({
  final: [
    'Once it is saved, it cannot be changed.',
    'بعد الحفظ لا يمكن تغييرها.',
    'Une fois enregistré, ce document ne peut plus être modifié.',
  ],
  changeable: [
    'You can change it until it is sent to the company.',
    'يمكنك تعديلها إلى أن تُرسل إلى الشركة.',
    "Modification possible jusqu'à l'envoi à l'entreprise.",
  ],
  item: ['1 item', 'صنف واحد', '1 article'],
  items: ['{0} items', 'الأصناف: {0}', '{0} articles'],
});

const isConfirmed: Check<Draft> = (draft) => {
  const { app, voucher, stamp } = draft;
  // An order can still be changed after it is saved.
  if (voucher.kind.hasBasket) return undefined;
  const vou =
    stamp.numbers.invoice ?? stamp.numbers.order ?? stamp.numbers.return ?? stamp.numbers.distribution;
  const { distribution, order } = stamp.numbers;
  const { length } = voucher.filled;
  const total = distribution
    ? app.core.getText(length === 1 ? words.item : words.items, [length])
    : `${app.utils.moneyText(amountOf(voucher.kind, voucher.totals))}\u00a0${app.core.getSetting('CurrencySymbol', '')}`;
  // Of gifts it is no matter whether their invoice is one for cash.
  const { isGiftDelivery, isPriceQuotation, name } = voucher.kind;
  const isFinal = !distribution && (!order || isPriceQuotation);
  return (
    vou && {
      message: 'ConfirmVoucher',
      params: [
        isGiftDelivery ? app.core.getText(name) : app.core.lan(vou, 'VouTypeName'),
        vou.VouNumber,
        total,
        pointsTold(app, draft) + app.core.getText(isFinal ? words.final : words.changeable),
      ],
      isQuestion: true,
    }
  );
};
export default isConfirmed;
