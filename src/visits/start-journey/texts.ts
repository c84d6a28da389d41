/** What the start of a journey says. Refusals tell what to do. */
import { messages, texts } from '../../base/translations.ts';

// Registers wording under keys that other code hands over as plain strings: loadSurveyPlan, for
// one, answers 'SJNotPlaned' or 'PlanNotApproved' as its message. The spelling of a key is
// therefore part of a contract and changes only together with its users. An entry holds English,
// Arabic and French, in that order. A refusal may have a second entry, its key plus '.more', which
// tells what to do. The placeholders must be the same in all three languages: with 15 and 30,
// batteryTooLow.more reads "Its battery is at 15%. A journey needs 30%.", so the numbers come
// without a percent sign.
messages({
  startJourney: ['Starting the journey', 'جارٍ بدء الرحلة', 'Début de la tournée'],

  // Before the dialog opens.
  StartJorneyNotAllowed: [
    'Journeys do not start in the warehouse app',
    'لا تبدأ الرحلات من تطبيق المستودع',
    "Aucune tournée ne commence dans l'application de l'entrepôt",
  ],
  InvalidOwnerVan: ['You have no van yet', 'ليس لديك شاحنة بعد', "Vous n'avez pas encore de véhicule"],
  'InvalidOwnerVan.more': [
    'Ask your company to assign one, then synchronise.',
    'اطلب من شركتك تخصيص شاحنة لك، ثم أجرِ المزامنة.',
    'Demandez à votre entreprise de vous en attribuer un, puis synchronisez.',
  ],
  unloadRequestsNotSent: [
    'Your unload requests have not been sent',
    'لم تُرسل طلبات التفريغ بعد',
    "Vos demandes de déchargement n'ont pas été envoyées",
  ],
  'unloadRequestsNotSent.more': [
    'Synchronise to send them. Waiting: {0}.',
    'أجرِ المزامنة لإرسالها. في الانتظار: {0}.',
    'Synchronisez pour les envoyer. En attente : {0}.',
  ],
  loadRequestsNotAnswered: [
    'The warehouse is waiting for your answer',
    'المستودع ينتظر ردك',
    "L'entrepôt attend votre réponse",
  ],
  'loadRequestsNotAnswered.more': [
    'Answer its load requests first. Open: {0}.',
    'أجب أولًا عن طلبات التحميل. المفتوحة: {0}.',
    "Répondez d'abord à ses demandes de chargement. Ouvertes : {0}.",
  ],
  stockVouchersNotConfirmed: [
    'The van is not loaded yet',
    'لم يكتمل تحميل الشاحنة',
    "Le véhicule n'est pas encore chargé",
  ],
  'stockVouchersNotConfirmed.more': [
    'Confirm its loads and unloads first. Open: {0}.',
    'أكّد أولًا أوامر التحميل والتفريغ. المفتوحة: {0}.',
    "Confirmez d'abord les chargements et déchargements. Ouverts : {0}.",
  ],
  itemsBelowMinimum: [
    'The van holds too little of some items',
    'كميات بعض الأصناف في الشاحنة قليلة جدًا',
    'Le véhicule manque de certains articles',
  ],
  'itemsBelowMinimum.more': [
    'Load more first. Items below their minimum: {0}.',
    'حمّل المزيد أولًا. أصناف دون الحد الأدنى: {0}.',
    "Chargez-en d'abord. Articles sous le minimum : {0}.",
  ],
  batteryTooLow: ['Charge this device first', 'اشحن هذا الجهاز أولًا', "Chargez d'abord cet appareil"],
  'batteryTooLow.more': [
    'Its battery is at {0}%. A journey needs {1}%.',
    'البطارية عند {0}%، والرحلة تحتاج إلى {1}%.',
    'Sa batterie est à {0} %. Une tournée en demande {1} %.',
  ],
  outOfWorkingTime: ['It is outside working hours', 'خارج أوقات العمل', 'Hors des heures de travail'],
  'outOfWorkingTime.more': [
    'Journeys start between {0} and {1}.',
    'تبدأ الرحلات بين {0} و{1}.',
    'Les tournées commencent entre {0} et {1}.',
  ],
  journeyDoneToday: [
    'You have finished your journey for today',
    'أنهيت رحلة اليوم',
    'Votre tournée du jour est terminée',
  ],
  'journeyDoneToday.more': [
    'The next one starts tomorrow.',
    'تبدأ الرحلة التالية غدًا.',
    'La prochaine commence demain.',
  ],

  // The entry.
  InvalidStartJourneyCode: ['The start code is not right', 'رمز البدء غير صحيح', 'Code de départ incorrect'],
  'InvalidStartJourneyCode.more': [
    'Type it again, or ask your supervisor for it.',
    'أعد إدخاله أو اطلبه من مشرفك.',
    'Saisissez-le à nouveau ou demandez-le à votre superviseur.',
  ],

  // The plan of a survey supervisor.
  SJNotPlaned: [
    'No field work is planned for you today',
    'لا يوجد عمل ميداني مخطط لك اليوم',
    "Aucun travail de terrain n'est prévu pour vous aujourd'hui",
  ],
  'SJNotPlaned.more': [
    'Ask your manager to plan your day, then synchronise.',
    'اطلب من مديرك تخطيط يومك، ثم أجرِ المزامنة.',
    'Demandez à votre responsable de planifier votre journée, puis synchronisez.',
  ],
  PlanNotApproved: [
    'Your plan is not approved yet',
    'لم تتم الموافقة على خطتك بعد',
    "Votre plan n'est pas encore approuvé",
  ],
  'PlanNotApproved.more': [
    'Ask your manager to approve it, then synchronise.',
    'اطلب من مديرك الموافقة عليها، ثم أجرِ المزامنة.',
    "Demandez à votre responsable de l'approuver, puis synchronisez.",
  ],
  ChangePlan: ['Changing the plan', 'تغيير الخطة', 'Modification du plan'],
  chooseSurveyGeo: ['Choose an area', 'اختر منطقة', 'Choisissez un secteur'],
  chooseSurveyOwner: ['Choose whom you accompany', 'اختر من سترافقه', 'Choisissez qui vous accompagnez'],
  chooseSurveyTrainee: ['Choose whom you train', 'اختر من ستدربه', 'Choisissez qui vous formez'],
});

