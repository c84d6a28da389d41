/*
 * Holds the wording of the check of dates and damage, each entry in English, Arabic and French in
 * that order. The controller and the views read the exported labels as properties, so the compiler
 * knows their names. The messages are registered when the module loads and are found by key.
 */
import { messages, texts } from '../../base/translations.ts';

export default texts({
  expirydamagetracking: ['Dates and damage', 'الصلاحية والتلف', 'Dates et casse'],
  expiryDamageRepack: ['Packed anew', 'المعاد تغليفه', 'Remballés'],
  expiryDamageSummary: ['What you found', 'ما وجدته', 'Votre relevé'],
  repackHint: [
    'Tap what you have packed anew, and say how much.',
    'انقر على ما أعدت تغليفه وأدخل الكمية.',
    'Touchez ce que vous avez remballé et indiquez la quantité.',
  ],
  items: ['Items', 'الأصناف', 'Articles'],
  date: ['Expires', 'تاريخ الانتهاء', 'Expire le'],
  expired: ['Expired', 'منتهي', 'Périmé'],
  valid: ['Good', 'سليم', 'Bon'],
  damaged: ['Damaged', 'تالف', 'Abîmé'],
  repacked: ['Packed anew', 'أُعيد تغليفه', 'Remballé'],
  note: ['Note', 'ملاحظة', 'Note'],
  changeDate: ['Date', 'التاريخ', 'Date'],
  addDate: ['Another date', 'تاريخ آخر', 'Autre date'],
  done: ['Done', 'تم', 'Terminé'],
  next: ['Next', 'التالي', 'Suivant'],
  save: ['Save', 'حفظ', 'Valider'],
  noDates: ['No date yet', 'لا توجد تواريخ بعد', 'Pas encore de date'],
  noDatesHint: [
    'Add the dates that you find on the shelf.',
    'أضف التواريخ التي تجدها على الرف.',
    'Ajoutez les dates que vous trouvez en rayon.',
  ],
});

// A key renamed here must be renamed where the controller shows it. The placeholders follow the
// order of the params: `InvalidRepackQty` takes the item's name, then its damaged amount, as
// `damageOf` returns them, and `DuplicateExpiryDate` takes the day as text. The endings `.yes` and
// `.no` word the two answers to a question.
messages({
  DuplicateExpiryDate: [
    'This item has {0} already',
    'التاريخ {0} موجود بالفعل لهذا الصنف',
    'Cet article a déjà le {0}',
  ],
  InvalidRepackQty: ['{0}: only {1} damaged', '{0}: التالف {1} فقط', '{0} : casse de {1} seulement'],
  EmptyExpiryItem: ['Nothing is entered yet', 'لم يتم إدخال شيء بعد', "Rien n'est encore saisi"],
  ConfirmExpiryDamageMessage: [
    'Save the check of {0}?',
    'حفظ الفحص ({0})؟',
    'Enregistrer le relevé de {0} ?',
  ],
  'ConfirmExpiryDamageMessage.yes': ['Save', 'حفظ', 'Valider'],
  'ConfirmExpiryDamageMessage.no': ['Back', 'رجوع', 'Revenir'],
  CancelExpiryDamage: ['Leave this check?', 'مغادرة هذا الفحص؟', 'Quitter ce relevé ?'],
  'CancelExpiryDamage.more': [
    'What you have entered here will be lost.',
    'لن يُحفظ ما أدخلته هنا.',
    'Ce que vous avez saisi ici sera perdu.',
  ],
  'CancelExpiryDamage.yes': ['Leave', 'مغادرة', 'Quitter'],
  'CancelExpiryDamage.no': ['Stay', 'البقاء', 'Rester'],
});
