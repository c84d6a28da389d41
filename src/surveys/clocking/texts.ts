/*
 * Holds the words for clocking in and out, each entry in the same order: English, Arabic, French.
 * Those given to `messages` are named by their key, as a string, wherever the controllers refuse,
 * report or show that they are busy. Those given to `texts` are exported, so the controllers, the
 * view and the title bars use them as properties.
 */
import { messages, texts } from '../../base/translations.ts';

// The controllers write these keys as plain strings, in `refusal` and in `step.wrong` for
// instance, so a key has to be renamed in both places. `{0}` stands for the first parameter: the
// time in `clockedIn`, but in `BreakClockOut.more` a whole sentence, translated before it is
// handed over.
messages({
  notingTime: ['Noting the time', 'جارٍ تسجيل الوقت', "Enregistrement de l'heure"],
  clockedIn: ['Clocked in at {0}', 'تم تسجيل حضورك في {0}', 'Arrivée pointée à {0}'],
  clockedOut: ['Clocked out at {0}', 'تم تسجيل انصرافك في {0}', 'Sortie pointée à {0}'],
  AlreadyClockIn: [
    'You have clocked in already',
    'لقد سجّلت حضورك بالفعل',
    'Vous avez déjà pointé votre arrivée',
  ],
  'AlreadyClockIn.more': [
    'Your working day has begun.',
    'لقد بدأ يوم عملك.',
    'Votre journée de travail a commencé.',
  ],
  AlreadyClockOut: [
    'You have clocked out already',
    'لقد سجّلت انصرافك بالفعل',
    'Vous avez déjà pointé votre sortie',
  ],
  'AlreadyClockOut.more': [
    'Clock in again if you go on working.',
    'سجّل حضورك مرة أخرى إذا كنت ستتابع العمل.',
    'Pointez de nouveau votre arrivée si vous continuez à travailler.',
  ],
  MustReadBarcode: [
    'Your company wants a barcode scanned here',
    'تطلب شركتك مسح باركود هنا',
    'Votre entreprise demande de scanner un code-barres ici',
  ],
  'MustReadBarcode.more': [
    'A typed code does not count. Ask the office how you clock in.',
    'لا يُقبل الرمز المكتوب. اسأل المكتب عن طريقة تسجيل الحضور.',
    'Un code saisi ne compte pas. Demandez au bureau comment pointer.',
  ],
  InvalidClockInBarcode: [
    'This is not your code for clocking in',
    'هذا ليس رمز الحضور',
    "Ce n'est pas le code d'arrivée",
  ],
  InvalidClockOutBarcode: [
    'This is not your code for clocking out',
    'هذا ليس رمز الانصراف',
    "Ce n'est pas le code de sortie",
  ],
  BreakClockOut: [
    'Your working day is not finished',
    'لم ينته يوم عملك بعد',
    "Votre journée de travail n'est pas terminée",
  ],
  'BreakClockOut.more': ['{0}', '{0}', '{0}'],
});

/**
 * `checksAreOpen` and `notOnTheRoad` are the two sentences that end up in `BreakClockOut.more`,
 * which is why both also speak of the supervisor.
 */
export default texts({
  clockIn: ['Clock in', 'تسجيل الحضور', "Pointer l'arrivée"],
  clockOut: ['Clock out', 'تسجيل الانصراف', 'Pointer la sortie'],
  code: ['Your code', 'رمزك', 'Votre code'],
  checksAreOpen: [
    'Checks from before the field are still open. You can finish them, or a supervisor lets you go.',
    'ما زالت فحوص ما قبل النزول للميدان مفتوحة. يمكنك إنهاؤها، أو يسمح لك مشرف بالانصراف.',
    "Des contrôles d'avant le terrain sont encore ouverts. Terminez-les, ou un superviseur vous laisse partir.",
  ],
  notOnTheRoad: [
    'Work in the field is planned today, and your journey has not begun. A supervisor can let you go.',
    'لديك اليوم عمل ميداني مخطط ولم تبدأ رحلتك. يمكن لمشرف أن يسمح لك بالانصراف.',
    "Du travail sur le terrain est prévu aujourd'hui, et votre tournée n'a pas commencé. Un superviseur peut vous laisser partir.",
  ],
});
