/*
 * Words of the dialog that opens a working day, and the messages it shows when it asks, refuses or
 * is done. The labels are exported for the view. The messages are registered on import and found
 * by key, so a key must stay as the controller spells it.
 */
import { messages, texts } from '../../base/translations.ts';

export default texts({
  title: ['Open the working day', 'فتح يوم العمل', 'Ouvrir la journée'],
  balance: ['You begin with', 'تبدأ بمبلغ', 'Vous commencez avec'],
  start: ['Open the day', 'فتح اليوم', 'Ouvrir la journée'],
});

// A key with .more, .yes or .no belongs to the message before the dot: a further line, or the
// words on its buttons. In closedOpenDay {0} is the start of the working time and {1} its end, the
// order in which the controller passes them.
messages({
  workingDayAlreadyOpened: [
    "Today's working day is open already",
    'يوم العمل مفتوح بالفعل',
    'La journée est déjà ouverte',
  ],
  closedOpenDay: [
    'The day can be opened between {0} and {1}',
    'يمكن فتح اليوم بين {0} و{1}',
    "La journée s'ouvre entre {0} et {1}",
  ],
  workingdateTime: [
    'Open a working day now?',
    'هل تريد فتح يوم عمل الآن؟',
    'Ouvrir une journée maintenant ?',
  ],
  'workingdateTime.more': ['It is {0}.', 'الوقت الآن {0}.', 'Il est {0}.'],
  OPENORCLOSED: ['A supervisor has to allow it', 'يلزم إذن من المشرف', "Il faut l'accord d'un superviseur"],
  confirmWD: ['Begin the day with {0}?', 'هل تبدأ اليوم بمبلغ {0}؟', 'Commencer la journée avec {0} ?'],
  'confirmWD.more': [
    'So much you should have in hand now. It is counted when you close the day.',
    'هذا ما يجب أن يكون بحوزتك الآن، ويُعدّ عند إغلاق اليوم.',
    'Vous devez avoir ce montant en main. Il est compté à la fermeture.',
  ],
  'confirmWD.yes': ['Open the day', 'فتح اليوم', 'Ouvrir la journée'],
  'confirmWD.no': ['Back', 'رجوع', 'Revenir'],
  workingDayIsOpen: ['The working day is open', 'تم فتح يوم العمل', 'La journée est ouverte'],
});
