/** What keeps work back that wants an open working day. */
import { messages } from '../../../base/translations.ts';

// Four different states hold work back: not clocked in, today already closed, an earlier day still
// open, or no day open. Each has its own key because the way out differs. The .more texts name
// that next step; DoClockIn has none, since its headline already says what to do.
messages({
  DoClockIn: ['Clock in first', 'سجّل حضورك أولًا', "Pointez d'abord votre arrivée"],
  closedWorkingDay: [
    "Today's working day is closed",
    'تم إغلاق يوم العمل لهذا اليوم',
    "La journée d'aujourd'hui est fermée",
  ],
  'closedWorkingDay.more': [
    'You can go on tomorrow.',
    'يمكنك المتابعة غدًا.',
    'Vous pourrez continuer demain.',
  ],
  closeOpenDays: [
    'An earlier working day is still open',
    'ما زال يوم عمل سابق مفتوحًا',
    'Une journée précédente est encore ouverte',
  ],
  'closeOpenDays.more': [
    'Count the money and close it first.',
    'عُدّ النقد وأغلقه أولًا.',
    "Comptez l'argent et fermez-la d'abord.",
  ],
  openWorkingDay: ['No working day is open', 'لا يوجد يوم عمل مفتوح', "Aucune journée n'est ouverte"],
  'openWorkingDay.more': [
    'Open one in the menu first.',
    'افتح يوم عمل من القائمة أولًا.',
    "Ouvrez-en une d'abord dans le menu.",
  ],
});
