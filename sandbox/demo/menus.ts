/** The side menu of each role: what he can do in the company, on the road and at a customer's. */
import { bfrdHHUserMenu, type HHUserMenu } from '../../src/data/tables/menu.ts';
import type { IconName } from '../../src/kit/icon.ts';
import { inLan, rows } from '../data.ts';
import { demo } from './demo.ts';
import type { Role } from './owners.ts';
import { users } from './users.ts';

/** What customers owe by age, in the company's own intervals, the oldest first. */
const AGING = `sales-creditagingdetails.{creditAgingKPIConfig:{creditAgingKPIDetails:{ParamJson:'{"AgingCalculation":1}',IntervalPeriod:[{IntervalID:0,FromDays:31,ToDays:-1},{IntervalID:1,FromDays:15,ToDays:30},{IntervalID:2,FromDays:0,ToDays:14}]}}}`;

/** What a survey supervisor looks at: before she leaves the branch, in a shop, beside a salesman, and in the vans. */
const checks = {
  PreFieldCheck: ['user', 'Before the field', 'قبل النزول للميدان', 'Avant le terrain'],
  "survey-qusyesno.{option:'PreFieldSynchDone'}": [
    'sync',
    'Phones are up to date',
    'الأجهزة محدّثة',
    'Téléphones à jour',
  ],
  "survey-qusyesno.{option:'PreFieldReadingReport'}": [
    'chart',
    'Reports are read',
    'قراءة التقارير',
    'Rapports lus',
  ],
  "survey-qusyesno.{option:'PreFieldUniform'}": ['user', 'Uniforms', 'الزي الموحد', 'Tenues'],
  "survey-qusyesno.{option:'PreFieldTeamDiscuss'}": [
    'message',
    'Talk with the team',
    'اجتماع الفريق',
    "Point avec l'équipe",
  ],
  "survey-qusyesno.{option:'PreFieldCashPayment'}": [
    'cash',
    'Cash is handed in',
    'تسليم النقد',
    'Espèces remises',
  ],
  "survey-qusyesno.{option:'PreFieldLoading'}": [
    'truck',
    'Vans are loaded',
    'تحميل الشاحنات',
    'Véhicules chargés',
  ],
  'survey-qusselectsalesman': ['go', 'Salesmen have left', 'انطلاق المندوبين', 'Départ des vendeurs'],

  shopChecks: ['store', 'Check the shop', 'فحص المتجر', 'Contrôler le magasin'],
  "survey-qusselectitem.{option:'Distribution'}": [
    'box',
    'Our goods here',
    'أصنافنا في المتجر',
    'Nos articles ici',
  ],
  "survey-qusselectitemoption.{option:'Freshness'}": ['due', 'Freshness', 'صلاحية البضاعة', 'Fraîcheur'],
  "survey-qusyesno.{option:'InvVald'}": ['invoice', 'Last invoice', 'آخر فاتورة', 'Dernière facture'],
  "survey-qusyesno.{option:'CollVald'}": ['cash', 'Last payment', 'آخر دفعة', 'Dernier paiement'],
  "survey-qusyesno.{option:'Balance'}": ['money', 'Balance', 'الرصيد', 'Solde'],
  "survey-qusyesno.{option:'VistConst'}": [
    'calendar',
    'Regular visits',
    'انتظام الزيارات',
    'Visites régulières',
  ],
  "survey-qusyesno.{option:'ActImplement'}": [
    'gift',
    'Promotions are followed',
    'تطبيق العروض',
    'Promotions appliquées',
  ],
  "survey-qusyesno.{option:'DispStatus'}": [
    'shelf',
    'Place of our goods',
    'مكان عرض البضاعة',
    'Emplacement des produits',
  ],
  "survey-qusyesno.{option:'CompActivity'}": ['eye', 'Competitors', 'المنافسون', 'Concurrents'],
  "survey-qusyesno.{option:'BrcStatus'}": [
    'scan',
    "The customer's barcode",
    'باركود العميل',
    'Code-barres du client',
  ],
  "survey-qusyesno.{option:'VisitRemark'}": ['edit', 'Remark', 'ملاحظة الزيارة', 'Remarque'],

  accompanyChecks: ['user', 'Check the salesman', 'تقييم المندوب', 'Évaluer le vendeur'],
  "survey-qusyesno.{option:'Greeting'}": ['message', 'Greeting', 'التحية والتعريف', 'Accueil'],
  "survey-qusyesno.{option:'StoreCheck'}": [
    'count',
    'Looks at the stock',
    'فحص المخزون',
    'Contrôle du stock',
  ],
  "survey-qusyesno.{option:'DisplaySItems'}": [
    'shelf',
    'Arranges the goods',
    'ترتيب البضاعة',
    'Mise en rayon',
  ],
  "survey-qusyesno.{option:'IdentifySales'}": [
    'list',
    'Offers an order',
    'عرض الطلبية',
    'Proposition de commande',
  ],
  "survey-qusyesno.{option:'IssuInv'}": ['invoice', 'Makes the invoice', 'إصدار الفاتورة', 'Facturation'],
  "survey-qusyesno.{option:'CrdtCollCheck'}": [
    'cash',
    'Collects what is due',
    'تحصيل المستحقات',
    'Encaissement',
  ],

  'survey-vanauditsalesman': ['money', 'Audit the vans', 'تدقيق الشاحنات', 'Contrôler les véhicules'],
  vans: ['truck', 'State of the vans', 'حالة الشاحنات', 'État des véhicules'],
  "survey-vanmaintenance.{option:'Electrical'}": ['torch', 'Electrics', 'الكهرباء', 'Électricité'],
  "survey-vanmaintenance.{option:'Mechanical'}": ['settings', 'Mechanics', 'الميكانيك', 'Mécanique'],
  "survey-vanmaintenance.{option:'Cleaning'}": ['star', 'Cleanliness', 'النظافة', 'Propreté'],
  "survey-vanmaintenance.{option:'OdometerReading'}": ['fuel', 'Odometer', 'عداد المسافة', 'Compteur'],
} as const;

