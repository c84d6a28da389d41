/*
 * Holds the words of the customer list in English, Arabic and French, in that order, so a
 * translation is found by its place in the row. The default export is read by property:
 * `tolka-customerlist.ts` takes the title and the help from it. `messages` at the end registers a
 * text under a name instead, for code that knows it by that string alone.
 */
import { messages, texts } from '../../base/translations.ts';

/**
 * Most entries are one row of three translations. Where the gesture differs by device, an entry
 * has two rows: `helpHold.main` speaks of holding a finger on a customer, `helpHold.Desktop` of
 * the right mouse button. `helpSearch` needs no such pair, as its words name no gesture.
 */
export default texts({
  title: ['Route list', 'خط السير', 'Tournée'],
  pickerTitle: ['Choose a customer', 'اختر عميلًا', 'Choisir un client'],

  // The foot
  directions: ['Directions', 'الاتجاهات', 'Itinéraire'],
  more: ['More', 'المزيد', 'Plus'],
  orders: ['Deliveries', 'التسليمات', 'Livraisons'],
  stockRequest: ['Stock request', 'طلب بضاعة', 'Demande de stock'],
  position: ['Position', 'الموقع', 'Position'],
  newCustomer: ['New customer', 'عميل جديد', 'Nouveau client'],
  scan: ['Scan', 'مسح الرمز', 'Scanner'],
  print: ['Print route', 'طباعة خط السير', 'Imprimer'],
  synchronise: ['Synchronise', 'مزامنة', 'Synchroniser'],
  standBy: ['Colleagues', 'عملاء الزملاء', 'Collègues'],
  photos: ['Photo albums', 'ألبومات الصور', 'Albums photo'],
  endJourney: ['End journey', 'إنهاء الرحلة', 'Fin de tournée'],

  showAll: ['Show all customers', 'عرض كل العملاء', 'Afficher tous les clients'],

  helpChoose: {
    main: [
      'Tap a customer to choose him. The first one to visit is chosen already.',
      'اضغط على العميل لاختياره. أول عميل في خط سيرك مختار مسبقًا.',
      'Touchez un client pour le choisir. Le premier à visiter est déjà choisi.',
    ],
    Desktop: [
      'Click a customer to choose him. The first one to visit is chosen already.',
      'انقر على العميل لاختياره. أول عميل في خط سيرك مختار مسبقًا.',
      'Cliquez sur un client pour le choisir. Le premier à visiter est déjà choisi.',
    ],
  },
  helpHold: {
    main: [
      'Hold your finger on a customer to read all about him.',
      'اضغط مطولًا على العميل لتقرأ كل شيء عنه.',
      'Maintenez le doigt sur un client pour tout savoir de lui.',
    ],
    Desktop: [
      'Click a customer with the right mouse button to read all about him.',
      'انقر على العميل بزر الفأرة الأيمن لتقرأ كل شيء عنه.',
      'Cliquez sur un client avec le bouton droit de la souris pour tout savoir de lui.',
    ],
  },
  helpVisit: {
    main: [
      'This starts the visit of the chosen customer.',
      'هذا الزر يبدأ زيارة العميل المختار.',
      'Ce bouton commence la visite du client choisi.',
    ],
    Desktop: [
      'This starts the visit of the chosen customer. Ctrl+Enter does the same.',
      'هذا الزر يبدأ زيارة العميل المختار، وكذلك المفتاحان Ctrl+Enter.',
      'Ce bouton commence la visite du client choisi. Ctrl+Entrée fait de même.',
    ],
  },
  helpSearch: [
    'Search all your customers by name, number or area.',
    'ابحث بين كل عملائك بالاسم أو الرقم أو المنطقة.',
    'Cherchez parmi tous vos clients par nom, numéro ou secteur.',
  ],
});

// The titlebar of the screen names this button by the string `CustomerListButton`, so the key here
// and the name there must change together.
messages({
  CustomerListButton: ['Map or list', 'خريطة أو قائمة', 'Carte ou liste'],
});
