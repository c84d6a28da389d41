/** What is said about the places of customers: on the pages that correct them, and where a visit asks for one. */
import { messages, texts } from '../../base/translations.ts';

/**
 * Each entry has English, Arabic and French, in that order. The view takes its button names from
 * the keys of this object, so a key removed here no longer compiles there. Edit and direction are
 * also the keys of taps, so renaming them means changing the page's table of keys too.
 */
export default texts({
  edit: ['Correct', 'تصحيح', 'Corriger'],
  direction: ['Directions', 'الاتجاهات', 'Itinéraire'],
  navigate: ['Navigate', 'الملاحة', 'Y aller'],
  save: ['Save position', 'حفظ الموقع', 'Enregistrer'],
  back: ['Back', 'رجوع', 'Retour'],
  cancel: ['Cancel', 'إلغاء', 'Annuler'],
  fromHere: ['From here', 'من هنا', "D'ici"],
  byCar: ['By car', 'بالسيارة', 'En voiture'],
  minutes: ['min', 'د', 'min'],
  unknown: ['His position is not known yet.', 'موقعه غير معروف بعد.', "Sa position n'est pas encore connue."],
});

// These are registered when the module is loaded, which is why the page imports it without taking
// anything from it. They are found by their code: the page passes the same names to showMessage,
// showConfirmMessage and busy, and as its title, so a renamed code has to change in those places
// as well. An ending adds to the message before the dot: more is a further explanation, yes and no
// are the words on the two answers.
messages({
  editCustomerLocation: ['Customer position', 'موقع العميل', 'Position du client'],
  updateCustomerLocation: ['Saving the position', 'جارٍ حفظ الموقع', 'Enregistrement de la position'],
  findingDirections: ['Looking for directions', 'جارٍ البحث عن الاتجاهات', "Recherche de l'itinéraire"],
  ChangeCustomerLocation: [
    'Changing this position needs an approval',
    'تغيير هذا الموقع يحتاج إلى موافقة',
    'Changer cette position demande une autorisation',
  ],
  ConfirmChangeCustomerGPS: [
    'Is this where the customer is?',
    'هل هذا هو مكان العميل؟',
    'Le client est-il bien ici ?',
  ],
  'ConfirmChangeCustomerGPS.more': [
    'Your company gets the new position.',
    'سيُرسل الموقع الجديد إلى شركتك.',
    'Votre entreprise recevra la nouvelle position.',
  ],
  'ConfirmChangeCustomerGPS.yes': ['Save', 'حفظ', 'Enregistrer'],
  'ConfirmChangeCustomerGPS.no': ['Not yet', 'ليس بعد', 'Pas encore'],
  MustChangeGPSCoordinates: ['Choose a place first', 'اختر المكان أولًا', "Choisissez d'abord un lieu"],
  'MustChangeGPSCoordinates.more': [
    'Move the map under the pin, or take the place where you are.',
    'حرّك الخريطة تحت الدبوس، أو خذ المكان الذي أنت فيه.',
    "Déplacez la carte sous l'épingle, ou prenez l'endroit où vous êtes.",
  ],
  noCurrentLocation: ['Your position is unknown', 'موقعك غير معروف', 'Votre position est inconnue'],
  'noCurrentLocation.more': [
    'Switch on the location of this device and try again.',
    'شغّل خدمة الموقع في هذا الجهاز ثم حاول مرة أخرى.',
    'Activez la localisation de cet appareil et réessayez.',
  ],
  noCustomerLocation: [
    "The customer's position is not known",
    'موقع العميل غير معروف',
    "La position du client n'est pas connue",
  ],
});
