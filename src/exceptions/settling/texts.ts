/*
 * Gives the words for settling exceptions in English, Arabic and French. The default export holds
 * the labels that a screen draws by key, while the call of messages returns nothing that is kept,
 * so its entries are there for whoever imports this module for its effect. Each entry is an array
 * in that same order of languages, and the place in the array alone tells which language a text
 * belongs to.
 */
import { messages, texts } from '../../base/translations.ts';

/**
 * A new entry needs all its three texts, in the order of the others. Where a text has {0}, the
 * translations carry it too, though its place may differ: with 3 the entry overdue gives "3
 * overdue" and "3 en retard".
 */
export default texts({
  ofCustomer: ["A customer's exceptions", 'استثناءات العميل', "Exceptions d'un client"],
  ofSalesman: ["A salesman's exceptions", 'استثناءات المندوب', "Exceptions d'un vendeur"],
  ofMerchandiser: ["A merchandiser's exceptions", 'استثناءات المنسّق', "Exceptions d'un marchandiseur"],

  groups: ['Groups', 'المجموعات', 'Groupes'],
  byCustomer: ['By customer', 'حسب العميل', 'Par client'],
  byColleague: ['By colleague', 'حسب الزميل', 'Par collègue'],
  nobodyElse: ['Nobody else', 'لا أحد غيرك', "Personne d'autre"],
  overdue: ['{0} overdue', '{0} متأخرة', '{0} en retard'],
  nothing: ['Nothing to see to', 'لا شيء يحتاج إلى متابعة', 'Rien à traiter'],
  nothingHint: [
    'What the company notices about your customers appears here.',
    'يظهر هنا ما تلاحظه الشركة عن عملائك.',
    "Ce que l'entreprise remarque chez vos clients apparaît ici.",
  ],
  allSettled: ['Everything is settled', 'تمت معالجة كل شيء', 'Tout est réglé'],
  nothingOfKind: ['None of this kind', 'لا يوجد من هذا النوع', 'Aucune de ce type'],

  old: ['Not refreshed', 'لم يتم التحديث', 'Non actualisé'],
  asOf: ['What you see is from: {0}', 'ما تراه يعود إلى: {0}', 'Ce que vous voyez date de : {0}'],

  more: ['More about it', 'المزيد عنه', 'En savoir plus'],
  less: ['Less', 'أقل', 'Moins'],
  before: ['What was done before', 'ما تم من قبل', 'Ce qui a été fait avant'],

  action: ['What is to become of it?', 'ماذا تريد أن تفعل؟', 'Que voulez-vous en faire ?'],
  noActions: [
    'Your company has not said yet how this can be settled.',
    'لم تحدد شركتك بعد كيف يُعالج هذا الاستثناء.',
    "Votre entreprise n'a pas encore dit comment traiter cette exception.",
  ],
  Resolve: ['Resolve', 'حل', 'Résoudre'],
  Ignore: ['Ignore', 'تجاهل', 'Ignorer'],
  SendToInitiator: ['Send back', 'إعادة', 'Renvoyer'],
  Close: ['Close', 'إغلاق', 'Clore'],
  reason: ['Reason', 'السبب', 'Motif'],
  note: ['Note', 'ملاحظة', 'Note'],
  picture: ['Picture', 'صورة', 'Photo'],
  deletePictures: ['Delete {0}', 'حذف {0}', 'Supprimer {0}'],
  confirm: ['Confirm', 'تأكيد', 'Confirmer'],
});

// Keys with a dot belong to the message before the dot: .more is its second line, .yes and .no are
// its answers. The numbers count across both lines of ConfirmMerchException, so the question takes
// {0} and the line below it {1}. Renaming such a message means renaming its dotted keys as well.
messages({
  undefinedUser: ['Somebody else', 'شخص آخر', "Quelqu'un d'autre"],
  selectAction: ['What is to become of it?', 'ماذا تريد أن تفعل؟', 'Que voulez-vous en faire ?'],
  'selectAction.more': [
    'Resolve it, ignore it, send it back or close it.',
    'حلّ الاستثناء أو تجاهله أو أعده أو أغلقه.',
    'Résolvez-la, ignorez-la, renvoyez-la ou clôturez-la.',
  ],
  selectActionReason: ['Why?', 'ما السبب؟', 'Pour quel motif ?'],
  'selectActionReason.more': [
    'Choose a reason. Then it can be confirmed.',
    'اختر سببًا، ثم يمكنك التأكيد.',
    'Choisissez un motif. Vous pourrez alors confirmer.',
  ],
  ConfirmMerchException: ['{0}?', '{0}؟', '{0} ?'],
  'ConfirmMerchException.more': [
    '{1}. The company hears of it.',
    '{1}. ستعلم الشركة بذلك.',
    "{1}. L'entreprise en sera informée.",
  ],
  'ConfirmMerchException.yes': ['Confirm', 'تأكيد', 'Confirmer'],
  'ConfirmMerchException.no': ['Back', 'رجوع', 'Revenir'],
  ExceptionSettled: ['Exception saved: {0}', 'حُفظ الاستثناء: {0}', 'Exception enregistrée : {0}'],
  ExceptionIsGone: [
    'The company has withdrawn this exception',
    'سحبت الشركة هذا الاستثناء',
    "L'entreprise a retiré cette exception",
  ],
  'ExceptionIsGone.more': [
    'There is nothing left to do about it. Go back to the list.',
    'لم يعد هناك ما يلزم فعله. ارجع إلى القائمة.',
    "Il n'y a plus rien à faire. Revenez à la liste.",
  ],
});
