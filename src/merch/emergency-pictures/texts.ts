/*
 * Holds the wording of the urgent pictures in English, Arabic and French, in that order in each
 * array. The labels are exported and read as properties, while `messages` runs for its effect when
 * the module loads. English and French carry a singular and a plural form of the count; Arabic has
 * one form for any number.
 */
import { messages, texts } from '../../base/translations.ts';

export default texts({
  title: ['Urgent pictures', 'صور عاجلة', 'Photos urgentes'],
  toSend: ['To send', 'للإرسال', 'À envoyer'],
  sent: ['Sent', 'المُرسلة', 'Envoyées'],
  sendNow: ['Send now', 'إرسال الآن', 'Envoyer'],
});

messages({
  PleaseSelectImageFirst: [
    'Mark the pictures to send',
    'علّم الصور المراد إرسالها',
    'Cochez les photos à envoyer',
  ],
  SendEmergencyImage: [
    'Send {0|1 picture|# pictures} to the company now?',
    'إرسال {0} من الصور إلى الشركة الآن؟',
    "Envoyer {0|1 photo|# photos} à l'entreprise maintenant ?",
  ],
  'SendEmergencyImage.yes': ['Send', 'إرسال', 'Envoyer'],
  'SendEmergencyImage.no': ['Later', 'لاحقًا', 'Plus tard'],
  sendingEmergencyImagesuccessfully: [
    '{0|1 picture|# pictures} sent',
    'تم إرسال {0} من الصور',
    '{0|1 photo envoyée|# photos envoyées}',
  ],
});
