/** What a visit says from its start to its end: what is missing, and how to go on. */
import { messages } from '../../base/translations.ts';

messages({
  VisitCustomer: ['Opening the visit', 'جارٍ بدء الزيارة', 'Ouverture de la visite'],
  LeaveCustomer: ['Closing the visit', 'جارٍ إنهاء الزيارة', 'Fin de la visite'],

  // Before a visit.
  CustomerNotFound: [
    'No customer has this barcode',
    'لا يوجد عميل بهذا الباركود',
    "Aucun client n'a ce code-barres",
  ],
  cannotVisit: [
    'This customer cannot be visited',
    'لا يمكن زيارة هذا العميل',
    'Ce client ne peut pas être visité',
  ],
  'cannotVisit.more': [
    'He is out of use, or not among your customers. A synchronisation may bring him.',
    'العميل موقوف أو ليس ضمن عملائك. قد تضيفه المزامنة.',
    "Il n'est plus actif ou n'est pas parmi vos clients. Une synchronisation peut l'ajouter.",
  ],
  visitAlreadyOpen: [
    'Another visit is still open',
    'لا تزال هناك زيارة أخرى مفتوحة',
    'Une autre visite est encore ouverte',
  ],
  'visitAlreadyOpen.more': [
    'Leave that customer first.',
    'أنهِ زيارة ذلك العميل أولًا.',
    "Quittez d'abord ce client.",
  ],
  colleagueVisit: [
    "{0}'s visit to {1} is still open",
    'زيارة {0} إلى {1} ما زالت مفتوحة',
    'La visite de {0} chez {1} est encore ouverte',
  ],
  'colleagueVisit.more': [
    'End it to begin your own work. What {0} has not saved there is kept.',
    'أنهِها لتبدأ عملك. ما لم يحفظه {0} فيها يبقى محفوظًا له.',
    "Terminez-la pour commencer votre travail. Ce que {0} n'y a pas enregistré est gardé.",
  ],
  'colleagueVisit.yes': ['End it', 'إنهاء الزيارة', 'La terminer'],
  'colleagueVisit.no': ['Go on with it', 'متابعتها', 'La poursuivre'],
  workWaits: [
    'What you had begun is kept: {0}',
    'ما بدأته ما زال محفوظًا: {0}',
    'Ce que vous aviez commencé est gardé : {0}',
  ],
  'workWaits.more': [
    'Visit the customer again to go on.',
    'زُر العميل مرة أخرى لتتابع.',
    'Retournez chez le client pour continuer.',
  ],
  colleagueJourney: [
    "{0}'s journey is still open",
    'رحلة {0} ما زالت مفتوحة',
    'La tournée de {0} est encore ouverte',
  ],
  'colleagueJourney.more': [
    'End it to begin your own work.',
    'أنهِها لتبدأ عملك.',
    'Terminez-la pour commencer votre travail.',
  ],
  'colleagueJourney.yes': ['End it', 'إنهاء الرحلة', 'La terminer'],
  'colleagueJourney.no': ['Go on with it', 'متابعتها', 'La poursuivre'],
  tooManyVisits: [
    'This customer has had his visits for the month',
    'اكتملت زيارات هذا العميل لهذا الشهر',
    'Ce client a déjà eu ses visites du mois',
  ],
  'tooManyVisits.more': [
    'Your company allows {0} a month.',
    'الحد الذي وضعته شركتك: {0} في الشهر.',
    'Votre entreprise en permet {0} par mois.',
  ],
  notNextOnRoute: [
    'Other customers on your route come first',
    'هناك عملاء آخرون قبله في خط سيرك',
    "D'autres clients de votre tournée passent avant",
  ],
  'notNextOnRoute.more': [
    'This one is {0|# stop|# stops} away from the next.',
    'يبعد عن العميل التالي {0|محطة واحدة|محطتين|# محطات|# محطة}.',
    'Celui-ci est à {0|# arrêt|# arrêts} du prochain.',
  ],

  noteCustomerPosition: [
    'Nobody knows yet where this customer is',
    'لا أحد يعرف بعد أين يقع هذا العميل',
    'Personne ne sait encore où est ce client',
  ],
  'noteCustomerPosition.more': [
    'Are you standing in his shop now?',
    'هل أنت في متجره الآن؟',
    'Êtes-vous dans son magasin en ce moment ?',
  ],
  'noteCustomerPosition.yes': ['Yes, note it', 'نعم، سجّل الموقع', 'Oui, notez-le'],
  'noteCustomerPosition.no': ['No', 'لا', 'Non'],

  // The online session.
  ActiveSessionMessage: [
    'This customer is being served already',
    'هناك زيارة جارية لهذا العميل',
    'Une visite est déjà en cours chez ce client',
  ],
  'ActiveSessionMessage.more': [
    'Try again when that visit has ended.',
    'حاول مرة أخرى عند انتهائها.',
    'Réessayez quand elle sera terminée.',
  ],
  'ActiveSessionMessage.button1': ['Try again', 'حاول مرة أخرى', 'Réessayer'],
  InvalidConnectionMessage: [
    'The company cannot be reached',
    'تعذّر الوصول إلى الشركة',
    "L'entreprise est injoignable",
  ],
  'InvalidConnectionMessage.more': [
    'It should know of the visit before it begins.',
    'يجب أن تعلم الشركة بالزيارة قبل بدئها.',
    'Elle doit connaître la visite avant son début.',
  ],
  'InvalidConnectionMessage.button1': ['Try again', 'حاول مرة أخرى', 'Réessayer'],
  'InvalidConnectionMessage.button2': ['Offline', 'دون اتصال', 'Hors ligne'],

  // As a visit opens.
  OutstandingInvoicesNotification: [
    '{4}\u00a0{5} are overdue',
    'مبلغ {4}\u00a0{5} متأخر',
    '{4}\u00a0{5} en retard',
  ],
  'OutstandingInvoicesNotification.more': [
    'On {3|# invoice|# invoices}. Another {2}\u00a0{5} will soon be due.',
    'على {3|فاتورة واحدة|فاتورتين|# فواتير|# فاتورة}. ويستحق قريبًا مبلغ {2}\u00a0{5} آخر.',
    'Sur {3|# facture|# factures}. {2}\u00a0{5} de plus sont bientôt dus.',
  ],
  OverDueOutstandingInvoicesNotification: [
    '{4}\u00a0{5} are overdue',
    'مبلغ {4}\u00a0{5} متأخر',
    '{4}\u00a0{5} en retard',
  ],
  'OverDueOutstandingInvoicesNotification.more': [
    'On {3|# invoice|# invoices}.',
    'على {3|فاتورة واحدة|فاتورتين|# فواتير|# فاتورة}.',
    'Sur {3|# facture|# factures}.',
  ],
  NearDueOutstandingInvoicesNotification: [
    '{2}\u00a0{5} will soon be due',
    'مبلغ {2}\u00a0{5} يستحق قريبًا',
    '{2}\u00a0{5} bientôt dus',
  ],
  'NearDueOutstandingInvoicesNotification.more': [
    'On {0|# invoice|# invoices}.',
    'على {0|فاتورة واحدة|فاتورتين|# فواتير|# فاتورة}.',
    'Sur {0|# facture|# factures}.',
  ],
  RedemptionProcess: [
    '{1|# coupon waits|# coupons wait} to be redeemed',
    'هناك {1|قسيمة واحدة|قسيمتان|# قسائم|# قسيمة} بانتظار الاستبدال',
    '{1|# coupon attend son échange|# coupons attendent leur échange}',
  ],
  'RedemptionProcess.more': [
    'Technicians at this customer: {0}.',
    'الفنيون لدى هذا العميل: {0}.',
    'Techniciens chez ce client : {0}.',
  ],
  'RedemptionProcess.button2': ['Show coupons', 'عرض القسائم', 'Voir les coupons'],
  'RedemptionProcess.button1': ['Later', 'لاحقًا', 'Plus tard'],
  PendingRequests: ['Looking for requests', 'جارٍ البحث عن الطلبات', 'Recherche des demandes'],
  RequestNumber: [
    '{0|# technician request waits|# technician requests wait} for you',
    'هناك {0|طلب واحد|طلبان|# طلبات|# طلبًا|# طلب} من الفنيين بانتظارك',
    '{0|# demande de technicien vous attend|# demandes de techniciens vous attendent}',
  ],
  'RequestNumber.more': ['Customers: {1}.', 'العملاء: {1}.', 'Clients : {1}.'],
  'RequestNumber.ok': ['Show requests', 'عرض الطلبات', 'Voir les demandes'],
  'RequestNumber.cancel': ['Later', 'لاحقًا', 'Plus tard'],

  // Before the end of a visit, named after the settings that ask for the work.
  MustMakeReceipt: [
    'Collect a payment before you leave',
    'حصّل دفعة قبل المغادرة',
    'Encaissez un paiement avant de partir',
  ],
  MustMakeInvoice: [
    'Make an invoice before you leave',
    'أصدر فاتورة قبل المغادرة',
    'Faites une facture avant de partir',
  ],
  MustMakeOrder: [
    'Take an order before you leave',
    'سجّل طلبية قبل المغادرة',
    'Prenez une commande avant de partir',
  ],
  MustMakeReturn: [
    'Record the returns before you leave',
    'سجّل المرتجعات قبل المغادرة',
    'Enregistrez les retours avant de partir',
  ],
  ReturnFromInvoiceRestriction: [
    'Record the returns from invoices before you leave',
    'سجّل مرتجعات الفواتير قبل المغادرة',
    'Enregistrez les retours sur factures avant de partir',
  ],
  MustMakeDistribution: [
    'Check the distribution before you leave',
    'افحص توزيع الأصناف قبل المغادرة',
    'Contrôlez la distribution avant de partir',
  ],
  MustMakePricing: [
    'Check the prices before you leave',
    'افحص الأسعار قبل المغادرة',
    'Relevez les prix avant de partir',
  ],
  MustMakeShelving: [
    'Check the shelves before you leave',
    'افحص الرفوف قبل المغادرة',
    'Contrôlez les rayons avant de partir',
  ],
  MustMakeMerchandisingActivity: [
    'Work on the shelves before you leave',
    'أنجز عمل العرض قبل المغادرة',
    'Travaillez les rayons avant de partir',
  ],
  'MustMakeMerchandisingActivity.more': [
    'One check is enough: distribution, prices, shelves, locations or equipment.',
    'يكفي فحص واحد: التوزيع أو الأسعار أو الرفوف أو المواقع أو التجهيزات.',
    'Un contrôle suffit : distribution, prix, rayons, emplacements ou équipements.',
  ],
  MustTrackLocations: [
    'Check the locations before you leave',
    'افحص المواقع قبل المغادرة',
    'Contrôlez les emplacements avant de partir',
  ],
  'MustTrackLocations.more': [
    'Locations to check: {0}.',
    'مواقع يجب فحصها: {0}.',
    'Emplacements à contrôler : {0}.',
  ],
  ShareOfShelfFrequencyRestriction: [
    'Measure the share of shelf before you leave',
    'قِس حصة الرف قبل المغادرة',
    'Mesurez la part de linéaire avant de partir',
  ],
  MustMakeFixtureCheck: [
    'Check the equipment before you leave',
    'افحص التجهيزات قبل المغادرة',
    'Contrôlez les équipements avant de partir',
  ],
  'MustMakeFixtureCheck.more': [
    'Pieces at this customer: {0}.',
    'التجهيزات لدى هذا العميل: {0}.',
    'Équipements chez ce client : {0}.',
  ],
  MustFillSurveys: [
    'Answer the survey before you leave',
    'أجب عن الاستبيان قبل المغادرة',
    "Répondez à l'enquête avant de partir",
  ],
  'MustFillSurveys.more': ['Still open: {0}.', 'لا يزال مفتوحًا: {0}.', 'Encore ouvert : {0}.'],
  MSComprehensiveFrequencyRestriction: [
    'Answer the full market survey before you leave',
    'أجب عن استبيان السوق الشامل قبل المغادرة',
    "Répondez à l'enquête de marché complète avant de partir",
  ],
  LocationComprehensiveMarketSurveyFillingFrequency: [
    'Answer the market survey of the locations before you leave',
    'أجب عن استبيان السوق للمواقع قبل المغادرة',
    "Répondez à l'enquête de marché des emplacements avant de partir",
  ],

  // The company's question.
  ExitCustomerMessage: [
    'Are our goods in their places?',
    'هل بضاعتنا في أماكنها؟',
    'Nos produits sont-ils à leur place ?',
  ],
  'ExitCustomerMessage.button1': ['Yes', 'نعم', 'Oui'],
  'ExitCustomerMessage.button2': ['No', 'لا', 'Non'],
  'ExitCustomerMessage.ok': ['Leave customer', 'مغادرة العميل', 'Quitter le client'],
  'ExitCustomerMessage.cancel': ['Stay', 'البقاء', 'Rester'],
  ExitCustomerWithCamera: [
    'Take a picture before you leave',
    'التقط صورة قبل المغادرة',
    'Prenez une photo avant de partir',
  ],
  'ExitCustomerWithCamera.more': [
    'It shows your company how the goods stand.',
    'لتعرف شركتك كيف عُرضت البضاعة.',
    'Elle montre à votre entreprise comment les produits sont présentés.',
  ],
});