/** Every operation that a menu offers, with its icon and names. Folders are among them. */
const operations = {
  'notifications-notificationlist': ['message', 'Messages', 'الرسائل', 'Messages'],
  'core-synchronization': ['sync', 'Synchronise', 'مزامنة', 'Synchroniser'],
  'tolka-startjourney': ['go', 'Start the journey', 'بدء الرحلة', 'Commencer la tournée'],
  'tolka-endjourney': ['home', 'End the journey', 'إنهاء الرحلة', 'Terminer la tournée'],
  'tolka-customerlist': ['route', 'Route list', 'خط السير', 'Tournée'],
  'tolka-customernew': ['addUser', 'New customer', 'عميل جديد', 'Nouveau client'],
  'tolka-customeredit': ['edit', 'Customer record', 'بيانات العميل', 'Fiche du client'],
  'tolka-myroute': ['list', 'My route', 'خط سيري', 'Ma tournée'],
  'tolka-customergps': ['pin', 'Customer positions', 'مواقع العملاء', 'Positions des clients'],
  'tolka-inactivecustomers': ['ban', 'Inactive customers', 'عملاء متوقفون', 'Clients inactifs'],
  'tolka-zatcacertificaterequest': [
    'invoice',
    'E-invoicing certificate',
    'شهادة الفوترة الإلكترونية',
    'Certificat de facturation',
  ],
  'sales-vouchersreversal': ['undo', 'Reverse returns', 'عكس المرتجعات', 'Annuler des retours'],
  'sales-zatcarejectvoucher': ['stop', 'Rejected invoices', 'الفواتير المرفوضة', 'Factures refusées'],
  'tolka-EODSynch': ['moon', 'End the day', 'إنهاء اليوم', 'Finir la journée'],
  'tolka-customerinfo': ['info', 'About the customer', 'عن العميل', 'À propos du client'],
  'tolka-customernote': ['message', 'Notes', 'الملاحظات', 'Notes'],
  helpButton: ['help', 'Help', 'مساعدة', 'Aide'],
  exitCustomer: ['signOut', 'Leave the customer', 'مغادرة العميل', 'Quitter le client'],

  'sales-invoice': ['invoice', 'Invoice', 'فاتورة', 'Facture'],
  "sales-invoice.{featureCode:'O'}": ['list', 'Order', 'طلبية', 'Commande'],
  "sales-invoice.{featureCode:'CO'}": ['box', 'Stock request', 'طلب بضاعة', 'Demande de stock'],
  "sales-invoice.{featureCode:'D'}": [
    'shelf',
    'Goods in the shop',
    'البضاعة في المتجر',
    'Produits en magasin',
  ],
  "sales-invoice.{featureCode:'SO'}": ['chart', 'Sell-out check', 'فحص المبيعات', 'Contrôle des ventes'],
  'sales-order': ['list', 'Quick order', 'طلبية سريعة', 'Commande rapide'],
  'sales-order.{isFree:true}': ['gift', 'Free order', 'طلبية مجانية', 'Commande gratuite'],
  'sales-pricequotation': ['price', 'Price quotation', 'عرض سعر', 'Devis'],
  'sales-pricequotationprocessing': [
    'list',
    'Order from quotation',
    'طلبية من عرض سعر',
    'Commande sur devis',
  ],
  "sales-invoice.{featureCode:'Y'}": ['truck', 'Deliveries', 'تسليم الطلبيات', 'Livraisons'],
  'sales-invoicedelivery': ['check', 'Proof of delivery', 'إثبات التسليم', 'Preuve de livraison'],
  "sales-invoice.{featureCode:'V'}": ['gift', 'Gift delivery', 'تسليم الهدايا', 'Livraison de cadeaux'],
  "sales-invoice.{featureCode:'GT'}": ['gift', 'Giveaways', 'هدايا', 'Cadeaux'],
  "sales-invoice.{featureCode:'R'}": ['goodsBack', 'Return', 'مرتجع', 'Retour'],
  "sales-invoice.{featureCode:'R' , isReturnRequest:1}": [
    'message',
    'Return request',
    'طلب إرجاع',
    'Demande de retour',
  ],
  "sales-invoice.{featureCode:'F'}": [
    'goodsBack',
    'Return from an invoice',
    'مرتجع من فاتورة',
    'Retour sur facture',
  ],
  "sales-invoice.{featureCode:'IF'}": ['goodsBack', 'Replacement', 'استبدال', 'Remplacement'],
  "sales-invoice.{featureCode:'IR'}": ['invoice', 'Return and invoice', 'مرتجع وفاتورة', 'Retour et facture'],
  'sales-multiinvoicereturn': [
    'goodsBack',
    'Multi-invoice return',
    'مرتجع من عدة فواتير',
    'Retour multi-factures',
  ],
  'sales-creditnoterequest': ['money', 'Credit note request', 'طلب إشعار دائن', "Demande d'avoir"],
  'sales-deliverynoteconversion': [
    'invoice',
    'Invoice deliveries',
    'فوترة التسليمات',
    'Facturer les livraisons',
  ],
  'sales-advancedpayment': ['card', 'Advance payment', 'دفعة مقدمة', 'Acompte'],
  'sales-collection': ['cash', 'Collection', 'تحصيل', 'Encaissement'],
  'sales-cashpaymentmanagement': ['invoice', 'Cash invoices', 'الفواتير النقدية', 'Factures comptant'],
  'sales-outstandinginvoice': ['due', 'Open invoices', 'الفواتير المستحقة', 'Factures ouvertes'],
  'sales-customercredittransaction': ['list', 'Account statement', 'كشف الحساب', 'Relevé de compte'],
  [AGING]: ['clock', 'Debts by age', 'أعمار الديون', 'Balance âgée'],
  'sales-viewsales': ['eye', 'Saved documents', 'المستندات المحفوظة', 'Documents enregistrés'],
  'sales-vouchertracking': ['clock', 'Track documents', 'متابعة المستندات', 'Suivi des documents'],
  'sales-cashtransfers': ['money', 'Cash transfers', 'تحويلات النقد', 'Transferts de caisse'],
  'sales-dailysalesreport': ['chart', 'Daily sales', 'المبيعات اليومية', 'Ventes du jour'],
  'sales-yearlytargetplan': ['award', 'Targets of the year', 'أهداف السنة', "Objectifs de l'année"],
  'sales-bankdeposit': ['bank', 'Bank deposit', 'إيداع بنكي', 'Dépôt en banque'],
  'sales-cashcollection': ['cash', 'Hand in money', 'تسليم النقد للشركة', "Remise à l'entreprise"],
  'tolka-salestarget': ['chart', 'Monthly target', 'هدف الشهر', 'Objectif du mois'],
  'tolka-customersalestarget': ['chart', 'Monthly target', 'هدف الشهر', 'Objectif du mois'],
  'sales-openworkingday': ['key', 'Open the working day', 'فتح يوم العمل', 'Ouvrir la journée'],
  'sales-closeworkingday': ['lock', 'Close the working day', 'إغلاق يوم العمل', 'Fermer la journée'],
  'sales-cashtransfer': ['money', 'Hand over money', 'تسليم نقد', "Remettre de l'argent"],
  'sales-invoicepromotion': ['gift', 'Promotions', 'العروض', 'Promotions'],
  'sales-waterdelivery': ['coupon', 'Water for coupons', 'مياه مقابل قسائم', 'Eau contre bons'],
  'sales-coupontechnician': ['coupon', "Technicians' coupons", 'قسائم الفنيين', 'Coupons des techniciens'],
  'foil-technicianregistration': ['user', 'Technicians', 'الفنيون', 'Techniciens'],
  'foil-redemption': ['award', 'Rewards of technicians', 'مكافآت الفنيين', 'Primes des techniciens'],
  'sales-specialdiscount': ['discount', 'Special discount', 'خصم خاص', 'Remise spéciale'],
  'sales-spanmachinemanagementDesktop': ['card', 'Card machines', 'أجهزة البطاقات', 'Terminaux de cartes'],
  'tolka-momkinregestration': ['money', 'Wallet device', 'جهاز المحفظة', 'Appareil du portefeuille'],
  'sales-posinvoice': ['scan', 'Counter sale', 'بيع مباشر', 'Vente au comptoir'],

  'store-mystock': ['box', 'My stock', 'مخزوني', 'Mon stock'],
  'store-stockrequest': ['list', 'Stock request', 'طلب بضاعة', 'Demande de stock'],
  'store-confirmautoload': ['truck', 'Prepared loads', 'الحمولات المجهزة', 'Chargements préparés'],
  'store-manualload': ['down', 'Load by hand', 'تحميل يدوي', 'Chargement manuel'],
  'store-manualunload': ['up', 'Unload', 'تفريغ', 'Décharger'],
  'store-viewstockvou': ['eye', 'Stock documents', 'مستندات المخزون', 'Documents de stock'],
  'store-autoload': ['truck', 'Loads of the team', 'حمولات الفريق', "Chargements de l'équipe"],
  'store-autounload': ['up', 'Unload a van', 'تفريغ شاحنة', 'Décharger un véhicule'],
  'store-sentbackautoload': ['undo', 'Loads sent back', 'حمولات معادة', 'Chargements renvoyés'],
  'store-sentbackautounload': ['undo', 'Unloads sent back', 'تفريغات معادة', 'Déchargements renvoyés'],
  'store-loadunload': ['list', 'Load report', 'تقرير التحميل', 'Suivi des chargements'],
  'store-teamvanstock': ['box', 'Stock of the team', 'مخزون الفريق', "Stock de l'équipe"],
  'store-managevanloadoperations': [
    'list',
    'Orders of the vans',
    'طلبات الشاحنات',
    'Commandes des véhicules',
  ],
  'store-confirmvanloadoperations': ['check', 'Accept at once', 'قبول سريع', 'Accepter aussitôt'],
  'store-processvanloadoperations': ['truck', 'Orders to pick', 'طلبات للتجهيز', 'Commandes à préparer'],
  'store-stockadjustment': ['edit', 'Stock adjustments', 'تسويات المخزون', 'Ajustements de stock'],
  'store-itemexchange': ['sync', 'Exchange goods', 'تبادل بضاعة', 'Échanger des marchandises'],
  'store-itemexchangev2': ['mobile', 'Exchanges of the team', 'تبادلات الفريق', "Échanges de l'équipe"],
  'store-stocktaking': ['count', 'Stocktaking', 'جرد', 'Inventaire'],
  'store-stockunloadrequest': ['message', 'Unload request', 'طلب تفريغ', 'Demande de déchargement'],
  'store-warehousequantity': ['warehouse', 'Warehouse quantities', 'كميات المستودع', "Stock de l'entrepôt"],

  'merch-pricing': ['price', 'Price check', 'فحص الأسعار', 'Relevé de prix'],
  'merch-shelving': ['list', 'Place on the shelf', 'الموضع على الرف', 'Place en rayon'],
  'merch-fixturecheck': ['fridge', 'Check equipment', 'فحص التجهيزات', 'Contrôler les équipements'],
  'merch-fixturerequest': ['plus', 'Ask for equipment', 'طلب تجهيزات', 'Demander un équipement'],
  'merch-returntovendor': ['goodsBack', 'Return to vendor', 'إرجاع للمورد', 'Retour au fournisseur'],
  'merch-viewmerch': ['eye', 'Saved checks', 'الفحوص المحفوظة', 'Relevés enregistrés'],
  'merch-expirydamagetracking': ['due', 'Dates and damage', 'الصلاحية والتلف', 'Dates et casse'],
  'merch-locationtrackingsmart': ['shelf', 'Check shelves', 'فحص الرفوف', 'Contrôle des rayons'],
  'merch-locationtracking': ['count', 'Before and after', 'قبل التعبئة وبعدها', 'Avant et après'],
  'merch-locationtrackingexpiry': ['due', 'Dates on the shelves', 'صلاحية الرفوف', 'Dates en rayon'],
  'merch-locationrotation': ['sync', 'Turn goods round', 'تدوير البضاعة', 'Rotation des produits'],
  'merch-emergencyimage': ['warn', 'Urgent pictures', 'صور عاجلة', 'Photos urgentes'],
  'merch-location': ['plus', 'Shelves of the shop', 'رفوف المتجر', 'Rayons du magasin'],
  'merch-outletquantity': ['box', 'Found on the shelves', 'الموجود على الرفوف', 'Trouvé en rayon'],
  'merch-planogrambuilder': ['edit', 'Plan a shelf', 'تخطيط رف', 'Dessiner un rayon'],
  'merch-sideimage': ['camera', 'Photos', 'صور', 'Photos'],
  'merch-comprehensivemarketsurvey': ['store', 'Market survey', 'مسح السوق', 'Étude de marché'],
  "merch-comprehensivemarketsurvey.{featureCode:'LCMS'}": [
    'shelf',
    'Market survey by shelf',
    'مسح السوق حسب الرف',
    'Étude de marché par rayon',
  ],
  'merch-marketsurvey': ['message', 'Survey', 'استبيان', 'Enquête'],
  "merch-marketsurvey.{featureCode:'PS'}": ['eye', 'A quick look', 'نظرة سريعة', "Coup d'œil"],
  'merch-promoteractivity': ['user', 'Talk to visitors', 'التحدث مع الزوار', 'Parler aux visiteurs'],

  'supervisor-accesscardrequest': ['key', 'Approval requests', 'طلبات الموافقة', "Demandes d'autorisation"],
  'supervisor-accesscardgenerator': ['phone', 'Answer a code', 'الرد على رمز', 'Répondre à un code'],
  'supervisor-teamytdsales': ['chart', 'Sales of the year', 'مبيعات السنة', "Ventes de l'année"],

  'taskmanagement-task': ['list', 'My tasks', 'مهامي', 'Mes tâches'],
  'survey-todolistcheck': ['list', 'To-do list', 'قائمة المهام', 'Liste des tâches'],
  'survey-clockin': ['clock', 'Clock in', 'تسجيل الحضور', "Pointer l'arrivée"],
  'survey-clockout': ['moon', 'Clock out', 'تسجيل الانصراف', 'Pointer la sortie'],
  ...checks,

  stock: ['box', 'Stock', 'المخزون', 'Stock'],
  money: ['money', 'Money', 'النقد', 'Caisse'],
  shelves: ['shelf', 'Shelves', 'الرفوف', 'Rayons'],
  shop: ['store', 'In the shop', 'في المتجر', 'En magasin'],
  orders: ['list', 'Orders and quotations', 'طلبيات وعروض أسعار', 'Commandes et devis'],
  returns: ['goodsBack', 'Returns', 'المرتجعات', 'Retours'],
  gifts: ['gift', 'Promotions and gifts', 'العروض والهدايا', 'Promotions et cadeaux'],
  customer: ['store', 'The customer', 'العميل', 'Le client'],
} as const satisfies Record<
  string,
  readonly [icon: IconName, english: string, arabic: string, french: string]
