/*
 * Holds the words of the shelving check in English, Arabic and French, in that order. The default
 * export is imported by the screens, the controller and the look of a saved check, which pick a
 * text by its property. The messages are registered under string keys instead, and are asked for
 * by name in `shopChecks` and in the controller.
 */
import { messages, texts } from '../../base/translations.ts';

/**
 * `{0}` is filled in when the text is shown, so it has to be in all three languages: "12 · At eye
 * level" becomes "Before: 12 · At eye level".
 */
export default texts({
  shelving: ['Place on the shelf', 'الموضع على الرف', 'Place en rayon'],
  items: ['Checked', 'تم فحصها', 'Relevés'],
  reading: ['Shelf reading', 'قراءة الرف', 'Relevé du rayon'],
  before: ['Before: {0}', 'سابقًا: {0}', 'Avant : {0}'],
  otherPlace: ['Elsewhere', 'في مكان آخر', 'Ailleurs'],
  note: ['Note', 'ملاحظة', 'Note'],
  picture: ['Picture', 'صورة', 'Photo'],
  checked: ['Checked', 'تم فحصه', 'Relevé'],
  clearAll: ['Start over', 'البدء من جديد', 'Recommencer'],
  save: ['Save', 'حفظ', 'Valider'],
  saveAndOrder: ['Save, then order', 'حفظ ثم طلبية', 'Valider et commander'],
});

// These keys are plain strings elsewhere, such as `CancelShelving` in `shopChecks`, so a renamed
// one must be changed there too. The endings `.more`, `.yes` and `.no` belong to the question
// before them.
messages({
  CustomerNoteRestrictionShelving: [
    'A note about this customer blocks this check',
    'توجد ملاحظة على هذا العميل توقف هذا الفحص',
    'Une note sur ce client bloque ce relevé',
  ],
  OwnerRestrictionShelving: [
    'The company has stopped this check',
    'أوقفت الشركة هذا الفحص',
    "L'entreprise a suspendu ce relevé",
  ],
  CustomerRestrictionShelving: [
    'This check is blocked at this customer',
    'هذا الفحص موقوف لدى هذا العميل',
    'Ce relevé est bloqué chez ce client',
  ],
  cantTackImg: [
    'Your company wants no pictures here',
    'لا تطلب شركتك صورًا هنا',
    'Votre entreprise ne demande pas de photos ici',
  ],
  ConfirmedShelving: ['Save the places of {0}?', 'حفظ المواضع ({0})؟', 'Enregistrer la place de {0} ?'],
  'ConfirmedShelving.yes': ['Save', 'حفظ', 'Valider'],
  'ConfirmedShelving.no': ['Back', 'رجوع', 'Revenir'],
  ClearAllShelving: ['Start this check over?', 'هل تريد بدء الفحص من جديد؟', 'Recommencer ce relevé ?'],
  'ClearAllShelving.more': [
    'What you have entered, your pictures and your note are lost.',
    'ستفقد ما أدخلته والصور وملاحظتك.',
    'Vos saisies, vos photos et votre note seront perdues.',
  ],
  'ClearAllShelving.yes': ['Start over', 'البدء من جديد', 'Recommencer'],
  'ClearAllShelving.no': ['Back', 'رجوع', 'Revenir'],
  CancelShelving: ['Leave this check?', 'مغادرة هذا الفحص؟', 'Quitter ce relevé ?'],
  'CancelShelving.more': [
    'What you have entered will be lost.',
    'لن يُحفظ ما أدخلته.',
    'Ce que vous avez saisi sera perdu.',
  ],
  'CancelShelving.yes': ['Leave', 'مغادرة', 'Quitter'],
  'CancelShelving.no': ['Stay', 'البقاء', 'Rester'],
});