/**
 * Wording that is reached as a property of this object and not by a message key: the screen's
 * registration takes texts.title for its title bar. Only the position tells the languages apart,
 * English, Arabic, French as above, so two swapped strings would show the wrong language without
 * any error. Where two languages share a word, as in plan and notes, the word is still written
 * twice to keep the third in its place. The property sendChange and the message ChangePlan are
 * separate entries although their Arabic is the same, so rewording one leaves the other as it was.
 */
export default texts({
  title: ['Start the journey', 'بدء الرحلة', 'Commencer la tournée'],
  startCode: ['Start code', 'رمز البدء', 'Code de départ'],
  ready: ['Everything is ready.', 'كل شيء جاهز.', 'Tout est prêt.'],
  start: ['Start', 'بدء', 'Démarrer'],
  showPlan: ["Today's plan", 'خطة اليوم', 'Plan du jour'],

  plan: ['Plan', 'الخطة', 'Plan'],
  day: ['Day', 'اليوم', 'Jour'],
  area: ['Area', 'المنطقة', 'Secteur'],
  salesman: ['Salesman', 'المندوب', 'Vendeur'],
  trainee: ['Trainee', 'المتدرب', 'Personne formée'],
  customers: ['Customers', 'العملاء', 'Clients'],
  target: ['To visit', 'المطلوب زيارتهم', 'À visiter'],
  notes: ['Notes', 'ملاحظات', 'Notes'],
  change: ['Change', 'تغيير', 'Modifier'],
  sendChange: ['Change the plan', 'تغيير الخطة', 'Modifier le plan'],
  choose: ['Choose', 'اختر', 'Choisir'],
});
