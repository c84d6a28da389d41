/*
 * Holds the words of the yes-no screen in English, Arabic and French, in that order. The messages
 * are registered under their codes as soon as the module is loaded, and are then found by code;
 * the other texts are exported as an object whose entries are passed on directly.
 */
import { messages, texts } from '../../base/translations.ts';

// The part before the dot ties entries to one message: `.more` adds the longer explanation, `.yes`
// and `.no` name the two ways to answer it.
messages({
  MustSelectStatus: ['Answer a question first', 'أجب عن سؤال أولًا', "Répondez d'abord à une question"],
  'MustSelectStatus.more': [
    'One tap on an answer is enough.',
    'تكفي نقرة واحدة على الإجابة.',
    'Un appui sur une réponse suffit.',
  ],
  CancelYesNo: ['Leave without saving?', 'هل تريد الخروج دون حفظ؟', 'Quitter sans enregistrer ?'],
  'CancelYesNo.more': [
    'Your answers since the last save will be lost.',
    'ستُفقد إجاباتك منذ آخر حفظ.',
    'Vos réponses depuis le dernier enregistrement seront perdues.',
  ],
  'CancelYesNo.yes': ['Leave', 'خروج', 'Quitter'],
  'CancelYesNo.no': ['Stay here', 'البقاء هنا', 'Rester ici'],
});

/**
 * `{0}` marks where a value is filled in, so it has to be kept in all three languages.
 */
export default texts({
  shop: ['Check the shop', 'فحص المتجر', 'Contrôler le magasin'],
  salesman: ['Check the salesman', 'تقييم المندوب', 'Évaluer le vendeur'],
  beforeField: ['Before the field', 'قبل النزول للميدان', 'Avant le terrain'],
  answered: ['Answered', 'تمت الإجابة', 'Répondu'],
  save: ['Save', 'حفظ', 'Enregistrer'],

  invoice: ['Last invoice', 'آخر فاتورة', 'Dernière facture'],
  receipt: ['Last payment', 'آخر دفعة', 'Dernier paiement'],
  visits: ['Last visits', 'آخر الزيارات', 'Dernières visites'],
  outstanding: ['Open invoices', 'الفواتير المستحقة', 'Factures ouvertes'],
  balance: ['He owes', 'الرصيد المستحق', 'Il doit'],
  askBalance: ['What he owes', 'كم عليه؟', "Ce qu'il doit"],
  refresh: ['Refresh', 'تحديث', 'Actualiser'],
  due: ['Due {0}', 'تستحق {0}', 'Échéance {0}'],
  overdue: ['Overdue', 'متأخرة', 'En retard'],
  total: ['Total', 'المجموع', 'Total'],
  paid: ['Paid', 'المدفوع', 'Payé'],
  madeOn: ['Date', 'التاريخ', 'Date'],
  dueOn: ['Due', 'الاستحقاق', 'Échéance'],
});
