/*
 * Importing this module hands its texts to messages, among them labels for how long ago something
 * was; each key lists them as English, Arabic, French.
 */
import { messages } from '../../base/translations.ts';

messages({
  unlimited: ['Unlimited', 'غير محدود', 'Illimité'],

  /** With one of the following, or a date. */
  lastSync: ['Last synchronised: {0}', 'آخر مزامنة: {0}', 'Dernière synchro : {0}'],
  PleaseRefresh: ['Please refresh', 'يرجى التحديث', 'Veuillez actualiser'],
  nowTimeStamp: ['Just now', 'الآن', "À l'instant"],
  todayTimeStamp: ['Today', 'اليوم', "Aujourd'hui"],
  yesterdayTimeStamp: ['Yesterday', 'أمس', 'Hier'],
  thisWeekTimeStamp: ['This week', 'هذا الأسبوع', 'Cette semaine'],
});
