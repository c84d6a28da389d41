/*
 * Holds the words of customer lists, each entry in the order English, Arabic, French, which
 * orderOptions relies on when it unpacks them. Keys tie the words to code: orders and filters are
 * looked up here by the same keys that sort and test customers. Numbered places such as {0} are
 * filled by the values passed along with the text, as customerRows does with the count found and
 * the total.
 */
import '../customer/texts.ts';
import { messages, texts } from '../../base/translations.ts';

/**
 * The keys make up the type CustomerOrder, so a new one also needs an entry in comparisons, unless
 * it is handled apart as customerName is. The two customer numbers differ in how they sort: as
 * texts 100 comes before 20, as numbers after it.
 */
export const orderTexts = texts({
  customerName: ['Name', 'الاسم', 'Nom'],
  distance: ['Distance', 'المسافة', 'Distance'],
  visitSequence: ['Order of visits', 'ترتيب الزيارات', 'Ordre des visites'],
  unvisitDate: ['Day', 'اليوم', 'Jour'],
  customerNumber: ['Customer number', 'رقم العميل', 'Numéro de client'],
  customerNumber2: ['Customer number (1, 2, 10)', 'رقم العميل (1، 2، 10)', 'Numéro de client (1, 2, 10)'],
});

/**
 * Chips and the message for an empty list look up their text by the filter, so each key of tests
 * needs one here.
 */
export const filterTexts = texts({
  TodayWork: ['Today', 'اليوم', "Aujourd'hui"],
  UnvisitedCustomers: ['To do', 'المتبقي', 'À faire'],
  VisitedCustomers: ['Visited', 'تمت زيارتهم', 'Visités'],
  Delivery: ['Delivery', 'تسليم', 'Livraison'],
  NearbyCustomers: ['Nearby', 'القريبون', 'À proximité'],
  InRouteCustomers: ['On route', 'ضمن الخط', 'Tournée'],
  AllCustomers: ['All', 'الكل', 'Tous'],
});

/** What stands around the rows of a list, and in their place. */
export const listTexts = texts({
  search: ['Search customers', 'بحث عن عميل', 'Rechercher un client'],
  filters: ['Show', 'عرض', 'Afficher'],
  sortBy: ['Sort by', 'ترتيب حسب', 'Trier par'],
  found: ['{0} of {1|# customer|# customers}', 'العملاء: {0} من {1}', '{0} sur {1|# client|# clients}'],
  nobodyFound: ['No customer found', 'لا يوجد عميل مطابق', 'Aucun client trouvé'],
  searchHint: [
    'Try a part of the name, the number or the area.',
    'جرّب جزءًا من الاسم أو الرقم أو المنطقة.',
    'Essayez une partie du nom, du numéro ou du secteur.',
  ],
  nobodyUnder: ['No customers under “{0}”', 'لا عملاء ضمن «{0}»', 'Aucun client sous « {0} »'],
  noPosition: ['Your position is unknown', 'موقعك غير معروف', 'Votre position est inconnue'],
  noPositionHint: [
    'Switch on the location of this device to see who is nearby.',
    'شغّل خدمة الموقع في هذا الجهاز لترى العملاء القريبين منك.',
    'Activez la localisation de cet appareil pour voir qui est à proximité.',
  ],
  noCustomers: ['No customers yet', 'لا يوجد عملاء بعد', 'Pas encore de clients'],
  noCustomersHint: [
    'They come with the next synchronisation.',
    'سيصلون مع المزامنة القادمة.',
    'Ils arrivent avec la prochaine synchronisation.',
  ],
});

/**
 * Metres are rounded to tens and used below 995: 347 gives 350 m and 994 gives 990 m. From 995 on,
 * where tens would give 1000 m, kilometres with one decimal take over.
 */
export const distanceTexts = texts({ m: ['m', 'م', 'm'], km: ['km', 'كم', 'km'] });

/**
 * A customer shows at most one of these. A waiting delivery or gift goes before a visit, and a
 * visit before a return or a task. The text with {0} is used only when the last visit is dated
 * today.
 */
export const stateTexts = texts({
  visited: ['Visited', 'تمت الزيارة', 'Visité'],
  visitedAt: ['Visited {0}', 'تمت الزيارة {0}', 'Visité à {0}'],
  deliveryWaiting: ['Delivery waiting', 'تسليم بالانتظار', 'Livraison en attente'],
  giftWaiting: ['Gift waiting', 'هدية بالانتظار', 'Cadeau en attente'],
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
  about: ['About the customer', 'عن العميل', 'À propos du client'],
  navigate: ['Navigate', 'الملاحة', 'Y aller'],
  choose: ['Choose', 'اختيار', 'Choisir'],
});

// Asked for by its name as a string, as myRouteView does while it loads, and not through an
// exported object.
messages({
  LoadingCustomer: ['Loading customers', 'جارٍ تحميل العملاء', 'Chargement des clients'],
});
