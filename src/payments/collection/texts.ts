/*
 * Holds the wording for collecting money, each entry in English, Arabic and French. The language
 * is known by its position alone, so an entry needs its three strings in just this order. The
 * default export is a set of labels that other code reads by key, as the screen definition does
 * with `texts.title`. The call of `messages` further down keeps no result: it works by being run
 * when this module is loaded, so its messages are there once something has imported the module.
 */
import { messages, texts } from '../../base/translations.ts';

/**
 * A number in braces stands for the same value in all three languages, while its place may differ.
 * `{1|# invoice|# invoices}` picks a form by the count and puts the count at `#`: 1 gives '1
 * invoice' and 3 gives '3 invoices'. Arabic has five forms, and the first two say one and two in
 * words, without `#`. Its word for two invoices differs between `ofOpen` and `invoices` because
 * the grammatical case does, so one list cannot be copied over the other.
 */
export default texts({
  title: ['Collection', 'التحصيل', 'Encaissement'],
  helpSelect: [
    'Tap the invoices that the customer pays.',
    'اضغط على الفواتير التي سيدفعها العميل.',
    'Touchez les factures que le client paie.',
  ],
  helpNext: [
    'Then say how he pays: in full or in part.',
    'ثم أدخل طريقة الدفع: كاملًا أو جزءًا منه.',
    'Indiquez ensuite comment il paie : tout ou une partie.',
  ],

  // The open invoices
  early: ['{0} off today', 'خصم {0} اليوم', '{0} de remise ce jour'],
  ofOpen: [
    '{0} of {1|# invoice|# invoices}, of {2}',
    '{0} من {1|فاتورة واحدة|فاتورتين|# فواتير|# فاتورة|# فاتورة} بقيمة {2}',
    '{0} sur {1|# facture|# factures} de {2}',
  ],
  selectAll: ['All', 'الكل', 'Toutes'],
  selectNone: ['None', 'إلغاء الكل', 'Aucune'],
  selected: ['Selected', 'المحدد', 'Sélection'],
  next: ['Next', 'التالي', 'Suivant'],
  about: ['About {0}', 'تفاصيل {0}', 'Détails de {0}'],
  nothingOpen: ['No open invoice', 'لا توجد فواتير مفتوحة', 'Aucune facture ouverte'],
  nothingOpenMore: [
    'This customer has paid everything.',
    'سدد هذا العميل جميع فواتيره.',
    'Ce client a tout payé.',
  ],
  noneFound: ['No invoice has this number', 'لا توجد فاتورة بهذا الرقم', "Aucune facture n'a ce numéro"],
  customerInfo: ['Customer', 'العميل', 'Client'],
  inProcess: ['In process', 'قيد التحصيل', 'En cours'],
  inProcessMore: [
    'Paid, but the money has not arrived yet',
    'دُفعت ولم يصل المبلغ بعد',
    "Payé, mais l'argent n'est pas encore arrivé",
  ],

  // One of them
  invoice: ['Invoice', 'الفاتورة', 'Facture'],
  date: ['Date', 'التاريخ', 'Date'],
  dueDate: ['Due', 'الاستحقاق', 'Échéance'],
  total: ['Total', 'الإجمالي', 'Total'],
  paidBefore: ['Paid before', 'المدفوع سابقًا', 'Déjà payé'],
  remaining: ['Still open', 'المتبقي', 'Reste dû'],
  allowance: ['Off when paid today', 'الخصم عند الدفع اليوم', "Remise si payée aujourd'hui"],

  // The payment
  payment: ['Payment', 'الدفع', 'Paiement'],
  invoices: [
    '{0|# invoice|# invoices}',
    '{0|فاتورة واحدة|فاتورتان|# فواتير|# فاتورة|# فاتورة}',
    '{0|# facture|# factures}',
  ],
  forEarly: ['For paying early', 'خصم السداد المبكر', 'Escompte'],
  letOff: ['Allowance', 'السماح', 'Geste commercial'],
  inAdvance: ['Kept as an advance payment', 'يُحفظ كدفعة مقدمة', 'Gardé comme acompte'],
  receiptTotal: ['Receipt total', 'إجمالي السند', 'Total du reçu'],
  draft: ['Receipt draft', 'مسودة الإيصال', 'Brouillon du reçu'],
  collect: ['Collect', 'تحصيل', 'Encaisser'],

  // What goes to which invoice
  shares: ['Which invoices?', 'توزيع المبلغ', 'Quelles factures ?'],
  shared: ['Assigned', 'الموزع', 'Réparti'],
  toShare: ['Left to assign', 'المتبقي للتوزيع', 'Reste à répartir'],
  automatic: ['Oldest first', 'الأقدم أولًا', 'Par ancienneté'],
  share: ['Amount', 'المبلغ', 'Montant'],
  rest: ['The rest: {0}', 'الباقي: {0}', 'Le reste : {0}'],
});

