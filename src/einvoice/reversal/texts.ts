/*
 * Holds wording in English, Arabic and French, in that order within each array. The labels are
 * exported for whoever imports them, while the messages are handed over by a bare call whose
 * result is not kept. That call runs when the module is first loaded, so the messages depend on
 * some import of it, even one that needs no label.
 */
import { messages, texts } from '../../base/translations.ts';

/**
 * A number in braces marks where a value goes, and each language puts it where its grammar wants
 * it: {0} opens the English takeNote but follows the verb in Arabic. A translation must keep the
 * same numbers as its neighbours, or a value is lost.
 */
export default texts({
  title: ['Reverse returns', 'عكس المرتجعات', 'Annuler des retours'],
  view: ['View', 'عرض', 'Voir'],
  reverse: ['Reverse', 'عكس', 'Annuler le retour'],
  soldWith: ['Sold with {0}', 'بيع بالفاتورة {0}', 'Vendu avec {0}'],
  reversedBy: ['Reversed by {0}', 'عُكس بالفاتورة {0}', 'Annulé par {0}'],
  reverses: ['Reverses {0}', 'تعكس {0}', 'Annule {0}'],
  cancelled: ['Cancelled', 'ملغى', 'Annulé'],
  deliveryNote: ['Not invoiced yet', 'لم تتم فوترته بعد', 'Pas encore facturé'],
  takeCash: ['Take {0} in cash from the customer.', 'استلم {0} نقدًا من العميل.', 'Encaissez {0} en espèces.'],
  takeNote: [
    '{0} of what was kept for him pays the invoice.',
    'يُدفع {0} من رصيده المحفوظ.',
    '{0} sont pris sur son acompte.',
  ],
  takePoints: [
    '{0} of his points pay for them again.',
    'تُخصم {0} من نقاطه من جديد.',
    '{0} de ses points sont repris.',
  ],
  owes: ['He owes {0} again.', 'يعود {0} دينًا عليه.', 'Il doit de nouveau {0}.'],
});

// Keys with a dot extend the message named before it: reverseReturn has its question, further text
// and two answers. The question uses {0} and {1}, and its further text is nothing but {2}, alike
// in all three languages, so that value has to arrive already translated.
messages({
  NoVoucher: [
    'There is nothing of this customer to reverse',
    'لا يوجد لهذا العميل ما يمكن عكسه',
    'Rien à annuler pour ce client',
  ],
  'NoVoucher.more': [
    'Here are the invoices and returns that were made on this device.',
    'تظهر هنا الفواتير والمرتجعات المسجلة على هذا الجهاز.',
    'Les factures et retours faits sur cet appareil sont listés ici.',
  ],
  NotAllowed: [
    'Your company does not allow this for this customer',
    'لا تسمح شركتك بذلك لهذا العميل',
    "Votre entreprise ne l'autorise pas pour ce client",
  ],
  AlreadyReversed: [
    'This return is reversed already',
    'تم عكس هذا المرتجع من قبل',
    'Ce retour est déjà annulé',
  ],
  reversedGoodsGone: [
    'The van no longer holds what came back of {0}',
    'لم تعد السيارة تحتوي على الكمية المرتجعة من {0}',
    'Le véhicule ne contient plus la quantité retournée de {0}',
  ],
  reverseReturn: [
    'Give back the goods of {0} ({1})?',
    'إعادة بضاعة {0} إلى العميل ({1})؟',
    'Rendre au client les articles de {0} ({1}) ?',
  ],
  'reverseReturn.more': ['{2}', '{2}', '{2}'],
  'reverseReturn.yes': ['Give back', 'إعادة البضاعة', 'Rendre'],
  'reverseReturn.no': ['Back', 'رجوع', 'Revenir'],
  reversing: ['Reversing', 'جارٍ العكس', 'Annulation du retour'],
  returnReversed: ['{0} is reversed by {1}', 'تم عكس {0} بالفاتورة {1}', '{0} est annulé par {1}'],
});
