/*
 * Holds the wording of the approval screen in English, Arabic and French, always in that order.
 * Most of it is exported as an object, from which other modules pick an entry by its key, as the
 * screen does for its help and `requestFields.ts` for the hour unit. The last few go to `messages`
 * instead, under plain string names, and that call runs as a side effect of importing this module.
 */
import { messages, texts } from '../../base/translations.ts';

/**
 * The position in each array decides the language, so a new entry needs all three in the same
 * order. `{0}` marks where a value is filled in and has to stand in each language, or the value is
 * lost there. The letters that end the state keys match the status letters in
 * `AnswerGenerator.ts`: A is allowed, R refused, C taken back. `hours` is the unit for delays
 * under two days: 120 minutes is written as 2 with this unit, while 2880 minutes becomes 2 with
 * `dayUnit`.
 */
export default texts({
  // Tabs
  tabs: ['Show', 'عرض', 'Afficher'],
  requestsButton: ['Requests', 'الطلبات', 'Demandes'],
  generatorButton: ['By phone', 'بالهاتف', 'Téléphone'],
  statisticsButton: ['Statistics', 'إحصاءات', 'Statistiques'],

  // Filters
  filter3: ['Waiting', 'بالانتظار', 'En attente'],
  filter1: ['Allowed', 'موافق عليها', 'Acceptées'],
  filter2: ['Refused', 'مرفوضة', 'Refusées'],
  filter0: ['All', 'الكل', 'Toutes'],

  // States
  stateA: ['Allowed', 'تمت الموافقة', 'Acceptée'],
  stateR: ['Refused', 'مرفوض', 'Refusée'],
  stateC: ['Taken back', 'مسحوب', 'Retirée'],

  noneWaiting: ['Nobody is waiting', 'لا أحد بالانتظار', "Personne n'attend"],
  noneWaitingHint: [
    'New requests appear here by themselves.',
    'تظهر الطلبات الجديدة هنا تلقائيًا.',
    "Les nouvelles demandes s'affichent ici toutes seules.",
  ],
  choose: ['Choose a request', 'اختر طلبًا', 'Choisissez une demande'],
  none: ['No requests here', 'لا توجد طلبات هنا', 'Aucune demande ici'],
  noneFound: ['No request found', 'لا يوجد طلب مطابق', 'Aucune demande trouvée'],
  outdated: ['Last updated: {0}', 'آخر تحديث: {0}', 'Dernière mise à jour : {0}'],
  byPhone: ['You can still answer by phone', 'يمكنك الرد بالهاتف', 'Vous pouvez répondre par téléphone'],
  byPhoneHint: [
    'Your salesmen call you and read you a code.',
    'يتصل بك مندوبوك ويقرؤون عليك رمزًا.',
    'Vos vendeurs vous appellent et vous dictent un code.',
  ],
  again: ['Try again', 'حاول مرة أخرى', 'Réessayer'],

  // A request
  lines: ['The whole list ({0})', 'القائمة كاملة ({0})', 'La liste complète ({0})'],
  orByPhone: ['The answer, if he calls', 'الرد إذا اتصل بك', "La réponse, s'il appelle"],
  why: ['Why', 'السبب', 'Pourquoi'],

  // Its list
  sortBy: ['Sort by', 'ترتيب حسب', 'Trier par'],
  upwards: ['{0} ↑', '{0} ↑', '{0} ↑'],
  downwards: ['{0} ↓', '{0} ↓', '{0} ↓'],
  noLines: ['Nothing came with it', 'لم يُرفق به شيء', "Rien n'est joint"],
  noLineFound: ['Nothing found', 'لا نتائج', 'Aucun résultat'],
  done: ['Back', 'رجوع', 'Retour'],

  hours: ['h', 'س', 'h'],

  // Statistics
  online: ['Online', 'عبر الإنترنت', 'En ligne'],
  byCode: ['By a code', 'برمز', 'Par code'],
  today: ['Today: {0}', 'اليوم: {0}', "Aujourd'hui : {0}"],
  month: ['This month', 'هذا الشهر', 'Ce mois-ci'],
  owners: ['Who asks most', 'الأكثر طلبًا', 'Qui demande le plus'],
  operations: ['What is asked most', 'أكثر ما يُطلب', 'Le plus demandé'],
  peakHours: ['At which hours', 'في أي ساعة', 'À quelles heures'],
  loading: ['Loading', 'جارٍ التحميل', 'Chargement'],

  helpRequest: [
    'This is what your salesmen ask you to allow. Open a request to decide about it; he hears of it at once.',
    'هذا ما يطلب مندوبوك موافقتك عليه. افتح الطلب لتقرر بشأنه، فيصله قرارك فورًا.',
    "Voici ce que vos vendeurs vous demandent. Ouvrez une demande pour décider : il l'apprend aussitôt.",
  ],
  helpByPhone: [
    'Without a network he calls you. Type the code that he reads to you here.',
    'عند انقطاع الشبكة يتصل بك المندوب. أدخل هنا الرمز الذي يقرأه عليك.',
    "Sans réseau, il vous appelle. Saisissez ici le code qu'il vous dicte.",
  ],
});

// The screen's title bar refers to `accesscard` by its string name, so renaming the key here means
// changing it there too.
messages({
  accesscard: ['Approvals', 'الموافقات', 'Autorisations'],
  ACDetails: ['Request', 'طلب', 'Demande'],
});
