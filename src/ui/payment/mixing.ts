/** Which kinds of payments go together. */
import { messages } from '../../base/translations.ts';
import { GEIDEA, GEIDEA_NEARPAY, HALA, TAMARA, WALLET } from './paymentKinds.ts';

messages({
  MixPaymentTypeNotAllowed: [
    'This is paid in one way only',
    'يُسمح بطريقة دفع واحدة فقط',
    'Un seul mode de paiement est possible',
  ],
  'MixPaymentTypeNotAllowed.more': [
    'Take off the other payment first.',
    'أزل الدفعة الأخرى أولًا.',
    "Retirez d'abord l'autre paiement.",
  ],
  MixWithOnlinePaymentTypeNotAllowed: [
    'An online payment pays for everything, or nothing',
    'لا يمكن الجمع بين الدفع الإلكتروني وطريقة دفع أخرى',
    'Un paiement en ligne ne se combine avec aucun autre',
  ],
  'MixWithOnlinePaymentTypeNotAllowed.more': [
    'Take off the other payment first.',
    'أزل الدفعة الأخرى أولًا.',
    "Retirez d'abord l'autre paiement.",
  ],
  MixInDirectPaymentNotAllowed: [
    'Only one payment of this kind',
    'يُسمح بدفعة واحدة فقط من هذا النوع',
    'Un seul paiement de ce type',
  ],
});

export const ONLINE: readonly number[] = [WALLET, HALA, TAMARA, GEIDEA, GEIDEA_NEARPAY];

/** The values of `AllowMixPaymentType`. */
const Mix = { never: 0, always: 1, notOnline: 2 };
export const MIXES_ALWAYS = Mix.always;

/** Why a payment of this kind cannot be added to those of others. */
export function mixingFault(mode: number, type: number, others: readonly number[]): string | undefined {
  if (mode === Mix.never && others.length > 0) return 'MixPaymentTypeNotAllowed';
  const hasOnline = [type, ...others].some((one) => ONLINE.includes(one));
  return mode === Mix.notOnline && others.length > 0 && hasOnline
    ? 'MixWithOnlinePaymentTypeNotAllowed'
    : undefined;
}

/** Cash that only the app has filled in makes room where kinds do not mix. */
export const isAlone = (mode: number, type: number): boolean =>
  mode === Mix.never || (mode === Mix.notOnline && ONLINE.includes(type));
