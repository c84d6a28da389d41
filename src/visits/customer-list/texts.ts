import { messages, texts } from '../../base/translations.ts';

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

  helpChoose: [
    'Tap a customer to choose him. The first one to visit is chosen already.',
    'اضغط على العميل لاختياره. أول عميل في خط سيرك مختار مسبقًا.',
    'Touchez un client pour le choisir. Le premier à visiter est déjà choisi.',
  ],
  helpHold: [
    'Hold your finger on a customer to read all about him.',
    'اضغط مطولًا على العميل لتقرأ كل شيء عنه.',
    'Maintenez le doigt sur un client pour tout savoir de lui.',
  ],
  helpVisit: [
    'This starts the visit of the chosen customer.',
    'هذا الزر يبدأ زيارة العميل المختار.',
    'Ce bouton commence la visite du client choisi.',
  ],
  helpSearch: [
    'Search all your customers by name, number or area.',
    'ابحث بين كل عملائك بالاسم أو الرقم أو المنطقة.',
    'Cherchez parmi tous vos clients par nom, numéro ou secteur.',
  ],
});

messages({
  CustomerListButton: ['Map or list', 'خريطة أو قائمة', 'Carte ou liste'],
});
