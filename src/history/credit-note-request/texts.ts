/*
 * Gives the wording for credit note requests, each entry in English, Arabic and French, in that
 * order. The default export is read by property, as the view does, while the entries passed to
 * messages are registered when the module loads and are then called up by name. That is why
 * writeCreditNoteRequest.ts imports this module without taking anything from it: its refusal needs
 * the message to be there. Numbers in braces are filled from the arguments that come with the
 * text.
 */
import { messages, texts } from '../../base/translations.ts';

/**
 * Some names here are also keys of tabs and chips in the view, such as DirectRequest and
 * GetMTDDate, so renaming one means changing both. In a text that counts, the forms stand between
 * bars and # is the number. English and French have two forms, for one and for more; Arabic has
 * five, for one, two, few, many and other, so 3 items take its third form and 11 its fourth.
 */
export default texts({
  creditNoteRequest: ['Credit note request', 'طلب إشعار دائن', "Demande d'avoir"],
  kind: ['What it is for', 'سبب الطلب', 'Objet de la demande'],
  ReferenceInvoice: ['For an invoice', 'عن فاتورة', 'Sur facture'],
  DirectRequest: ['Amount only', 'مبلغ فقط', 'Montant seul'],

  // The invoices
  invoiceDateDesc: ['Newest first', 'الأحدث أولًا', 'Plus récentes'],
  invoiceDateAsc: ['Oldest first', 'الأقدم أولًا', 'Plus anciennes'],
  invoiceNumberDesc: ['Highest number', 'الرقم الأعلى', 'Numéro le plus haut'],
  invoiceNumberAsc: ['Lowest number', 'الرقم الأدنى', 'Numéro le plus bas'],
  askCompany: ['Search at the company', 'البحث لدى الشركة', "Chercher à l'entreprise"],
  known: ['Back to the list here', 'العودة إلى القائمة هنا', "Revenir à la liste d'ici"],
  requestedBefore: ['Requested: {0}', 'المطلوب سابقًا: {0}', 'Déjà demandé : {0}'],
  noInvoices: ['No invoices here', 'لا توجد فواتير هنا', 'Aucune facture ici'],
  noInvoicesHint: [
    'The company may know older ones.',
    'قد تكون لدى الشركة فواتير أقدم.',
    "L'entreprise en connaît peut-être de plus anciennes.",
  ],

  // The search at the company
  searchTitle: ['Search invoices', 'البحث عن الفواتير', 'Chercher des factures'],
  invoiceNumber: ['Invoice number', 'رقم الفاتورة', 'Numéro de facture'],
  period: ['Period', 'الفترة', 'Période'],
  GetYesterdayDate: ['Since yesterday', 'منذ أمس', 'Depuis hier'],
  GetTodayDate: ['Today', 'اليوم', "Aujourd'hui"],
  GetMTDDate: ['This month', 'هذا الشهر', 'Ce mois-ci'],
  from: ['From', 'من', 'Du'],
  to: ['To', 'إلى', 'Au'],
  search: ['Search', 'بحث', 'Chercher'],

  // The items
  selectAll: ['Select all', 'تحديد الكل', 'Tout choisir'],
  percent: ['Percentage', 'النسبة المئوية', 'Pourcentage'],
  CNRPercentMessage: [
    'How much of each item, in percent?',
    'كم بالمئة من كل صنف؟',
    'Quel pourcentage de chaque article ?',
  ],
  apply: ['Apply', 'تطبيق', 'Appliquer'],
  reset: ['Clear', 'مسح', 'Effacer'],
  paid: ['Paid {0}', 'المدفوع {0}', 'Payé {0}'],
  left: ['{0} left', 'المتبقي {0}', 'Reste {0}'],
  nothingLeft: ['Nothing left', 'لم يبقَ شيء', 'Plus rien'],
  items: ['{0|# item|# items}', '{0|صنف واحد|صنفان|# أصناف|# صنفًا|# صنف}', '{0|# article|# articles}'],
  next: ['Next', 'التالي', 'Suivant'],
  summary: ['Summary', 'الملخص', 'Récapitulatif'],
  toCredit: ['To be credited', 'المبلغ المطلوب', 'À créditer'],
  invoice: ['Invoice', 'الفاتورة', 'Facture'],
  reason: ['Reason', 'السبب', 'Motif'],
  confirm: ['Request', 'طلب', 'Demander'],

  // Without an invoice
  amount: ['Amount', 'المبلغ', 'Montant'],
  howMuch: ['How much does he get back?', 'ما المبلغ الذي سيُعاد إليه؟', 'Combien lui rendre ?'],
  directHint: [
    'This request names no invoice.',
    'لا يشير هذا الطلب إلى فاتورة.',
    'Cette demande ne cite aucune facture.',
  ],
});

