/*
 * Holds the wording of the loyalty screens, each text in English, Arabic and French, in that
 * order. The default export is read by name in the views, as in `texts.register`. The second group
 * goes to `messages` and is exported nowhere: it takes effect when this module is imported, and
 * code refers to it by its string key.
 */
import { messages, texts } from '../../base/translations.ts';

/**
 * Placeholders such as `{0}` are filled by position. In `toGo` the bars separate plural forms: two
 * in English and French, four in Arabic, where the forms for one and two are words and the others
 * show the number at `#`.
 */
export default texts({
  registration: ['Join a loyalty programme', 'الانضمام إلى برنامج ولاء', 'Rejoindre un programme'],
  memberOf: ['Member of', 'عضو في', 'Membre de'],
  joins: ['Joins', 'ينضم إلى', 'Rejoint'],
  choose: ['Choose programmes', 'اختر البرامج', 'Choisir des programmes'],
  register: ['Register', 'تسجيل', 'Inscrire'],
  notRegistered: ['Not registered yet', 'لم يتم التسجيل بعد', 'Pas encore inscrit'],
  tryAgain: ['Try again', 'إعادة المحاولة', 'Réessayer'],

  points: ['Loyalty points', 'نقاط الولاء', 'Points de fidélité'],
  worth: ['Worth', 'قيمتها', 'Valeur'],
  toGo: [
    '{0|# point|# points} to {1}',
    '{0|نقطة واحدة|نقطتان|# نقاط|# نقطة} للوصول إلى {1}',
    'Encore {0|# point|# points} pour {1}',
  ],
  reachBy: ['To be reached by {0}', 'الموعد الأخير {0}', "À atteindre d'ici le {0}"],
  spendFrom: ['At that level, spent from', 'يمكنه الاستبدال حينها من', 'À ce niveau, utilisables dès'],
  thisPeriod: ['Collected in this period', 'المجمّع في هذه الفترة', 'Gagnés sur la période'],
  lastCollected: ['Last collected', 'آخر تجميع', 'Derniers gagnés'],
  lastSpent: ['Last spent', 'آخر استبدال', 'Derniers utilisés'],
});

// The registration controller uses these keys as strings, for instance in
// `refuse('NoLoyaltyProgram')`, so a renamed key has to be renamed there too.
messages({
  loyaltyProgramMessage: ['Loyalty programmes', 'برامج الولاء', 'Programmes de fidélité'],
  NoLoyaltyProgram: [
    'There is no loyalty programme for him to join',
    'لا يوجد برنامج ولاء يمكنه الانضمام إليه',
    "Il n'y a pas de programme de fidélité à rejoindre",
  ],
  NotAllowLoyaltyReg: [
    'This customer cannot join loyalty programmes',
    'لا يُسمح لهذا العميل بالانضمام إلى برامج الولاء',
    'Ce client ne peut pas rejoindre de programme de fidélité',
  ],
  AllowLoyaltyReg: [
    'The customer may only join with an approval',
    'لا ينضم هذا العميل إلا بموافقة',
    "Ce client ne peut s'inscrire qu'avec une autorisation",
  ],
  confirmLoyaltyRegistration: [
    'Register the customer for {0}?',
    'تسجيل العميل في {0}؟',
    'Inscrire le client à : {0} ?',
  ],
  'confirmLoyaltyRegistration.yes': ['Register', 'تسجيل', 'Inscrire'],
  LoyaltyRegistered: ['He is a member now: {0}', 'أصبح عضوًا الآن: {0}', 'Il est maintenant membre : {0}'],
});
