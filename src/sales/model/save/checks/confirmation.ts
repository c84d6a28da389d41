/** The last look before a document counts. */
import { texts } from '../../../../base/translations.ts';
import type { Check } from '../../../../ui/asking/agree.ts';
import { isPaidLater } from '../../voucherPayment.ts';
import type { Draft } from '../draft.ts';
import { isSigned } from '../signature.ts';
import { documentTitle } from '../voucherDocuments.ts';
import { arePointsKnown, pointsTold, readPoints } from '../voucherPoints.ts';

const words = texts({
  unpaid: ['The customer pays later.', 'سيدفع العميل لاحقًا.', 'Le client paiera plus tard.'],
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
});

const isConfirmed: Check<Draft> = (draft) => {
  const { app, voucher, stamp } = draft;
  // An order can still be changed after it is saved. Who has signed has agreed.
  if (voucher.kind.hasBasket || isSigned(voucher)) return undefined;
  if (!arePointsKnown(draft)) return { message: 'Loading', fetch: () => readPoints(draft) };
  const { distribution, order } = stamp.numbers;
  // A quotation and the order that it becomes stay as they were offered.
  const isOffer = voucher.kind.isPriceQuotation || voucher.quotation !== undefined;
  const isFinal = !distribution && (!order || isOffer);
  const unpaid = isPaidLater(voucher) ? `${app.core.getText(words.unpaid)}<br>` : '';
  const ending = app.core.getText(isFinal ? words.final : words.changeable);
  const more = unpaid + pointsTold(app, draft) + ending;
  return { message: 'ConfirmVoucher', params: [...documentTitle(draft), more], isQuestion: true };
};
export default isConfirmed;