// A suffix ties an entry to its message: .more is the explanation below it, .yes and .no are the
// answers to a question. The parts share one list of arguments, so TotalCNRMsg needs two, the sum
// for {0} and the invoice total for {1}, although its first line uses only one. For
// requestedMeanwhile {0} is the invoice number. Its explanation says that nothing was saved, which
// fits because refuseGone runs before the first insert; moving that check would put the wording in
// question.
messages({
  ALLOWCNRequest: ['Credit note for this customer', 'إشعار دائن لهذا العميل', 'Avoir pour ce client'],
  ALLOWDrctCNRst: ['Credit note without an invoice', 'إشعار دائن بلا فاتورة', 'Avoir sans facture'],
  ALLOWCNRequestReason: [
    'Why does he get money back?',
    'لماذا يُعاد إليه المبلغ؟',
    "Pourquoi lui rendre de l'argent ?",
  ],

  InvoiceIsTotalyCreditNoteRequested: [
    'All of this invoice was requested before',
    'سبق طلب كامل قيمة هذه الفاتورة',
    'Toute cette facture a déjà été demandée',
  ],
  'InvoiceIsTotalyCreditNoteRequested.more': [
    'Choose another invoice.',
    'اختر فاتورة أخرى.',
    'Choisissez une autre facture.',
  ],
  nothingLeftToRequest: [
    'Nothing is left of these items',
    'لم يبقَ شيء من قيمة هذه الأصناف',
    'Il ne reste rien sur ces articles',
  ],
  'nothingLeftToRequest.more': [
    'Their whole value was requested before. Choose others.',
    'سبق طلب كامل قيمتها. اختر أصنافًا أخرى.',
    'Toute leur valeur a déjà été demandée. Choisissez-en d’autres.',
  ],
  requestedMeanwhile: [
    'Less is left of {0} now',
    'أصبح المتبقي من {0} أقل الآن',
    'Il reste moins sur {0} maintenant',
  ],
  'requestedMeanwhile.more': [
    'Goods have come back, or their money was requested. Nothing was saved. Go back and open the invoice again.',
    'أُرجعت بضاعة أو طُلبت قيمتها. لم يُحفظ شيء. ارجع وافتح الفاتورة من جديد.',
    "Des articles ont été retournés, ou leur valeur déjà demandée. Rien n'est enregistré. Revenez et rouvrez la facture.",
  ],

  SelectItemFirst: ['Choose an item first', 'اختر صنفًا أولًا', "Choisissez d'abord un article"],
  PercentMoreThanMax: ['100 % is the most', 'الحد الأقصى 100٪', 'Le maximum est de 100 %'],
  PercentLessThanZero: [
    'Type a percentage first',
    'أدخل النسبة المئوية أولًا',
    "Saisissez d'abord un pourcentage",
  ],

  InsertCorrectCNRValue: [
    'Type an amount above 0',
    'أدخل مبلغًا أكبر من 0',
    'Saisissez un montant supérieur à 0',
  ],
  confirmCNRMsg: [
    'Request a credit note of {0}?',
    'هل تريد طلب إشعار دائن بقيمة {0}؟',
    'Demander un avoir de {0} ?',
  ],
  'confirmCNRMsg.yes': ['Request', 'طلب', 'Demander'],
  'confirmCNRMsg.no': ['Back', 'رجوع', 'Revenir'],
  TotalCNRMsg: [
    'Request a credit note of {0}?',
    'هل تريد طلب إشعار دائن بقيمة {0}؟',
    'Demander un avoir de {0} ?',
  ],
  'TotalCNRMsg.more': ['Invoice total: {1}', 'إجمالي الفاتورة: {1}', 'Total de la facture : {1}'],
  'TotalCNRMsg.yes': ['Request', 'طلب', 'Demander'],
  'TotalCNRMsg.no': ['Back', 'رجوع', 'Revenir'],
});
