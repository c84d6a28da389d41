/*
 * Holds the wording of the cash invoice screen in English, Arabic and French, in that order within
 * each entry. The default export carries the labels that the screen definition and its page read
 * by key. The call to messages exports nothing and runs when the module is loaded, so its entries
 * depend on this module being imported. Placeholders such as {0} stand in all three languages of
 * an entry, and a translation that drops one would hide an amount or a number from its readers.
 */
import { messages, texts } from '../../base/translations.ts';

/**
 * The keys are part of the contract: the screen definition takes title for its titlebar and hands
 * help on under MarkasUnpaid, so a renamed key has to be renamed there too.
 */
export default texts({
  title: ['Cash invoices', 'الفواتير النقدية', 'Factures comptant'],
  filters: ['Which invoices', 'أي الفواتير', 'Quelles factures'],
  Paid: ['Paid', 'مدفوعة', 'Payées'],
  UnPaid: ['Not paid', 'غير مدفوعة', 'Non payées'],
  All: ['All', 'الكل', 'Toutes'],
  help: [
    'Has the customer not paid after all? Tap here: he owes it then.',
    'لم يدفع العميل بعد؟ اضغط هنا ليُسجَّل المبلغ عليه.',
    "Le client n'a finalement pas payé ? Touchez ici : il devra la somme.",
  ],
  MarkasPaid: ['Take the money', 'استلام المبلغ', 'Encaisser'],
  MarkasUnpaid: ['Not paid after all', 'لم تُدفع', 'Pas encore payée'],
  overdue: ['Overdue', 'متأخرة', 'En retard'],
  left: ['{0} left to pay', 'المتبقي {0}', 'Reste {0}'],
  nonePaid: ['No invoice is paid', 'لا توجد فواتير مدفوعة', "Aucune facture n'est payée"],
  noneUnpaid: ['All invoices are paid', 'جميع الفواتير مدفوعة', 'Toutes les factures sont payées'],
  noneFound: ['No invoice was found', 'لم يتم العثور على فاتورة', 'Aucune facture trouvée'],

  // Its payment
  total: ['Invoice', 'الفاتورة', 'Facture'],
  paidBefore: ['Paid before', 'المدفوع سابقًا', 'Déjà payé'],
  save: ['Collect', 'تحصيل', 'Encaisser'],
});

// The numbers of the placeholders run on across the entries of one message: the question
// MarkInvoiceAsUnpaid uses {0}, and its '.more' line uses {1} alone. Renumbering that one to {0}
// would put the invoice where the amount belongs.
messages({
  NoInvoices: ['There are no cash invoices', 'لا توجد فواتير نقدية', "Il n'y a pas de facture au comptant"],
  NotAllowedPaymentDelayForCashInvoices: [
    'This customer has to pay cash invoices at once',
    'على هذا العميل دفع الفواتير النقدية فورًا',
    'Ce client doit payer ses factures au comptant tout de suite',
  ],
  ExceedMaxUnpaidPaymentsValue: [
    'Your customers still owe {0} of cash invoices, and {1} are allowed',
    'على عملائك {0} من الفواتير النقدية، والحد المسموح {1}',
    'Vos clients doivent encore {0} de factures au comptant, pour {1} autorisés',
  ],
  'ExceedMaxUnpaidPaymentsValue.more': [
    'Collect one of these first.',
    'حصّل إحداها أولًا.',
    "Encaissez-en d'abord une.",
  ],
  MarkInvoiceAsUnpaid: ['Is {0} not paid yet?', 'هل {0} غير مدفوعة؟', "{0} n'est pas encore payée ?"],
  'MarkInvoiceAsUnpaid.more': [
    'Its receipt is cancelled, and the customer owes {1}.',
    'سيُلغى سند القبض ويصبح على العميل {1}.',
    'Son reçu est annulé et le client doit {1}.',
  ],
  'MarkInvoiceAsUnpaid.yes': ['Not paid', 'غير مدفوعة', 'Non payée'],
  ALLOWDELAYCSHINV: [
    'This cash invoice is to be paid later',
    'سيتم دفع هذه الفاتورة النقدية لاحقًا',
    'Cette facture au comptant sera payée plus tard',
  ],
  ALLOWEXDMAXPAY: [
    'Your customers would owe {0} of cash invoices, and {1} are allowed',
    'سيصبح على عملائك {0} من الفواتير النقدية، والحد المسموح {1}',
    'Vos clients devraient {0} de factures au comptant, pour {1} autorisés',
  ],
  InvoiceIsUnpaid: ['{0} is not paid', '{0} غير مدفوعة', "{0} n'est pas payée"],
});
