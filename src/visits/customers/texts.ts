/*
 * Holds the wording of the customer screens as groups of entries, each a list of the same words in
 * English, Arabic and French. The order within a list carries the language, so a new entry needs
 * its three texts in that order. `visitKey` passes entries of `actTexts` to `screen.text`, which
 * gives the words to show.
 */
import { texts } from '../../base/texts.ts';

export const orderTexts = texts({
  customerName: ['Name', 'الاسم', 'Nom'],
  distance: ['Distance', 'المسافة', 'Distance'],
  visitSequence: ['Order of visits', 'ترتيب الزيارات', 'Ordre des visites'],
  unvisitDate: ['Day', 'اليوم', 'Jour'],
  customerNumber: ['Customer number', 'رقم العميل', 'Numéro de client'],
  customerNumber2: ['Customer number (1, 2, 10)', 'رقم العميل (1، 2، 10)', 'Numéro de client (1, 2, 10)'],
});

export const distanceTexts = texts({ m: ['m', 'م', 'm'], km: ['km', 'كم', 'km'] });

/**
 * `{0}` marks the place of a value, so it has to stay in the text of each language.
 */
export const stateTexts = texts({
  visited: ['Visited', 'تمت الزيارة', 'Visité'],
  visitedAt: ['Visited {0}', 'تمت الزيارة {0}', 'Visité à {0}'],
  deliveryWaiting: ['Delivery waiting', 'توصيل بالانتظار', 'Livraison en attente'],
  returnWaiting: ['Return waiting', 'مرتجع بالانتظار', 'Retour en attente'],
  taskToday: ['Task today', 'مهمة اليوم', 'Tâche du jour'],
});

export const mapTexts = texts({
  unplaced: ['Without a position: {0}', 'بدون موقع: {0}', 'Sans position : {0}'],
});

/** What can be done with a customer. */
export const actTexts = texts({
  startVisit: ['Start visit', 'بدء الزيارة', 'Visiter'],
  afterStartOfJourney: ['Start the journey first', 'ابدأ الرحلة أولًا', "D'abord la tournée"],
  afterOpenVisit: ['Close the open visit first', 'أنهِ الزيارة المفتوحة أولًا', "D'abord finir la visite"],
  about: ['About the customer', 'عن العميل', 'Fiche du client'],
  navigate: ['Navigate', 'الملاحة', 'Y aller'],
  choose: ['Choose', 'اختيار', 'Choisir'],
});
