/*
 * Holds the wording of shelf tracking in English, Arabic and French, in two sets. The default
 * export has the labels that views ask for by property, as in texts.scan. The messages are handed
 * over by a call whose result is not used, so they take effect when this module is loaded, and
 * other code refers to them by their string codes.
 */
import { messages, texts } from '../../base/translations.ts';

/**
 * The place in each triple is the language, so a text can't be left out or moved without shifting
 * the others. The words open, isBefore and isDone name the stage a shelf is in, while before and
 * after are the keys that lead on from it. In the same way searchShelf belongs to the list of
 * shelves and search to the items on one.
 */
export default texts({
  title: ['Shelves before and after', 'الرفوف قبل التعبئة وبعدها', 'Rayons avant et après'],
  before: ['Before filling', 'قبل التعبئة', 'Avant remplissage'],
  after: ['After filling', 'بعد التعبئة', 'Après remplissage'],
  open: ['Not looked at', 'لم يُفحص', 'Pas encore vu'],
  isBefore: ['Being filled', 'قيد التعبئة', 'En remplissage'],
  isDone: ['Done', 'تم', 'Terminé'],
  searchShelf: ['Shelf, code', 'الرف أو الباركود', 'Rayon, code'],
  search: ['Item, code', 'الصنف أو الباركود', 'Article, code'],
  scan: ['Scan a barcode', 'مسح الباركود', 'Scanner un code-barres'],
  save: ['Save', 'حفظ', 'Valider'],
  isThere: ['There?', 'موجود؟', 'Présent ?'],
  there: ['There', 'موجود', 'Présent'],
  notThere: ['Not there', 'غير موجود', 'Absent'],

  QtyBefore: ['Before', 'قبل', 'Avant'],
  QtyAfter: ['After', 'بعد', 'Après'],
  QtyShortage: ['Missing', 'الناقص', 'Manquant'],
  faces: ['Faces', 'عدد الواجهات', 'Facings'],
  priceTag: ['Price tag', 'بطاقة السعر', 'Étiquette de prix'],
  priceRight: ['Price is right', 'السعر صحيح', 'Prix exact'],
  note: ['Note', 'ملاحظة', 'Note'],

  details: ['The shelf', 'حالة الرف', 'Le rayon'],
  LocationStatusID: ['State', 'الحالة', 'État'],
  LocationUsageID: ['Use', 'الاستخدام', 'Usage'],
  PhysicalRankID: ['Looks', 'المظهر', 'Aspect'],
  asPlanned: ['Looks as planned', 'مطابق للمخطط', 'Conforme au plan'],
  pictures: ['Pictures', 'صور', 'Photos'],
  plan: ['Plan', 'المخطط', 'Plan'],
});

// A code with .yes and .no beside it is a question with its two answers, and .more adds a second
// line, which only cancelLocationTrackingItem has here. The codes are plain strings, so renaming
// one means changing its callers too. In BREAKTRKLOCMessage the first value picks the wording: 1
// gives '1 shelf is not done yet', 3 gives '3 shelves are not done yet'. The Arabic puts the
// number into one fixed sentence.
messages({
  CheckBeforeFirst: [
    'All shelves are looked at before any is filled',
    'يجب فحص كل الرفوف قبل التعبئة',
    'Voyez tous les rayons avant de remplir',
  ],
  CheckBeforeNotAllowed: ['This shelf is done', 'تم الانتهاء من هذا الرف', 'Ce rayon est terminé'],
  EnterLocationBarcode: [
    'Shelves are opened by scanning their code',
    'تُفتح الرفوف بمسح الباركود',
    'On ouvre un rayon en scannant son code',
  ],
  ItemBeforeLessThanAfter: [
    'The counts before and after differ a lot',
    'فرق كبير بين الكميات قبل التعبئة وبعدها',
    'Les comptages avant et après diffèrent beaucoup',
  ],
  BREAKTRKLOCMessage: [
    '{0|1 shelf is|# shelves are} not done yet',
    'بقي {0} من الرفوف',
    '{0|1 rayon reste|# rayons restent} à faire',
  ],
  cancelLocationTrackingItem: ['Leave this shelf?', 'مغادرة هذا الرف؟', 'Quitter ce rayon ?'],
  'cancelLocationTrackingItem.more': [
    'What you have counted here will be lost.',
    'لن يُحفظ ما عددته هنا.',
    'Ce que vous avez compté ici sera perdu.',
  ],
  'cancelLocationTrackingItem.yes': ['Leave', 'مغادرة', 'Quitter'],
  'cancelLocationTrackingItem.no': ['Stay', 'البقاء', 'Rester'],
  ConfrimLocationTracking: ['Save this shelf?', 'حفظ هذا الرف؟', 'Enregistrer ce rayon ?'],
  'ConfrimLocationTracking.yes': ['Save', 'حفظ', 'Valider'],
  'ConfrimLocationTracking.no': ['Back', 'رجوع', 'Revenir'],
  MustGetPicture: [
    'A picture of the shelf is needed',
    'مطلوب صورة للرف',
    'Une photo du rayon est nécessaire',
  ],
  CheckFixtureStatus: [
    'Say first what state the shelf is in, and how it is used',
    'حدّد أولًا حالة الرف واستخدامه',
    "Dites d'abord l'état et l'usage du rayon",
  ],
  MustCheckAllItem: [
    'Say of each item whether it is there',
    'حدّد لكل صنف هل هو موجود',
    "Dites de chaque article s'il est là",
  ],
  CameraNotAllowed: [
    'This customer does not want pictures taken',
    'هذا العميل لا يسمح بالتصوير',
    'Ce client ne veut pas de photos',
  ],
});
