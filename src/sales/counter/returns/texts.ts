/*
 * Gives the words for returns in English, Arabic and French, always in that order. Labels are
 * exported for the code that draws them, while messages are registered under their codes as soon
 * as the module is loaded.
 */
import { messages, texts } from '../../../base/translations.ts';

export default texts({
  return: ['Return', 'مرتجع', 'Retour'],
  takeBack: ['Take it back', 'استرجاع', 'Reprendre'],
  whatComesBack: ['What comes back?', 'ما الذي يُسترجع؟', 'Que reprenez-vous ?'],
  returnOf: ['Return {0}', 'مرتجع {0}', 'Retour {0}'],
  whichInvoice: ['Which invoice?', 'أي فاتورة؟', 'Quelle facture ?'],
  withoutInvoice: ['No invoice', 'بلا فاتورة', 'Sans facture'],
});

// The codes are used as plain strings elsewhere, so renaming one here alone would part it from its
// words: `ALLOWSALESRTN` is also the operation that `withoutInvoice` asks for. A key ending in
// `.more` adds a further sentence to the message of the same name.
messages({
  GoodsNotSold: [
    'It was not sold with this invoice, or has come back',
    'لم يُبع بهذه الفاتورة أو تم إرجاعه',
    "Il n'est pas sur cette facture, ou il est déjà revenu",
  ],
  InvoiceIsTotalyReturned: [
    'Everything on this invoice has come back',
    'تم إرجاع كل أصناف هذه الفاتورة',
    'Tous les articles de cette facture sont déjà revenus',
  ],
  cannotReturnInvoice: [
    'Nothing can come back from {0} yet',
    'لا يمكن الإرجاع من الفاتورة {0} بعد',
    'Aucun retour possible sur {0} pour le moment',
  ],
  'cannotReturnInvoice.more': [
    'The tax authority has to clear the invoice first.',
    'يجب أن تعتمد هيئة الضرائب الفاتورة أولًا.',
    "L'administration fiscale doit d'abord valider la facture.",
  ],
  EXDRETVADTIM: [
    'The time for returning this invoice is over: a supervisor has to allow it',
    'انتهت مهلة الإرجاع لهذه الفاتورة، ويلزم إذن من المشرف',
    'Le délai de retour de cette facture est passé : un superviseur doit autoriser',
  ],
  ALLOWSALESRTN: [
    'A supervisor has to allow returns without an invoice',
    'يلزم إذن من المشرف للإرجاع بدون فاتورة',
    'Un superviseur doit autoriser les retours sans facture',
  ],
});
