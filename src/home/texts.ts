/*
 * Holds the words of the home area in English, Arabic and French, always in this order. They take
 * two ways to the screen: those given to messages are registered under a name when the module is
 * loaded, and those given to texts come back as a table, which is exported. The home screen takes
 * its four help texts from that table. A text may have places for values, written {0}, or several
 * forms to choose from by a number.
 */
import { messages, texts } from '../base/translations.ts';

// Nothing is kept of this call, so the import alone makes these texts known. Whoever needs one
// asks for it by its name as a string; no import leads from there to here, and a name changed here
// has to be changed there too. The two dataMayBeDeleted texts belong together: the short one is
// the headline, and the one ending in ".more" explains it and tells what to do. The dot is why
// that name stands in quotes.
messages({
  CustomerNotes: ['Notes', 'الملاحظات', 'Notes'],
  dataMayBeDeleted: [
    "The browser may delete this app's data",
    'قد يحذف المتصفح بيانات هذا التطبيق',
    "Le navigateur peut effacer les données de l'application",
  ],
  'dataMayBeDeleted.more': [
    'It may do so when the device is full, also with work that was not sent. Synchronise every day, and install the app from the menu of the browser: then your data stays.',
    'قد يحدث ذلك عندما يمتلئ الجهاز، حتى للعمل الذي لم يُرسل. أجرِ مزامنة كل يوم، وثبّت التطبيق من قائمة المتصفح: عندها تبقى بياناتك.',
    "Il peut le faire quand l'appareil est plein, même pour le travail non envoyé. Synchronisez chaque jour, et installez l'application depuis le menu du navigateur : vos données restent alors.",
  ],
});

/**
 * In a text with forms, # is the number itself: for orders 1 gives "1 order is waiting" and 3
 * gives "3 orders are waiting". Arabic has four forms here. The first two have no #, as the words
 * already say one and two; the third is the plural that goes with 3 to 10, the fourth the singular
 * that goes with 11 to 99. Texts such as "Documents to send: {0}" put the number behind a colon
 * and so need no forms. The place of {0} may differ by language, as in inShop. Instead of one
 * list, helpNext has two, as only Desktop speaks of keys.
 */
