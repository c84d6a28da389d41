/*
 * Holds the wording of the stock documents in English, Arabic and French, in that order. Labels
 * are exported and read as properties, while messages are registered when the module is imported
 * and are found by their key, as the kinds and checks name them in plain strings. A key renamed
 * here has to be renamed there too.
 */
import { messages, texts } from '../../base/translations.ts';

/**
 * One label can serve several kinds: `unloaded` is what is done in a manual unload, and what a
 * quantity is called in a request to unload. New wording has to suit both.
 */
export default texts({
  manualLoad: ['Load the van', 'تحميل الشاحنة', 'Charger le véhicule'],
  manualUnload: ['Unload the van', 'تفريغ الشاحنة', 'Décharger le véhicule'],
  loadSummary: ['Your load', 'حمولتك', 'Votre chargement'],
  unloadSummary: ['Your unload', 'ما ستفرّغه', 'Votre déchargement'],
  loaded: ['Load', 'تحميل', 'Charger'],
  unloaded: ['Unload', 'تفريغ', 'Décharger'],
  fromWarehouse: ['From', 'من', 'Depuis'],
  toWarehouse: ['To', 'إلى', 'Vers'],
  onVan: ['{0} on the van', 'في الشاحنة {0}', '{0} dans le véhicule'],
  noneOnVan: ['None on the van', 'لا يوجد في الشاحنة', 'Aucun dans le véhicule'],
  thenOnVan: ['then {0} on the van', 'ثم {0} في الشاحنة', 'puis {0} dans le véhicule'],
  value: ['Value', 'القيمة', 'Valeur'],
  canTake: ['The van can still take', 'ما زالت الشاحنة تتسع لـ', 'Le véhicule peut encore prendre'],
  staysOnVan: ['Stays on the van', 'يبقى في الشاحنة', 'Reste dans le véhicule'],
  save: ['Save', 'حفظ', 'Valider'],
  draft: ['Print a draft', 'طباعة مسودة', 'Imprimer un brouillon'],
  options: ['Note, reference', 'ملاحظة ومرجع', 'Note, référence'],
  unloadAll: ['Everything', 'كل شيء', 'Tout'],
});

// The numbers in braces are positions in the list that comes with the message, so that list and
// all three languages have to change together. For `ConfirmManualLoad`, `numberAndValue` gives the
// document's number as {0}, the value as {1} and the count of items as {2}: the question uses {2},
// its `.more` text {1}. For `MinLoadQtyNotAchieved`, `keepsMinimum` gives the item's name, then
// its minimum.
messages({
  ChooseStore: ['Choose the warehouse first', 'اختر المستودع أولًا', "Choisissez d'abord l'entrepôt"],
  InsertOrderItem: ['Nothing is entered yet', 'لم تُدخل أي كمية بعد', "Rien n'est encore saisi"],
  ConfirmManualLoad: ['Load {2}?', 'تحميل {2}؟', 'Charger {2} ?'],
  'ConfirmManualLoad.more': [
    '{1}. The goods are in your van from now on, and you answer for them.',
    '{1}. تصبح البضاعة في شاحنتك من الآن وأنت مسؤول عنها.',
    '{1}. La marchandise est dès lors dans votre véhicule, sous votre responsabilité.',
  ],
  'ConfirmManualLoad.yes': ['Load', 'تحميل', 'Charger'],
  'ConfirmManualLoad.no': ['Back', 'رجوع', 'Revenir'],
  ConfirmManualUnload: ['Unload {2}?', 'تفريغ {2}؟', 'Décharger {2} ?'],
  'ConfirmManualUnload.more': [
    '{1}. The goods leave your van.',
    '{1}. تخرج البضاعة من شاحنتك.',
    '{1}. La marchandise quitte votre véhicule.',
  ],
  'ConfirmManualUnload.yes': ['Unload', 'تفريغ', 'Décharger'],
  'ConfirmManualUnload.no': ['Back', 'رجوع', 'Revenir'],
  UnloadAllVan: [
    'Unload everything that is listed?',
    'تفريغ كل ما في القائمة؟',
    'Décharger tout ce qui est affiché ?',
  ],
  'UnloadAllVan.yes': ['Everything', 'كل شيء', 'Tout'],
  'UnloadAllVan.no': ['Back', 'رجوع', 'Revenir'],
  EnterLoadOrderBarcode: [
    'Scan the code on the printed draft to save it',
    'امسح الباركود الموجود على المسودة المطبوعة للحفظ',
    'Scannez le code du brouillon imprimé pour valider',
  ],
  MinLoadQtyNotAchieved: [
    '{0}: at least {1} has to stay on the van',
    '{0}: يجب أن يبقى في الشاحنة {1} على الأقل',
    '{0} : il doit en rester au moins {1} dans le véhicule',
  ],
  UnloadOutsideCompanyAC: [
    'Unloading needs an approval',
    'التفريغ يحتاج إلى موافقة',
    'Décharger demande une autorisation',
  ],
});
