/** What the end of a journey says. */
import { messages, texts } from '../../base/translations.ts';

// The keys are the codes that the controller and its checks pass on, so a key changed here must
// change there too, including `EndJourny`, which is spelled as `core.busy` receives it. A key
// ending in `.more` holds the advice that belongs to the message of the same name, as
// `visitStillOpen.more` does to `visitStillOpen`.
messages({
  EndJourny: ['Ending the journey', 'جارٍ إنهاء الرحلة', 'Fin de la tournée'],

  noJourneyToEnd: ['No journey is running', 'لا توجد رحلة جارية', "Aucune tournée n'est en cours"],
  visitStillOpen: ['A visit is still open', 'لا تزال هناك زيارة مفتوحة', 'Une visite est encore ouverte'],
  'visitStillOpen.more': [
    'Leave the customer first.',
    'أنهِ زيارة العميل أولًا.',
    "Quittez d'abord le client.",
  ],

  InvalidEndJourneyCode: ['The end code is not right', 'رمز الإنهاء غير صحيح', 'Code de fin incorrect'],
  'InvalidEndJourneyCode.more': [
    'Type it again, or ask your supervisor for it.',
    'أعد إدخاله أو اطلبه من مشرفك.',
    'Saisissez-le à nouveau ou demandez-le à votre superviseur.',
  ],
  InvalidReplenishmentCode: [
    'The replenishment code is not right',
    'رمز إعادة التعبئة غير صحيح',
    'Code de réapprovisionnement incorrect',
  ],
  'InvalidReplenishmentCode.more': [
    'Journeys that end to fill up the van have a code of their own.',
    'للرحلة التي تنتهي لإعادة تعبئة الشاحنة رمز خاص بها.',
    'Les tournées qui finissent pour recharger le véhicule ont leur propre code.',
  ],
  ReplenishmentIsNotAllowed: [
    'You may not end the journey to fill up the van',
    'لا يُسمح لك بإنهاء الرحلة لإعادة تعبئة الشاحنة',
    'Vous ne pouvez pas finir la tournée pour recharger le véhicule',
  ],
});

/**
 * Wording of the dialog itself, taken by name in the view, while `title` goes to the title bar.
 * `endCode` and `replenishmentCode` caption the same field: the second replaces the first while
 * `replenishment` is ticked.
 */
export default texts({
  title: ['End the journey', 'إنهاء الرحلة', 'Terminer la tournée'],
  visited: ['Customers visited', 'العملاء الذين تمت زيارتهم', 'Clients visités'],
  notVisited: ['Not visited', 'لم تتم زيارتهم', 'Non visités'],
  endCode: ['End code', 'رمز الإنهاء', 'Code de fin'],
  replenishmentCode: ['Replenishment code', 'رمز إعادة التعبئة', 'Code de réapprovisionnement'],
  replenishment: [
    'I only fill up the van, then go on',
    'سأعيد تعبئة الشاحنة ثم أتابع',
    'Je recharge le véhicule, puis je repars',
  ],
  end: ['End', 'إنهاء', 'Terminer'],
});
