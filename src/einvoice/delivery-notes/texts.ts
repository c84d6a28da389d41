/** The words of the screen that makes invoices of delivery notes. */
import { messages, texts } from '../../base/translations.ts';

/**
 * Each entry holds its wording in English, Arabic and French, in that order. All three are plain
 * strings, so the types would not notice two that changed places. In convert, the braces take the
 * first value given and choose by it between the wording for one and the wording for more, where #
 * stands for the number: 1 gives "Invoice 1 note", 3 gives "Invoice 3 notes". Both wordings have
 * to stay in every language. Names that end in More explain the short line of the same name
 * without it, so the two change together. The last four tell how far an invoice has come with its
 * clearance.
 */
export default texts({
  title: ['Delivery notes', 'سندات التسليم', 'Bons de livraison'],
  lists: ['Delivery notes and invoices', 'سندات التسليم والفواتير', 'Bons de livraison et factures'],
  notes: ['To invoice', 'للفوترة', 'À facturer'],
  invoices: ['Invoiced', 'تمت فوترتها', 'Facturés'],

  noNotes: ['Everything is invoiced', 'تمت فوترة كل شيء', 'Tout est facturé'],
  noNotesMore: [
    'No delivery note waits for its invoice.',
    'لا يوجد سند تسليم بانتظار فاتورته.',
    "Aucun bon de livraison n'attend sa facture.",
  ],
  noInvoices: ['No invoices', 'لا توجد فواتير', 'Aucune facture'],
  noInvoicesMore: [
    'Invoices made of delivery notes are listed here.',
    'تظهر هنا الفواتير الصادرة عن سندات التسليم.',
    'Les factures faites à partir de bons de livraison sont listées ici.',
  ],
  noneFound: ['Nothing found', 'لا توجد نتائج', 'Aucun résultat'],
  needsCompany: ['Not without a network', 'يتطلب الاتصال بالشبكة', 'Pas sans réseau'],
  needsCompanyMore: [
    'Only the company can make invoices of delivery notes.',
    'الشركة وحدها تصدر فواتير لسندات التسليم.',
    "Seule l'entreprise peut facturer les bons de livraison.",
  ],
  again: ['Try again', 'إعادة المحاولة', 'Réessayer'],

  all: ['All', 'الكل', 'Tous'],
  choose: ['Make invoices', 'إصدار الفواتير', 'Facturer'],
  convert: ['Invoice {0|1 note|# notes}', 'فوترة {0|سند واحد|# سندات}', 'Facturer {0|1 bon|# bons}'],

  from: ['From', 'من', 'Du'],
  to: ['To', 'إلى', 'Au'],
  anyFrom: ['From any day', 'من أي يوم', "Depuis n'importe quel jour"],
  anyTo: ['To any day', 'إلى أي يوم', "Jusqu'à n'importe quel jour"],
  refresh: ['Refresh', 'تحديث', 'Actualiser'],
  answer: ['Details', 'التفاصيل', 'Détails'],
  print: ['Print', 'طباعة', 'Imprimer'],

  waiting: ['Not cleared yet', 'لم تُعتمد بعد', 'Pas encore validée'],
  cleared: ['Cleared', 'معتمدة', 'Validée'],
  remarked: ['Cleared, with remarks', 'معتمدة مع ملاحظات', 'Validée, avec remarques'],
  rejected: ['Rejected', 'مرفوضة', 'Refusée'],
});

// What the call returns is not kept: it counts for its effect, which takes place when this module
// is loaded. A key with ".more" explains the message before the dot, and ".yes" words the consent
// to its question, so a renamed key takes these along. The numbers in braces are places of values,
// and each language has to use the same ones. ConvertingDNs begins at {1}: with "A", 2 and 5 in
// places 1 to 3 it reads "A: 2 of 5", and place 0 goes unused. Keep notesNotConverted and
// conversionUnanswered apart: after the first the note is not invoiced by this attempt, after the
// second nobody here knows yet.
messages({
  ZatcaNotActivated: [
    'E-invoicing has not begun yet',
    'لم تبدأ الفوترة الإلكترونية بعد',
    "La facturation électronique n'a pas encore commencé",
  ],
  NotAllowedToConvert: [
    'The company makes invoices of delivery notes itself',
    'تتولى الشركة إصدار فواتير سندات التسليم',
    "L'entreprise facture elle-même les bons de livraison",
  ],
  PleaseSelectDN: [
    'Choose a delivery note first',
    'اختر سند تسليم أولًا',
    "Choisissez d'abord un bon de livraison",
  ],
  PleaseSyncUnsentVouchers: [
    'The company has to know of earlier invoices first',
    'يجب أن تصل الفواتير السابقة إلى الشركة أولًا',
    "L'entreprise doit d'abord recevoir les factures précédentes",
  ],
  'PleaseSyncUnsentVouchers.more': [
    'Synchronise, then try again.',
    'قم بالمزامنة ثم أعد المحاولة.',
    'Synchronisez, puis réessayez.',
  ],
  convertNotes: [
    'Make {0|an invoice of 1 delivery note|invoices of # delivery notes}?',
    'إصدار {0|فاتورة لسند تسليم واحد|فواتير لـ # سندات تسليم}؟',
    'Faire {0|une facture de 1 bon de livraison|des factures de # bons de livraison} ?',
  ],
  'convertNotes.more': [
    'They go to the tax authority and cannot be changed afterwards.',
    'تُرسل إلى هيئة الضرائب ولا يمكن تعديلها بعد ذلك.',
    "Elles partent à l'administration fiscale et ne peuvent plus être modifiées.",
  ],
  'convertNotes.yes': ['Make invoices', 'إصدار الفواتير', 'Facturer'],
  validatingDNs: [
    'Checking with the tax authority',
    'جارٍ التحقق لدى هيئة الضرائب',
    "Vérification auprès de l'administration fiscale",
  ],
  ConvertingDNs: ['{1}: {2} of {3}', '{1}: {2} من {3}', '{1} : {2} sur {3}'],
  selectedVouchersHaveErrors: [
    'The tax authority would not take these invoices: {0}',
    'لن تقبل هيئة الضرائب هذه الفواتير: {0}',
    "L'administration fiscale refuserait ces factures : {0}",
  ],
  'selectedVouchersHaveErrors.more': [
    'They stay delivery notes.',
    'ستبقى سندات تسليم.',
    'Elles restent des bons de livraison.',
  ],
  notesConverted: [
    '{0|1 delivery note is|# delivery notes are} invoiced',
    'تمت فوترة {0|سند تسليم واحد|# سندات تسليم}',
    '{0|1 bon de livraison est facturé|# bons de livraison sont facturés}',
  ],
  notesNotConverted: [
    'The company has not invoiced {0}',
    'لم تُصدر الشركة فاتورة لـ {0}',
    "L'entreprise n'a pas facturé {0}",
  ],
  'notesNotConverted.more': [
    'Somebody else may have done it, or cancelled the delivery.',
    'ربما أصدرها شخص آخر أو أُلغي التسليم.',
    "Quelqu'un d'autre l'a peut-être fait, ou a annulé la livraison.",
  ],
  conversionUnanswered: [
    '{0}: the company has not answered',
    '{0}: لم تُجب الشركة',
    "{0} : l'entreprise n'a pas répondu",
  ],
  'conversionUnanswered.more': [
    'It may be invoiced already. That shows here as soon as there is a network.',
    'ربما تمت فوترته. سيظهر ذلك هنا عند توفر الشبكة.',
    'Il est peut-être déjà facturé. Cela se verra ici dès que le réseau revient.',
  ],
});
