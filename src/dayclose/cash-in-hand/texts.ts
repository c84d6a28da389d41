/*
 * Holds the words of the screen that shows held money, each in English, Arabic and French, in that
 * order. The count of payments chooses its own plural form, of which Arabic has more, and `dueOn`
 * takes the date in place of {0}.
 */
import { texts } from '../../base/translations.ts';

export default texts({
  title: ['Cash in hand', 'النقد في اليد', 'Argent en main'],
  kinds: ['Kinds of payments', 'أنواع الدفعات', 'Types de paiement'],
  payments: [
    '{0|1 payment|# payments}',
    '{0|دفعة واحدة|دفعتان|# دفعات|# دفعة}',
    '{0|1 paiement|# paiements}',
  ],
  setAside: ['Set aside for a colleague', 'محجوز لزميل', 'Mis de côté pour un collègue'],
  deposited: ['Bank deposit', 'إيداع بنكي', 'Dépôt en banque'],
  handedIn: ['Handed in', 'تم التسليم', 'Remis'],
  bank: ['Bank', 'البنك', 'Banque'],
  due: ['Due', 'الاستحقاق', 'Échéance'],
  dueOn: ['due {0}', 'يستحق {0}', 'échéance {0}'],
  paidIn: ['Paid in', 'دُفعت بعملة', 'Payé en'],
  terminal: ['Terminal', 'جهاز الدفع', 'Terminal'],
  reference: ['Reference', 'الرقم المرجعي', 'Référence'],
  cashier: ['Mobile number', 'رقم الجوال', 'Numéro de mobile'],
});