>;
type Code = keyof typeof operations;

interface Entry {
  code: Code;
  entries?: Entry[];
  /** Locked until this one of the same level is done. */
  after?: Code;
  /** Where it stands, if not on the main tab. */
  tab?: keyof typeof TABS;
}

/** The values of `MenuType`. */
const TABS = { main: 0, extra: 1, settings: 2 };

const folder = (code: Code, ...entries: (Code | Entry)[]): Entry => ({ code, entries: entries.map(entry) });
const after = (needed: Code, code: Code): Entry => ({ code, after: needed });
const extra = (of: Code | Entry): Entry => {
  const { entries, ...own } = entry(of);
  return { ...own, entries: entries?.map(extra), tab: 'extra' };
};
const entry = (of: Code | Entry): Entry => (typeof of === 'string' ? { code: of } : of);

type Menu = { company: (Code | Entry)[]; travelling: (Code | Entry)[]; customer: (Code | Entry)[] };

/** What a supervisor decides about the vans of her team. */
const vans = folder(
  'stock',
  'store-autoload',
  'store-autounload',
  'store-sentbackautoload',
  'store-sentbackautounload',
  'store-loadunload',
  'store-teamvanstock',
);

const onTheRoad: Menu['travelling'] = [
  'tolka-customerlist',
  'tolka-endjourney',
  extra('core-synchronization'),
];

