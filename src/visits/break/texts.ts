/** What the break says. */
import { messages, texts } from '../../base/translations.ts';

// The controller names these messages by key, in refuse, refuseField, showMessage and
// showConfirmMessage, so a key changes only together with its callers and the tests, odd spellings
// such as EndBreakFist included. The endings ".yes" and ".no" word the two answers to a question,
// and ".more" adds an explanation to a message. StartBreakManually and EndBreakManually go with
// the request for an approval, when a code is typed where barcodes are the rule.
messages({
  NotBreakTime: [
    'You cannot take a break now',
    'لا يمكنك أخذ استراحة الآن',
    'Pas de pause possible maintenant',
  ],
  'NotBreakTime.more': [
    'You have one break a day, in the hours that your company allows.',
    'لك استراحة واحدة في اليوم، في الأوقات التي تحددها شركتك.',
    'Vous avez une pause par jour, aux heures prévues par votre entreprise.',
  ],
  InvalidPassword: ['This code is not right', 'هذا الرمز غير صحيح', 'Ce code est incorrect'],
  EndBreakFist: ['End your break first', 'أنهِ استراحتك أولًا', "Terminez d'abord votre pause"],

  StartBreak: ['Start your break?', 'هل تبدأ استراحتك؟', 'Commencer votre pause ?'],
  'StartBreak.yes': ['Start', 'بدء', 'Démarrer'],
  'StartBreak.no': ['Not yet', 'ليس الآن', 'Pas encore'],
  EndBreak: ['End your break?', 'هل تنهي استراحتك؟', 'Terminer votre pause ?'],
  'EndBreak.yes': ['End', 'إنهاء', 'Terminer'],
  'EndBreak.no': ['Not yet', 'ليس الآن', 'Pas encore'],
  StartBreakManually: [
    'Your company wants breaks to be started by barcode',
    'تطلب شركتك بدء الاستراحة بمسح الرمز',
    'Votre entreprise veut que les pauses commencent par un code-barres',
  ],
  EndBreakManually: [
    'Your company wants breaks to be ended by barcode',
    'تطلب شركتك إنهاء الاستراحة بمسح الرمز',
    'Votre entreprise veut que les pauses finissent par un code-barres',
  ],
  StartBreakAdometer: ['What does the odometer say?', 'ما قراءة العداد الآن؟', 'Quel est le kilométrage ?'],
});

/**
 * Captions that the view reads as properties and passes to screen.text. "left" and "exceeded"
 * replace each other above the same figure, depending on exceedBreakTime, and also name the timer
 * and its scale.
 */
export default texts({
  title: ['Break', 'استراحة', 'Pause'],
  length: ['Length', 'المدة', 'Durée'],
  minutes: ['min', 'د', 'min'],
  start: ['Start', 'البداية', 'Début'],
  end: ['Back at', 'العودة', 'Retour'],
  left: ['Time left', 'الوقت المتبقي', 'Temps restant'],
  exceeded: ['Over time', 'تجاوزت الوقت', 'Dépassement'],
  startCode: ['Start code', 'رمز البدء', 'Code de début'],
  endCode: ['End code', 'رمز الإنهاء', 'Code de fin'],
  scan: ['Scan the code', 'مسح الرمز', 'Scanner le code'],
  startBreak: ['Start', 'بدء', 'Démarrer'],
  endBreak: ['End the break', 'إنهاء الاستراحة', 'Terminer la pause'],
});