export default texts({
  done: ['Done', 'تم', 'Terminé'],
  orderWaiting: ['An order is waiting', 'هناك طلبية بالانتظار', 'Une commande attend'],
  atCompany: ['Company', 'الشركة', 'Entreprise'],
  onTheRoad: ['On the road', 'على الطريق', 'En route'],
  atCustomer: ['Customer', 'العميل', 'Client'],

  /** Why a step comes next. */
  nextShop: ['Next: {0}', 'التالي: {0}', 'Suivant : {0}'],
  allVisited: ['Everybody is visited', 'تمت زيارة الجميع', 'Tous sont visités'],
  ordersWait: [
    '{0|# order is waiting|# orders are waiting}',
    '{0|طلبية واحدة بالانتظار|طلبيتان بالانتظار|# طلبيات بالانتظار|# طلبية بالانتظار}',
    '{0|# commande attend|# commandes attendent}',
  ],
  giftsWait: [
    '{0|# gift is waiting|# gifts are waiting}',
    '{0|هدية واحدة بالانتظار|هديتان بالانتظار|# هدايا بالانتظار|# هدية بالانتظار}',
    '{0|# cadeau attend|# cadeaux attendent}',
  ],
  returnsWait: [
    '{0|# return is waiting|# returns are waiting}',
    '{0|مرتجع واحد بالانتظار|مرتجعان بالانتظار|# مرتجعات بالانتظار|# مرتجعًا بالانتظار}',
    '{0|# retour attend|# retours attendent}',
  ],
  requestsWait: [
    '{0|# request is waiting|# requests are waiting}',
    '{0|طلب واحد بالانتظار|طلبان بالانتظار|# طلبات بالانتظار|# طلبًا بالانتظار}',
    '{0|# demande attend|# demandes attendent}',
  ],
  newCustomer: [
    'For the new counter customer',
    'لعميل نقطة البيع الجديد',
    'Pour le nouveau client du comptoir',
  ],
  dayIsLeftOpen: [
    'An earlier day is still open',
    'ما زال يوم سابق مفتوحًا',
    'Une journée précédente est encore ouverte',
  ],
  /** What stands in the place of the next step. */
  dayIsClosed: ['The day is closed', 'أُقفل اليوم', 'La journée est clôturée'],
  hasClockedOut: ['You have clocked out', 'سجّلت انصرافك', 'Vous avez pointé votre sortie'],
  journeyIsDone: ["Today's journey is done", 'انتهت رحلة اليوم', 'La tournée du jour est terminée'],

  inShop: ['{0} in the shop', 'في المتجر منذ {0}', '{0} sur place'],

  join: ['Join a loyalty programme', 'الانضمام إلى برنامج ولاء', 'Rejoindre un programme de fidélité'],

  allSent: ['Everything is sent', 'أُرسل كل شيء', 'Tout est envoyé'],
  noDocuments: ['No documents to send', 'لا مستندات بانتظار الإرسال', 'Aucun document à envoyer'],
  waiting: ['Documents to send: {0}', 'مستندات بانتظار الإرسال: {0}', 'Documents à envoyer : {0}'],
  refused: ['Refused by the company: {0}', 'مرفوضة من الشركة: {0}', "Refusés par l'entreprise : {0}"],
  rejected: [
    'E-invoices rejected: {0}',
    'فواتير إلكترونية مرفوضة: {0}',
    'Factures électroniques refusées : {0}',
  ],
  uncleared: [
    'E-invoices not cleared: {0}',
    'فواتير إلكترونية بانتظار الاعتماد: {0}',
    'Factures à faire accepter : {0}',
  ],
  sendNow: ['Send now', 'إرسال الآن', 'Envoyer'],
  why: ['Why?', 'لماذا؟', 'Pourquoi ?'],
  offline: [
    'No network. You can go on working.',
    'لا توجد شبكة. يمكنك متابعة العمل.',
    'Pas de réseau. Vous pouvez continuer.',
  ],
  incomplete: ['App incomplete', 'التطبيق غير مكتمل', 'App incomplète'],
  opensOnline: ['Opens only online', 'لا يُفتح إلا بشبكة', 'Exige un réseau'],
  keepOpen: ['Do not close it without a network', 'لا تغلقه حتى تعود الشبكة', 'Ne la fermez pas sans réseau'],
  complete: ['Download', 'تنزيل', 'Télécharger'],
  keepData: ['Keep your data safe', 'حافظ على بياناتك', 'Gardez vos données'],
  mayBeDeleted: ['The browser may delete it', 'قد يحذفها المتصفح', 'Effacement possible'],
  howTo: ['How?', 'كيف؟', 'Comment ?'],
  nothingHere: ['Nothing to do for you here', 'لا يوجد عمل لك هنا', 'Rien à faire pour vous ici'],
  journeyIsOpen: [
    "A colleague's journey is still open on this device. Your work is back when it has ended.",
    'لا تزال رحلة زميل لك مفتوحة على هذا الجهاز. يعود عملك بعد إنهائها.',
    "La tournée d'un collègue est encore ouverte sur cet appareil. Votre travail revient dès qu'elle est terminée.",
  ],
  endJourney: ['End the journey', 'إنهاء الرحلة', 'Terminer la tournée'],
  allEntries: ['More', 'المزيد', 'Plus'],

  helpSent: [
    'Here you see whether your company has all your work. Without a network you simply go on: it is sent later.',
    'هنا ترى إن كانت شركتك قد استلمت كل عملك. بدون شبكة تابع عملك كالمعتاد، وسيُرسل لاحقًا.',
    'Ici, vous voyez si votre entreprise a reçu tout votre travail. Sans réseau, continuez : il part plus tard.',
  ],
  helpSteps: [
    'Your day: from the company to the road, and from there to your customers. Marked is where you are now.',
    'يومك: من الشركة إلى الطريق، ومنه إلى عملائك. والمحدَّد هو مكانك الآن.',
    "Votre journée : de l'entreprise à la route, puis chez vos clients. L'étape marquée est celle où vous êtes.",
  ],
  helpNext: {
    main: [
      'This is what comes next. It is always here, under your thumb.',
      'هذه خطوتك التالية، وتجدها دائمًا هنا تحت إبهامك.',
      'La prochaine étape, toujours ici, sous votre pouce.',
    ],
    Desktop: [
      'This is what comes next. On every screen, Ctrl+Enter presses this large button.',
      'هذه خطوتك التالية. في كل شاشة يضغط المفتاحان Ctrl+Enter على هذا الزر الكبير.',
      'La prochaine étape. Sur chaque écran, Ctrl+Entrée appuie sur ce grand bouton.',
    ],
  },
  helpMenu: [
    'Everything else is in the menu, this help too.',
    'كل ما عدا ذلك في القائمة، ومنه هذا الشرح.',
    'Tout le reste est dans le menu, cette aide aussi.',
  ],
});
