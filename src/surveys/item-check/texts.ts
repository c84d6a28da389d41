/*
 * Holds the words of the item checks, each in English, Arabic and French in that order. The
 * messages are registered by name when this module is loaded, and screens then ask for them by
 * that name. The short labels are exported as values instead, which screens pass to their text
 * method. A screen that shows one of these messages therefore relies on this module having been
 * imported.
 */
import { messages, texts } from '../../base/translations.ts';

// An entry ending in .more continues the message of the same name. Placeholders are filled by
// position: missRest passes the count of open items as {0}, which only the second part of that
// message uses.
messages({
  CancelSelectItem: [
    'Leave without saving what you found?',
    'هل تريد الخروج دون حفظ ما وجدته؟',
    'Quitter sans enregistrer ce que vous avez trouvé ?',
  ],
  CancelSelectItemOption: [
    'Leave without saving what you found?',
    'هل تريد الخروج دون حفظ ما وجدته؟',
    'Quitter sans enregistrer ce que vous avez trouvé ?',
  ],
  MustCheckItem: ['Is {0} there?', 'هل {0} موجود؟', '{0} est-il là ?'],
  'MustCheckItem.more': [
    'Your company wants to know. Then you can save.',
    'تريد شركتك معرفة ذلك عن هذا الصنف. بعدها يمكنك الحفظ.',
    'Votre entreprise veut le savoir pour cet article. Ensuite, vous pourrez enregistrer.',
  ],
  MissRest: ['Is all the rest missing?', 'هل كل الباقي غير موجود؟', 'Tout le reste manque-t-il ?'],
  'MissRest.more': [
    'Not looked at yet: {0}. They will be noted as missing.',
    'لم يتم فحصها بعد: {0}. ستُسجَّل كغير موجودة.',
    'Pas encore contrôlé : {0}. Ce sera noté comme absent.',
  ],
  NoFreshnessItems: [
    'Your company has no items to check here',
    'لا توجد أصناف لفحصها هنا',
    "Votre entreprise n'a pas d'articles à contrôler ici",
  ],
  ConfirmationMessage: [
    'Save what you found?',
    'هل تريد حفظ ما وجدته؟',
    'Enregistrer ce que vous avez trouvé ?',
  ],
});

/**
 * Some labels serve several places, so their wording has to fit each: absent is a key of the
 * keypad, the yes of the MissRest question and the note on a row.
 */
export default texts({
  looked: ['Checked', 'تم فحصه', 'Contrôlés'],
  save: ['Save', 'حفظ', 'Enregistrer'],
  quantity: ['Quantity', 'الكمية', 'Quantité'],
  present: ['In the shop', 'موجود في المتجر', 'Dans le magasin'],
  absent: ['Not there', 'غير موجود', 'Absent'],
  missRest: ['The rest is missing', 'الباقي غير موجود', 'Le reste manque'],
  savedToday: ['Saved today, final', 'حُفظ اليوم، نهائي', "Enregistré aujourd'hui, définitif"],
  must: ['Must be checked', 'يجب فحصه', 'À contrôler'],
  pictures: ['Pictures', 'الصور', 'Photos'],
  askLast: ['Last delivered', 'آخر ما تم توريده', 'Dernière livraison'],
  lastTime: ['Last time {0}', 'آخر مرة {0}', 'La dernière fois {0}'],

  expires: ['Expires {0}', 'ينتهي {0}', 'Expire le {0}'],
  expiresToday: ['Expires today', 'ينتهي اليوم', "Expire aujourd'hui"],
  expiryDate: ['Expiry date', 'تاريخ الانتهاء', 'Date limite'],
  state: ['How it looks', 'حالته', 'Son état'],
  before: ['Previous item', 'الصنف السابق', 'Article précédent'],
  after: ['Next item', 'الصنف التالي', 'Article suivant'],
});