/** The working day and its money. Colleagues meet on the road, and banks are there. */
const money = folder(
  'money',
  'sales-openworkingday',
  'sales-cashtransfer',
  'sales-bankdeposit',
  'sales-cashcollection',
  'sales-closeworkingday',
);

const vanSales: Menu = {
  company: [
    'tolka-startjourney',
    folder(
      'stock',
      'store-mystock',
      'store-stockrequest',
      'store-confirmautoload',
      'store-manualload',
      'store-manualunload',
      'store-stocktaking',
      // What goes back is known when the van is counted.
      after('store-stocktaking', 'store-stockunloadrequest'),
      'store-stockadjustment',
      'store-itemexchange',
      'store-itemexchangev2',
      'store-viewstockvou',
    ),
    money,
    'notifications-notificationlist',
    'core-synchronization',
    'tolka-EODSynch',
    extra('sales-cashtransfers'),
    extra('sales-dailysalesreport'),
    extra('tolka-salestarget'),
    extra('sales-yearlytargetplan'),
    extra(AGING),
    extra('sales-outstandinginvoice'),
    extra('sales-viewsales'),
    extra('sales-vouchertracking'),
    extra('sales-zatcarejectvoucher'),
    extra('tolka-zatcacertificaterequest'),
    extra('tolka-momkinregestration'),
    extra('sales-deliverynoteconversion'),
  ],
  travelling: [
    ...onTheRoad,
    'tolka-customernew',
    'store-mystock',
    money,
    'sales-outstandinginvoice',
    'notifications-notificationlist',
    extra("sales-invoice.{featureCode:'Y'}"),
    extra('tolka-myroute'),
    extra('tolka-customergps'),
    extra('tolka-inactivecustomers'),
    extra('sales-invoicepromotion'),
    extra('sales-cashpaymentmanagement'),
    extra(AGING),
    extra('tolka-salestarget'),
    extra('sales-yearlytargetplan'),
    extra('sales-viewsales'),
    extra('merch-viewmerch'),
  ],
  customer: [
    'sales-invoice',
    "sales-invoice.{featureCode:'O'}",
    "sales-invoice.{featureCode:'Y'}",
    "sales-invoice.{featureCode:'R'}",
    folder(
      'money',
      'sales-collection',
      'sales-advancedpayment',
      'sales-outstandinginvoice',
      'sales-cashpaymentmanagement',
      'sales-customercredittransaction',
      AGING,
    ),
    folder(
      'shop',
      "sales-invoice.{featureCode:'D'}",
      "sales-invoice.{featureCode:'SO'}",
      'merch-locationtracking',
      'merch-pricing',
      'merch-fixturecheck',
      after('merch-pricing', 'merch-sideimage'),
      'merch-marketsurvey',
    ),
    'exitCustomer',
    extra(
      folder(
        'orders',
        'sales-order',
        'sales-order.{isFree:true}',
        'sales-pricequotation',
        'sales-pricequotationprocessing',
        "sales-invoice.{featureCode:'CO'}",
      ),
    ),
    extra(
      folder(
        'returns',
        "sales-invoice.{featureCode:'F'}",
        'sales-multiinvoicereturn',
        "sales-invoice.{featureCode:'IF'}",
        "sales-invoice.{featureCode:'IR'}",
        "sales-invoice.{featureCode:'R' , isReturnRequest:1}",
        'sales-creditnoterequest',
        'sales-vouchersreversal',
      ),
    ),
    extra(
      folder(
        'gifts',
        'sales-invoicepromotion',
        'sales-specialdiscount',
        "sales-invoice.{featureCode:'V'}",
        "sales-invoice.{featureCode:'GT'}",
        'sales-coupontechnician',
        'foil-redemption',
        'foil-technicianregistration',
        'sales-waterdelivery',
      ),
    ),
    extra(folder('customer', 'tolka-customerinfo', 'tolka-customernote', 'tolka-customeredit')),
    extra('sales-invoicedelivery'),
    extra('tolka-customersalestarget'),
    extra('notifications-notificationlist'),
    extra('sales-viewsales'),
    extra('merch-viewmerch'),
    extra('sales-vouchertracking'),
    extra('sales-zatcarejectvoucher'),
    extra('sales-deliverynoteconversion'),
  ],
};

