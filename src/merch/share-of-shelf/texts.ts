/*
 * Holds the wording of the share-of-shelf screens in English, Arabic and French. The default
 * export is read by key, as the view does for its title and buttons, while the second table goes
 * to messages() as soon as the module is loaded.
 */
import { messages, texts } from '../../base/translations.ts';

/**
 * The order of languages is the same in each row. The four keys that start with LocationSharing
 * are spelled like the names in DIMENSIONS of shares.ts.
 */
export default texts({
  title: ['Share of shelf', 'الحصة من الرف', 'Part de linéaire'],
  search: ['Shelf', 'الرف', 'Rayon'],
  faces: ['Faces', 'عدد الواجهات', 'Facings'],
  ours: ['Our share', 'حصتنا', 'Notre part'],
  average: ['On average', 'المتوسط', 'En moyenne'],
  ourBrand: ['Ours', 'لنا', 'À nous'],
  ofOthers: ['Of others', 'للمنافسين', "D'autres"],
  wanted: ['{0} wanted', 'المطلوب {0}', '{0} prévus'],
  save: ['Save', 'حفظ', 'Valider'],
  due: ['To measure', 'للقياس', 'À mesurer'],
  open: ['Not measured', 'لم يُقس', 'Pas mesuré'],
  width: ['Width', 'العرض', 'Largeur'],
  boards: ['Boards', 'الألواح', 'Planches'],
  ourPart: ['{0}: ours', '{0}: لنا', '{0} : à nous'],
  whole: ['{0}: all', '{0}: الكل', '{0} : en tout'],
  LocationSharingActualWidth: ['Our width', 'عرض بضاعتنا', 'Notre largeur'],
  LocationSharingActualShelves: ['Our boards', 'ألواح بضاعتنا', 'Nos planches'],
  LocationSharingTotalWidth: ['Whole width', 'العرض الكلي', 'Largeur totale'],
  LocationSharingTotalShelves: ['All boards', 'كل الألواح', 'Toutes les planches'],
});

// The codes from FieldValueOverAllowed down are those that objectionTo in shares.ts returns, so a
// code renamed there has to be renamed here too. A typed own width of 7 against a whole width of
// 5, for example, gives ActualWidthExceedTotalWidth. Keys that end in .yes and .no word the two
// answers to the question before the dot. SharingSaved has one form for a single shelf and one for
// several in English and French, and a single form in Arabic.
messages({
  ConfrimLocationShelfSharing: ['Save our share: {0}?', 'حفظ حصتنا: {0}؟', 'Enregistrer notre part : {0} ?'],
  'ConfrimLocationShelfSharing.yes': ['Save', 'حفظ', 'Valider'],
  'ConfrimLocationShelfSharing.no': ['Back', 'رجوع', 'Revenir'],
  CancelShelfSharing: ['Give up what you have counted?', 'التخلي عما عددته؟', 'Abandonner le comptage ?'],
  'CancelShelfSharing.yes': ['Give up', 'التخلي', 'Abandonner'],
  'CancelShelfSharing.no': ['Stay', 'البقاء', 'Rester'],
  BREAKTR: [
    'Shelves that must be measured are still open',
    'بقيت رفوف يجب قياسها',
    'Des rayons à mesurer restent ouverts',
  ],
  SharingNotComplete: [
    '{0}: not all measures are there',
    '{0}: القياسات غير مكتملة',
    '{0} : il manque des mesures',
  ],
  SharingSaved: [
    '{0|1 shelf|# shelves} measured',
    'تم قياس {0} من الرفوف',
    '{0|1 rayon mesuré|# rayons mesurés}',
  ],
  FieldValueOverAllowed: ['8 digits at most', '8 أرقام كحد أقصى', '8 chiffres au plus'],
  ActualWidthExceedTotalWidth: [
    'Wider than the whole shelf',
    'أعرض من الرف كله',
    'Plus large que tout le rayon',
  ],
  ActualShelvesExceedTotalShelves: [
    'More boards than the shelf has',
    'ألواح أكثر مما في الرف',
    "Plus de planches qu'il n'y en a",
  ],
  TotalWidthShouldExceedActualWidth: [
    'Our goods alone are wider',
    'بضاعتنا وحدها أعرض',
    'Nos produits sont plus larges',
  ],
  TotalShelvesExceedActualShelves: [
    'Our goods alone have more boards',
    'بضاعتنا وحدها على ألواح أكثر',
    'Nos produits ont plus de planches',
  ],
  ActualUnitExceedTotalUnit: [
    'Our part is more than the whole',
    'حصتنا أكبر من الكل',
    'Notre part dépasse le tout',
  ],
  TotalZeroValuesNotAllowed: [
    'The whole cannot be 0',
    'لا يمكن أن يكون الكل 0',
    'Le tout ne peut pas être 0',
  ],
});
