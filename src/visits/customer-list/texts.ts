import { messages, texts } from '../../base/texts.ts';

export default texts({
  title: ['Route list', 'خط السير', 'Tournée'],
  pickerTitle: ['Choose a customer', 'اختر عميلًا', 'Choisir un client'],

  // Filters
  filters: ['Show', 'عرض', 'Afficher'],
  TodayWork: ['Today', 'اليوم', "Aujourd'hui"],
  UnvisitedCustomers: ['To do', 'المتبقي', 'À faire'],
  VisitedCustomers: ['Visited', 'تمت زيارتهم', 'Visités'],
  Delivery: ['Delivery', 'توصيل', 'Livraison'],
  NearbyCustomers: ['Nearby', 'القريبون', 'À proximité'],
  InRouteCustomers: ['On route', 'ضمن الخط', 'Tournée'],
  AllCustomers: ['All', 'الكل', 'Tous'],

  sortBy: ['Sort by', 'ترتيب حسب', 'Trier par'],
  found: ['{0} of {1} customers', 'العملاء: {0} من {1}', '{0} sur {1} clients'],
  search: ['Search customers', 'بحث عن عميل', 'Rechercher un client'],

  // The foot
  directions: ['Directions', 'الاتجاهات', 'Itinéraire'],
  more: ['More', 'المزيد', 'Plus'],
  orders: ['Deliveries', 'التوصيلات', 'Livraisons'],
  stockRequest: ['Stock request', 'طلب بضاعة', 'Demande de stock'],
  position: ['Position', 'الموقع', 'Position'],
  scan: ['Scan', 'مسح الرمز', 'Scanner'],
  print: ['Print route', 'طباعة الخط', 'Imprimer'],
  synchronise: ['Synchronise', 'مزامنة', 'Synchroniser'],
  standBy: ['Stand-by', 'عملاء الزملاء', 'Remplacement'],
  photos: ['Photo albums', 'ألبومات الصور', 'Albums photo'],
  endJourney: ['End journey', 'إنهاء الرحلة', 'Fin de tournée'],

  // Nothing to show
  nobodyFound: ['No customer found', 'لا يوجد عميل مطابق', 'Aucun client trouvé'],
  searchHint: [
    'Try a part of the name, the number or the area.',
    'جرّب جزءًا من الاسم أو الرقم أو المنطقة.',
    'Essayez une partie du nom, du numéro ou du secteur.',
  ],
  nobodyUnder: ['No customers under “{0}”', 'لا عملاء ضمن «{0}»', 'Aucun client sous « {0} »'],
  showAll: ['Show all customers', 'عرض كل العملاء', 'Afficher tous les clients'],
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

  helpChoose: [
    'Tap a customer to choose him. The first one to visit is chosen already.',
    'اضغط على العميل لاختياره. أول عميل في خطك مختار مسبقًا.',
    'Touchez un client pour le choisir. Le premier à visiter est déjà choisi.',
  ],
  helpHold: [
    'Rest your finger on him to read all about him.',
    'أبقِ إصبعك عليه لتقرأ كل شيء عنه.',
    'Laissez le doigt dessus pour tout savoir de lui.',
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
  LoadingCustomer: ['Loading customers', 'جارٍ تحميل العملاء', 'Chargement des clients'],
  CustomerNotFound: [
    'No customer has this barcode',
    'لا يوجد عميل بهذا الرمز',
    "Aucun client n'a ce code-barres",
  ],
});