const menus: Record<Role, Menu> = {
  salesman: vanSales,
  colleague: vanSales,
  merchandiser: {
    company: [
      'tolka-startjourney',
      'notifications-notificationlist',
      'core-synchronization',
      'tolka-EODSynch',
      extra('merch-viewmerch'),
    ],
    travelling: [
      ...onTheRoad,
      'notifications-notificationlist',
      extra('merch-sideimage'),
      extra('merch-viewmerch'),
    ],
    customer: [
      "sales-invoice.{featureCode:'D'}",
      'merch-locationtrackingsmart',
      folder(
        'shelves',
        'merch-locationtracking',
        'merch-locationtrackingexpiry',
        'merch-locationrotation',
        'merch-emergencyimage',
        'merch-location',
        'merch-outletquantity',
        'merch-planogrambuilder',
        "merch-comprehensivemarketsurvey.{featureCode:'LCMS'}",
      ),
      'merch-pricing',
      'merch-expirydamagetracking',
      folder('shop', 'merch-shelving', 'merch-fixturecheck', 'merch-fixturerequest'),
      'merch-returntovendor',
      after('merch-locationtrackingsmart', 'merch-sideimage'),
      'merch-comprehensivemarketsurvey',
      'merch-marketsurvey',
      extra("merch-marketsurvey.{featureCode:'PS'}"),
      'merch-promoteractivity',
      'sales-order',
      'exitCustomer',
      extra('tolka-customerinfo'),
      extra('tolka-customernote'),
      extra('notifications-notificationlist'),
      extra('merch-viewmerch'),
      extra('sales-viewsales'),
    ],
  },
  supervisor: {
    company: [
      'tolka-startjourney',
      'supervisor-accesscardrequest',
      'notifications-notificationlist',
      'survey-todolistcheck',
      vans,
      'supervisor-teamytdsales',
      'sales-outstandinginvoice',
      'core-synchronization',
      extra('supervisor-accesscardgenerator'),
    ],
    travelling: [
      ...onTheRoad,
      'supervisor-accesscardrequest',
      'notifications-notificationlist',
      'survey-todolistcheck',
      vans,
      'sales-outstandinginvoice',
      extra('merch-viewmerch'),
      extra('supervisor-accesscardgenerator'),
    ],
    customer: [
      'merch-marketsurvey',
      'merch-locationtracking',
      'merch-pricing',
      'merch-fixturecheck',
      'merch-sideimage',
      'supervisor-accesscardrequest',
      'taskmanagement-task',
      'exitCustomer',
      extra('notifications-notificationlist'),
      extra('merch-viewmerch'),
      extra('supervisor-accesscardgenerator'),
    ],
  },
  surveyor: {
    company: [
      'survey-clockin',
      folder(
        'PreFieldCheck',
        "survey-qusyesno.{option:'PreFieldSynchDone'}",
        "survey-qusyesno.{option:'PreFieldReadingReport'}",
        "survey-qusyesno.{option:'PreFieldUniform'}",
        "survey-qusyesno.{option:'PreFieldTeamDiscuss'}",
        "survey-qusyesno.{option:'PreFieldCashPayment'}",
        "survey-qusyesno.{option:'PreFieldLoading'}",
        'survey-qusselectsalesman',
      ),
      'survey-vanauditsalesman',
      folder(
        'vans',
        "survey-vanmaintenance.{option:'Electrical'}",
        "survey-vanmaintenance.{option:'Mechanical'}",
        "survey-vanmaintenance.{option:'Cleaning'}",
        "survey-vanmaintenance.{option:'OdometerReading'}",
      ),
      'tolka-startjourney',
      'survey-todolistcheck',
      'survey-clockout',
      'notifications-notificationlist',
      'core-synchronization',
    ],
    travelling: [...onTheRoad, 'survey-todolistcheck', 'notifications-notificationlist'],
    customer: [
      folder(
        'shopChecks',
        "survey-qusyesno.{option:'InvVald'}",
        "survey-qusyesno.{option:'CollVald'}",
        "survey-qusyesno.{option:'Balance'}",
        "survey-qusyesno.{option:'VistConst'}",
        "survey-qusyesno.{option:'ActImplement'}",
        "survey-qusyesno.{option:'DispStatus'}",
        "survey-qusyesno.{option:'CompActivity'}",
        "survey-qusyesno.{option:'BrcStatus'}",
        "survey-qusyesno.{option:'VisitRemark'}",
      ),
      "survey-qusselectitem.{option:'Distribution'}",
      "survey-qusselectitemoption.{option:'Freshness'}",
      'exitCustomer',
      // On most days she comes alone.
      folder(
        'accompanyChecks',
        "survey-qusyesno.{option:'Greeting'}",
        "survey-qusyesno.{option:'StoreCheck'}",
        "survey-qusyesno.{option:'DisplaySItems'}",
        "survey-qusyesno.{option:'IdentifySales'}",
        "survey-qusyesno.{option:'IssuInv'}",
        "survey-qusyesno.{option:'CrdtCollCheck'}",
      ),
      extra('survey-todolistcheck'),
      extra('notifications-notificationlist'),
    ],
  },
  storekeeper: {
    company: [
      'store-managevanloadoperations',
      'store-processvanloadoperations',
      'store-confirmvanloadoperations',
      'store-warehousequantity',
      'store-stocktaking',
      'store-mystock',
      'notifications-notificationlist',
      'core-synchronization',
    ],
    travelling: [],
    customer: [],
  },
  cashier: {
    company: [
      'sales-openworkingday',
      'sales-closeworkingday',
      'notifications-notificationlist',
      'core-synchronization',
      extra('sales-spanmachinemanagementDesktop'),
      extra('sales-zatcarejectvoucher'),
      extra('tolka-zatcacertificaterequest'),
    ],
    travelling: [],
    customer: [
      'sales-posinvoice',
      'sales-invoice',
      'sales-viewsales',
      'sales-openworkingday',
      'sales-closeworkingday',
      'notifications-notificationlist',
      extra('core-synchronization'),
      extra('sales-spanmachinemanagementDesktop'),
    ],
  },
};

