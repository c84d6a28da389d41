/*
 * Holds the words of the rewards screen, each in English, Arabic and French, in this order.
 * `rewardsView` takes most of them by name, but the state of a request by its standing, as
 * `texts[standing]`. The keys from `unheard` to `rejected` therefore have to be spelt like the
 * standings; `given` is added for a gift that was handed over, and `open` has no text because the
 * view shows none. A placeholder such as `{0}` is filled with what the view passes along, for
 * example the name of the technician in `confirmsIt`.
 */
import { texts } from '../../base/translations.ts';

/**
 * Keep `{0}` in all three languages when a sentence changes; its place in the sentence is free.
 * The forms in `requests` follow the grammar of each language, two in English and French but five
 * in Arabic, so their number need not match.
 */
export default texts({
  title: ['Rewards', 'المكافآت', 'Primes'],
  cashBox: ['Cash box', 'صندوق النقد', 'Caisse'],
  gifts: ['Giveaways', 'الهدايا', 'Cadeaux'],

  unheard: ['Waits for a connection', 'بانتظار الاتصال', 'Attend une connexion'],
  paid: ['To be confirmed', 'بانتظار التأكيد', 'À confirmer'],
  back: ['Being taken back', 'قيد الاسترداد', 'Reprise en cours'],
  nowhere: ['Unknown to the service', 'غير معروفة للخدمة', 'Inconnue du service'],
  unnumbered: ['Confirmed', 'تم التأكيد', 'Confirmée'],
  ofAnother: ['With a colleague', 'لدى زميل', 'Chez un collègue'],
  redeemed: ['Paid', 'دُفعت', 'Payée'],
  given: ['Handed over', 'سُلّمت', 'Remise'],
  rejected: ['Rejected', 'مرفوضة', 'Refusée'],

  pay: ['Pay', 'ادفع', 'Payer'],
  give: ['Hand over', 'سلّم', 'Remettre'],
  reject: ['Reject', 'رفض', 'Refuser'],
  takeBack: ['Take back', 'استرداد', 'Reprendre'],
  print: ['Print', 'طباعة', 'Imprimer'],
  confirmsIt: [
    '{0} confirms it on his phone.',
    'يؤكدها {0} على هاتفه.',
    'À {0} de confirmer sur son téléphone.',
  ],
  isNowhere: [
    'The loyalty service has lost this request. Take back what you have paid.',
    'لم تعد خدمة الولاء تعرف هذا الطلب. استرد ما دفعته.',
    'Le service de fidélité a perdu cette demande. Reprenez ce que vous avez payé.',
  ],
  needsNumber: [
    'It has no number yet. Your company sends it with the next synchronisation.',
    'ليس لها رقم بعد. ترسله شركتك مع المزامنة التالية.',
    "Elle n'a pas encore de numéro. Votre entreprise l'envoie à la prochaine synchronisation.",
  ],
  onlyThere: [
    'You pay rewards when you are at the customer.',
    'تدفع المكافآت عندما تكون عند العميل.',
    'Les primes se paient chez le client.',
  ],

  offline: [
    'The loyalty service does not answer',
    'خدمة الولاء لا تستجيب',
    'Le service de fidélité ne répond pas',
  ],
  offlineHint: [
    'What you have paid is kept here.',
    'ما دفعته محفوظ هنا.',
    'Ce que vous avez payé est gardé ici.',
  ],
  synchronise: ['Synchronise', 'مزامنة', 'Synchroniser'],
  again: ['Try again', 'حاول مرة أخرى', 'Réessayer'],
  none: ['Nobody waits for a reward', 'لا أحد ينتظر مكافأة', "Personne n'attend de prime"],
  noneHint: [
    'Requests of technicians appear here.',
    'تظهر هنا طلبات الفنيين.',
    'Les demandes des techniciens arrivent ici.',
  ],
  all: ['All', 'الكل', 'Toutes'],
  today: ['Today', 'اليوم', "Aujourd'hui"],
  requests: [
    '{0|1 request|# requests}',
    '{0|طلب واحد|طلبان|# طلبات|# طلبًا|# طلب}',
    '{0|# demande|# demandes}',
  ],
});
