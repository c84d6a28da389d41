/*
 * Registers the messages of the checks when the module is loaded, each in English, Arabic and
 * French.
 */
import { messages } from '../../base/translations.ts';

// The numbers in braces are places for values and have to be the same in all three languages: with
// 3 and 7, `checkedOf` reads "3 of 7 checked". A key that ends in `.more` goes with the key before
// it; that of `checkSaved` has no words of its own and only passes on its second value.
messages({
  checkedOf: ['{0} of {1} checked', 'تم فحص {0} من {1}', '{0} contrôlés sur {1}'],
  savingCheck: ['Saving the check', 'جارٍ حفظ الفحص', 'Enregistrement du contrôle'],
  checkSaved: ['Saved: {0}', 'تم الحفظ: {0}', 'Enregistré : {0}'],
  'checkSaved.more': ['{1}', '{1}', '{1}'],
  unknownCheck: [
    'This version of the app does not know this check',
    'لا يعرف هذا الإصدار من التطبيق هذا الفحص',
    "Cette version de l'application ne connaît pas ce contrôle",
  ],
  'unknownCheck.more': [
    'Synchronise, then start the app again.',
    'زامن ثم أعد تشغيل التطبيق.',
    "Synchronisez, puis redémarrez l'application.",
  ],

  // What has to be allowed, as she reads it and whoever allows it.
  FieldGPS: ['You are not at this customer', 'لست عند هذا العميل', "Vous n'êtes pas chez ce client"],
  AccompanyGPS: ['You are not at this customer', 'لست عند هذا العميل', "Vous n'êtes pas chez ce client"],
  VanAuditGPS: ['You are not at the branch', 'لست في الفرع', "Vous n'êtes pas à l'agence"],
  VanMaintenanceGPS: ['You are not at the branch', 'لست في الفرع', "Vous n'êtes pas à l'agence"],
  FieldNotAllowed: [
    'Today is not planned for checks of shops',
    'هذا اليوم غير مخصص لفحص المتاجر',
    "Aujourd'hui n'est pas prévu pour contrôler des magasins",
  ],
  AccompanyNotAllowed: [
    'Today is not planned for going with a salesman',
    'هذا اليوم غير مخصص لمرافقة مندوب',
    "Aujourd'hui n'est pas prévu pour accompagner un vendeur",
  ],
});
