/** Texts of the shell, known to the whole app by their keys. */
import { messages } from '../base/translations.ts';

// This module exports nothing: importing it runs this call, and that makes the keys known. Callers
// name a text by its key, so a renamed key must be changed wherever it is used. Keys with equal
// words stay separate, and a key may differ from its English: filter reads “Search”, while
// smartFilter reads “Filter”. The placeholder {0} takes the first parameter and has to stay in all
// three languages; with “Price” the English becomes “Not saved: the value of Price is not valid”.
// The entry ending in .more holds the advice that goes with the message of the same name.
messages({
  Yes: ['Yes', 'نعم', 'Oui'],
  No: ['No', 'لا', 'Non'],
  OK: ['OK', 'حسنًا', 'OK'],
  stopping: ['Stopping', 'جارٍ الإيقاف', 'Arrêt en cours'],
  cancel: ['Cancel', 'إلغاء', 'Annuler'],
  clear: ['Clear', 'مسح', 'Effacer'],
  close: ['Close', 'إغلاق', 'Fermer'],
  confirm: ['Confirm', 'تأكيد', 'Valider'],
  choose: ['Choose', 'اختيار', 'Choisir'],
  done: ['Done', 'تم', 'Terminer'],
  add: ['Add', 'إضافة', 'Ajouter'],
  remove: ['Remove', 'حذف', 'Supprimer'],
  all: ['All', 'الكل', 'Tout'],
  getServerTime: ['Use the server time', 'استخدام وقت الخادم', "Utiliser l'heure du serveur"],
  dataSync: ['Synchronise', 'مزامنة', 'Synchroniser'],

  back: ['Back', 'رجوع', 'Retour'],
  options: ['Menu', 'القائمة', 'Menu'],
  titlebarSearch: ['Search', 'بحث', 'Rechercher'],
  search: ['Search', 'بحث', 'Rechercher'],
  barcode: ['Scan', 'مسح الرمز', 'Scanner'],
  filter: ['Search', 'بحث', 'Rechercher'],
  smartFilter: ['Filter', 'تصفية', 'Filtrer'],
  basket: ['Basket', 'السلة', 'Panier'],
  print: ['Print', 'طباعة', 'Imprimer'],
  refresh: ['Refresh', 'تحديث', 'Actualiser'],
  attachment: ['Attachments', 'المرفقات', 'Pièces jointes'],
  nothingFound: ['Nothing found', 'لا توجد نتائج', 'Aucun résultat'],

  notPossible: ['Not possible', 'غير ممكن', 'Impossible'],
  gps: ['Finding your position', 'جارٍ تحديد موقعك', 'Recherche de votre position'],
  closeOpenPanel: [
    'Close the open screen first',
    'أغلق الشاشة المفتوحة أولًا',
    "Fermez d'abord l'écran ouvert",
  ],
  screenNotAvailable: [
    'This screen is not there yet',
    'هذه الشاشة غير متوفرة بعد',
    "Cet écran n'est pas encore disponible",
  ],
  noHelp: ['There is nothing to explain here', 'لا يوجد شرح لهذه الشاشة', "Il n'y a rien à expliquer ici"],
  UnexpectedError: ['Something went wrong', 'حدث خطأ ما', 'Une erreur est survenue'],
  'UnexpectedError.more': [
    'What was saved is safe. Try again; if it happens again, tell your supervisor.',
    'كل ما تم حفظه آمن. حاول مرة أخرى، وإذا تكرر ذلك فأخبر مشرفك.',
    'Ce qui était enregistré est en sécurité. Réessayez ; si cela se répète, prévenez votre superviseur.',
  ],
  CheckData: [
    'Not saved: the value of {0} is not valid',
    'لم يتم الحفظ: قيمة {0} غير صالحة',
    "Non enregistré : la valeur de {0} n'est pas valide",
  ],
});
