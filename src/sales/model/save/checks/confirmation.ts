/** The last look before a document counts. */
import { texts } from '../../../../base/texts.ts';
import type { Check } from '../../asking.ts';
import { amountOf } from '../../totals.ts';
import { arePointsKnown, pointsTold, readPoints } from '../pointsTold.ts';
import type { Draft } from '../saveVoucher.ts';
import { isSigned } from '../signature.ts';

const words = texts({
  final: [
    'Once it is saved, it cannot be changed.',
    'لا يمكن التعديل بعد الحفظ.',
    'Une fois enregistré, ce document ne peut plus être modifié.',
  ],
  changeable: [
    'You can change it until it is sent to the company.',
    'يمكن التعديل حتى الإرسال إلى الشركة.',
    "Modification possible jusqu'à l'envoi à l'entreprise.",
  ],
  item: ['1 item', 'صنف واحد', '1 article'],
  items: ['{0} items', 'الأصناف: {0}', '{0} articles'],
});

const isConfirmed: Check<Draft> = (draft) => {
  const { app, voucher, stamp } = draft;
  // An order can still be changed after it is saved. Who has signed has agreed.
  if (voucher.kind.hasBasket || isSigned(voucher)) return undefined;
  if (!arePointsKnown(draft)) return { message: 'Loading', fetch: () => readPoints(draft) };
  const { distribution, order } = stamp.numbers;
  const isFinal = !distribution && (!order || voucher.kind.isPriceQuotation);
  const more = pointsTold(app, draft) + app.core.getText(isFinal ? words.final : words.changeable);
  return { message: 'ConfirmVoucher', params: [...titleOf(draft), more], isQuestion: true };
};
export default isConfirmed;

/** The document, its number, and what it comes to. */
export function titleOf({ app, voucher, stamp: { numbers } }: Draft): string[] {
  const vou = numbers.invoice ?? numbers.order ?? numbers.return ?? numbers.distribution;
  const { length } = voucher.filled;
  const total = numbers.distribution
    ? app.core.getText(length === 1 ? words.item : words.items, [length])
    : `${app.utils.moneyText(amountOf(voucher.kind, voucher.totals))}\u00a0${app.core.getSetting('CurrencySymbol', '')}`;
  // Of gifts it is no matter whether their invoice is one for cash.
  const { isGiftDelivery, name } = voucher.kind;
  const title = vou && !isGiftDelivery ? app.core.lan(vou, 'VouTypeName') : app.core.getText(name);
  return [title, vou?.VouNumber ?? '', total];
}
