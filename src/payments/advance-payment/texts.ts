/*
 * Holds the words of the advance payment page in English, Arabic and French, and registers the
 * messages with which its checks refuse a payment.
 */
import { messages, texts } from '../../base/translations.ts';

export default texts({
  title: ['Advance payment', 'دفعة مقدمة', 'Acompte'],
  helpPay: [
    'Tap how the customer pays, and type the amount.',
    'اختر طريقة الدفع وأدخل المبلغ.',
    'Touchez le mode de paiement et saisissez le montant.',
  ],
  total: ['Paid in advance', 'المدفوع مقدمًا', 'Payé en avance'],
  before: ['In advance already', 'رصيد الدفعات الحالي', 'Déjà en acompte'],
  draft: ['Draft', 'مسودة', 'Brouillon'],
  customerInfo: ['Customer', 'العميل', 'Client'],
  save: ['Save', 'حفظ', 'Valider'],
});

// Registered when this module is loaded. The keys have to match the codes in `saveAdvance.ts`, and
// {0} takes the balance passed there.
messages({
  TotalAdvanceNoteLessOREqualZero: [
    'Enter what the customer pays',
    'أدخل المبلغ الذي يدفعه العميل',
    'Saisissez ce que le client paie',
  ],
  CustomerPLBalanceNotCoverPayment: [
    "The customer's balance is {0}",
    'رصيد العميل {0}',
    'Le solde du client est de {0}',
  ],
});
