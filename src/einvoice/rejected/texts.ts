/*
 * Holds what the screen of rejected invoices says, in English, Arabic and French, in that order
 * throughout. The default export carries the titles, keys, standings and the words for empty
 * lists. The call of messages below runs when the module is loaded and adds the questions and
 * reports about issuing again, which are then found by key.
 */
import { messages, texts } from '../../base/translations.ts';

/**
 * The keys rejected, waiting, cleared and cancelled are spelled like the four values of Standing
 * in rejectedInvoices.ts, so a new standing there wants its words here. In reissue, {0} takes the
 * number of chosen invoices.
 */
export default texts({
  title: ['Rejected invoices', 'الفواتير المرفوضة', 'Factures refusées'],
  new: ['Rejected', 'مرفوضة', 'Refusées'],
  processed: ['Processed', 'تمت معالجتها', 'Traitées'],

  noneNew: ['Nothing is rejected', 'لا توجد فواتير مرفوضة', 'Rien de refusé'],
  noneNewMore: [
    'What the tax authority rejects is listed here.',
    'تظهر هنا الفواتير التي ترفضها هيئة الضرائب.',
    "Ce que l'administration fiscale refuse est listé ici.",
  ],
  noneProcessed: ['Nothing here yet', 'لا يوجد شيء بعد', 'Rien pour le moment'],
  noneProcessedMore: [
    'Rejected e-invoices that were issued again or cancelled are listed here.',
    'تظهر هنا الفواتير المرفوضة التي أُعيد إصدارها أو أُلغيت.',
    'Les factures refusées, puis réémises ou annulées, sont listées ici.',
  ],
  noneFound: ['Nothing found', 'لا توجد نتائج', 'Aucun résultat'],

  whatNow: [
    'First correct what was rejected, such as the data of the customer.',
    'صحّح أولًا سبب الرفض، مثل بيانات العميل.',
    "Corrigez d'abord le motif du refus, par exemple la fiche du client.",
  ],
  selectAll: ['All', 'الكل', 'Toutes'],
  selectNone: ['None', 'لا شيء', 'Aucune'],
  choose: ['Issue again', 'إعادة الإصدار', 'Réémettre'],
  reissue: ['Issue again ({0})', 'إعادة الإصدار ({0})', 'Réémettre ({0})'],
  answer: ['Details', 'التفاصيل', 'Détails'],
  customer: ['Customer record', 'بيانات العميل', 'Fiche du client'],
  print: ['Print', 'طباعة', 'Imprimer'],

  noReason: ['Rejected, without a reason', 'مرفوضة دون ذكر السبب', 'Refusée sans motif'],
  rejected: ['Rejected', 'مرفوضة', 'Refusée'],
  waiting: ['Issued again, not cleared yet', 'أُعيد إصدارها ولم تُعتمد بعد', 'Réémise, pas encore validée'],
  cleared: ['Cleared', 'معتمدة', 'Validée'],
  cancelled: ['Cancelled', 'ملغاة', 'Annulée'],
});

// A key with .more or .yes belongs to the message before the dot. {0|1 e-invoice|# e-invoices}
// picks its form by the number, so 1 gives "Issue 1 e-invoice again?" and 3 gives "Issue 3
// e-invoices again?". The order of parameters counts: reissuing starts at {1} and shows nothing of
// {0}, and reissuedAndRejected takes the rejected before the cleared.
messages({
  PleaseSelectZatcaVoucher: [
    'Choose what to issue again',
    'اختر ما تريد إعادة إصداره',
    'Choisissez quoi réémettre',
  ],
  reissueVouchers: [
    'Issue {0|1 e-invoice|# e-invoices} again?',
    'إعادة إصدار {0|فاتورة إلكترونية واحدة|# فواتير إلكترونية}؟',
    'Réémettre {0|1 facture électronique|# factures électroniques} ?',
  ],
  'reissueVouchers.more': [
    'The tax authority gets the data of customers and items that the company has now.',
    'تُرسل إلى هيئة الضرائب بيانات العملاء والأصناف الحالية لدى الشركة.',
    "L'administration fiscale reçoit les données actuelles de l'entreprise sur les clients et les articles.",
  ],
  'reissueVouchers.yes': ['Issue again', 'إعادة الإصدار', 'Réémettre'],
  reissuing: ['{1}: {2} of {3}', '{1}: {2} من {3}', '{1} : {2} sur {3}'],
  reissued: [
    '{0|1 e-invoice is|# e-invoices are} cleared',
    'تم اعتماد {0|فاتورة إلكترونية واحدة|# فواتير إلكترونية}',
    '{0|1 facture est validée|# factures sont validées}',
  ],
  reissuedAndRejected: [
    'Rejected again: {0}, cleared: {1}',
    'رُفضت مجددًا: {0}، اعتُمدت: {1}',
    'Refusées à nouveau : {0}, validées : {1}',
  ],
  notRejectedAnyMore: ['{0}: not rejected any more', '{0}: لم تعد مرفوضة', "{0} : n'est plus refusée"],
});
