/*
 * Hands `messages`, on import, two texts about a device clock that was set back, each in English,
 * Arabic and French.
 */
import { messages } from '../../base/translations.ts';

messages({
  InvalidDeviceDate: [
    'The clock of this device was set back',
    'تم إرجاع ساعة هذا الجهاز إلى الوراء',
    "L'horloge de cet appareil a été retardée",
  ],
  'InvalidDeviceDate.more': [
    'Correct the date and time, or use those of the server.',
    'صحّح التاريخ والوقت، أو خذهما من الخادم.',
    "Corrigez la date et l'heure, ou prenez celles du serveur.",
  ],
});
