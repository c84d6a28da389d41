/*
 * Gives the menu of places and the dialog for a place without a customer their words, each in
 * English, Arabic and French in that order. The default export is read by property, while the
 * second group is asked for by its key as a string, so whoever renames such a key must also change
 * it where it is passed.
 */
import { messages, texts } from '../../../base/translations.ts';

export default texts({
  here: ['You are here', 'أنت هنا', 'Vous êtes ici'],
  route: ['Another customer', 'عميل آخر', 'Un autre client'],
  routeMore: [
    'From your list, the nearest first',
    'من قائمتك، الأقرب أولًا',
    "De votre liste, le plus proche d'abord",
  ],
  online: ['A customer of a colleague', 'عميل لأحد الزملاء', "Le client d'un collègue"],
  onlineMore: [
    'Asks your company, needs a network',
    'يُطلب من الشركة، ويحتاج إلى شبكة',
    "Demandé à l'entreprise, avec réseau",
  ],
  other: ['Another place', 'مكان آخر', 'Un autre lieu'],
  otherMore: [
    'A street, a warehouse, a fair: mark it on the map',
    'شارع أو مستودع أو معرض: حدّده على الخريطة',
    'Une rue, un dépôt, un salon : à marquer sur la carte',
  ],

  note: ['What is there?', 'ماذا يوجد هناك؟', "Qu'y a-t-il là ?"],
  example: ['Poster at the bus stop', 'ملصق عند موقف الحافلات', "Affiche à l'arrêt de bus"],
  moveMap: ['Move the map under the pin', 'حرّك الخريطة تحت الدبوس', "Déplacez la carte sous l'épingle"],
});

// askAlbumPlace takes the first as the title of its menu. The dialog has the second in its title
// bar, and refuses a note that is empty or only spaces with EnterImageLocation.
messages({
  chooseLocationMessage: [
    'Where were the pictures taken?',
    'أين التُقطت الصور؟',
    'Où les photos ont-elles été prises ?',
  ],
  nonCustomerImageLocation: ['Another place', 'مكان آخر', 'Un autre lieu'],
  EnterImageLocation: ['Say what is there', 'اكتب ماذا يوجد هناك', "Dites ce qu'il y a là"],
  'EnterImageLocation.more': [
    'A few words are enough for your company to find the pictures again.',
    'بضع كلمات تكفي لتجد شركتك الصور لاحقًا.',
    'Quelques mots suffisent pour que votre entreprise retrouve les photos.',
  ],
});