/** Wherever there is something to do, it can be explained. */
const withHelp = (entries: (Code | Entry)[]): Entry[] =>
  entries.length > 0 ? [...entries.map(entry), { code: 'helpButton', tab: 'settings' }] : [];

/** The entries of one level as rows, a folder before its entries. */
function levelRows(HHUserID: number, MenuLevel: number, entries: Entry[], firstId: number): HHUserMenu[] {
  let nextId = firstId;
  const ids = new Map<Code, number>();
  const list: HHUserMenu[] = [];
  const add = (siblings: Entry[], ParentMenuId: number) => {
    siblings.forEach(({ code, entries, after, tab = 'main' }, index) => {
      const MenuId = nextId++;
      ids.set(code, MenuId);
      const [MenuIcon, ...names] = operations[code];
      list.push({
        HHUserID,
        MenuId,
        ParentMenuId,
        MenuLevel,
        MenuType: TABS[tab],
        MenuCode: code,
        ...inLan('Menu', names),
        MenuLan4: null,
        ...inLan('MenuFullDesc', names),
        MenuFullDescLan4: null,
        MenuIcon,
        MenuIconStyle: '',
        MenuIndex: index + 1,
        MenuHaveChild: entries ? 1 : 0,
        MenuIsFolder: entries ? 1 : 0,
        RequireMenuId: after ? ids.get(after)! : 0,
        MenuIsBlocked: 0,
        MenuIsExtra: tab === 'extra' ? 1 : 0,
        MenuIsFirst: index === 0 ? 1 : 0,
        MenuIsLast: index === siblings.length - 1 ? 1 : 0,
        MenuOperationState: 0,
        MenuOpenState: 0,
        MenuChecked: 0,
      });
      if (entries) add(entries, MenuId);
    });
  };
  add(entries, 0);
  return list;
}

export default demo(() => [
  rows(
    bfrdHHUserMenu,
    users.flatMap(({ HHUserID, role }) =>
      Object.values(menus[role]).flatMap((entries, index) =>
        levelRows(HHUserID, index + 1, withHelp(entries), HHUserID * 1000 + (index + 1) * 100),
      ),
    ),
  ),
]);
