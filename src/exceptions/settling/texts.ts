import { messages, type Text, texts } from '../../base/translations.ts';
import { TaskStatus } from '../../data/tables/exceptions.ts';

const words = texts({
  title: ['Exceptions', 'الاستثناءات', 'Exceptions'],
  ofCustomer: ["A customer's exceptions", 'استثناءات العميل', "Exceptions d'un client"],
  ofSalesman: ["A salesman's exceptions", 'استثناءات المندوب', "Exceptions d'un vendeur"],
  ofMerchandiser: ["A merchandiser's exceptions", 'استثناءات المنسّق', "Exceptions d'un marchandiseur"],
  exception: ['Exception', 'استثناء', 'Exception'],

  show: ['Show', 'عرض', 'Afficher'],
  all: ['All', 'الكل', 'Toutes'],
  groups: ['Groups', 'المجموعات', 'Groupes'],
  byCustomer: ['By customer', 'حسب العميل', 'Par client'],
  byColleague: ['By colleague', 'حسب الزميل', 'Par collègue'],
  nobodyElse: ['Nobody else', 'لا أحد غيرك', "Personne d'autre"],
  overdue: ['{0} overdue', '{0} متأخرة', '{0} en retard'],
  dueOn: ['Due {0}', 'تُستحق {0}', 'À régler {0}'],
  wasDue: ['Was due {0}', 'كانت مستحقة {0}', 'Échue {0}'],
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

  new: ['New', 'جديد', 'Nouvelle'],
  resolved: ['Resolved', 'تم الحل', 'Résolue'],
  ignored: ['Ignored', 'تم التجاهل', 'Ignorée'],
  sentBack: ['Sent back', 'تمت الإعادة', 'Renvoyée'],
  closed: ['Closed', 'تم الإغلاق', 'Close'],

  due: ['Due', 'موعد الاستحقاق', 'Échéance'],
  noticed: ['Noticed', 'تاريخ الرصد', 'Remarquée'],
  importance: ['Importance', 'الأهمية', 'Importance'],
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
export default words;

/** By the values of `TaskStatus`. */
export const stateNames: Readonly<Record<number, Text>> = {
  [TaskStatus.open]: words.new,
  [TaskStatus.completed]: words.resolved,
  [TaskStatus.ignored]: words.ignored,
  [TaskStatus.sentBack]: words.sentBack,
  [TaskStatus.closed]: words.closed,
};

messages({
  undefinedUser: ['Somebody else', 'شخص آخر', "Quelqu'un d'autre"],
  selectAction: ['What is to become of it?', 'ماذا تريد أن تفعل؟', 'Que voulez-vous en faire ?'],
  'selectAction.more': [
    'Resolve it, ignore it, send it back or close it.',
    'حلّ الاستثناء أو تجاهله أو أعده أو أغلقه.',
    'Résolvez-la, ignorez-la, renvoyez-la ou fermez-la.',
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