// The keys are names that other code uses as plain text, also the one that contains spaces, so
// renaming one here needs the same change wherever it is used. What follows a dot belongs to the
// message before it: `.more` adds a sentence of explanation, `.yes` and `.no` word the two answers
// to a question. The part before the dot therefore has to match exactly, as in
// 'CancelCollectionPayment.yes'. Here too `{0}` is filled in by whoever shows the message: 'The
// customer pays {0} too much' needs the surplus, not the whole payment.
messages({
  PaidOtherwise: [
    '{0} is paid in other ways already',
    'تم دفع {0} بطرق أخرى',
    '{0} sont déjà payés autrement',
  ],
  selectInvoice: ['Choose an invoice first', 'اختر فاتورة أولًا', "Choisissez d'abord une facture"],
  CollectionIsNotFifo: [
    'An older invoice stays open',
    'ستبقى فاتورة أقدم غير مسددة',
    'Une facture plus ancienne reste ouverte',
  ],
  'CollectionIsNotFifo.more': [
    'The company wants the oldest ones to be paid first.',
    'تفضل الشركة سداد الفواتير الأقدم أولًا.',
    "L'entreprise préfère que les plus anciennes soient payées d'abord.",
  ],
  noInProcessInvoice: [
    'No payment is in process',
    'لا توجد دفعات قيد التحصيل',
    "Aucun paiement n'est en cours",
  ],
  CancelCollectionPayment: [
    'Give up this collection?',
    'هل تريد التراجع عن هذا التحصيل؟',
    'Abandonner cet encaissement ?',
  ],
  'CancelCollectionPayment.more': [
    'How the customer pays will be forgotten.',
    'لن تُحفظ بيانات الدفع.',
    'Le paiement saisi sera oublié.',
  ],
  'CancelCollectionPayment.yes': ['Give up', 'تراجع', 'Abandonner'],
  'CancelCollectionPayment.no': ['Stay', 'البقاء', 'Rester'],

  // What keeps a receipt from being saved
  EmptyRefNumber: [
    'Enter the reference of the receipt',
    'أدخل الرقم المرجعي للسند',
    'Saisissez la référence du reçu',
  ],
  TotalRecieptLessThanZero: ['Nothing is paid yet', 'لم يُدفع شيء بعد', "Rien n'est encore payé"],
  TotalPaymentLessThanZero: [
    'Enter what the customer pays',
    'أدخل المبلغ الذي يدفعه العميل',
    'Saisissez ce que le client paie',
  ],
  CustomAllowanceOverMax: [
    'The allowance may be {0} at most',
    'الحد الأقصى للسماح {0}',
    'Le geste commercial est de {0} au plus',
  ],
  TotalPaymentOverTotalReceipt: [
    'The customer pays {0} too much',
    'المبلغ المدفوع يزيد بمقدار {0}',
    'Le client paie {0} de trop',
  ],
  'TotalPaymentOverTotalReceipt.more': [
    'Choose more invoices, or take less.',
    'اختر فواتير أخرى أو خفّض المبلغ.',
    "Choisissez d'autres factures, ou prenez moins.",
  ],
  'Allow exceed max allowance percentage per receipt': [
    'An allowance of {0} needs an approval',
    'سماح بمبلغ {0} يحتاج إلى موافقة',
    'Un geste commercial de {0} demande une autorisation',
  ],
  CollectedExceedInvoiceSelection: [
    'Assign {0}, no more and no less',
    'وزّع {0} بالكامل دون زيادة',
    'Répartissez {0}, ni plus ni moins',
  ],
  ExceedInvoiceSelection: [
    'Only {0} of this invoice is open',
    'المتبقي من هذه الفاتورة {0} فقط',
    'Il ne reste que {0} sur cette facture',
  ],
});
