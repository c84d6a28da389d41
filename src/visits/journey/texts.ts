/** What several steps of a journey say alike: its start and end, visits and breaks. */
import { messages, texts } from '../../base/translations.ts';

// Importing this module is enough to make the messages known, which is why the journey rules
// import it without taking anything from it. Code refers to them by key, so a renamed key must
// change there too. The ".more" entry adds the advice, and {0} takes the first of the objection's
// `params`: at 130.6 m from the customer it reads 131. For the odometer it is the lowest reading
// allowed, which is 0 where no previous one exists.
messages({
  MustDoEODSynch: [
    'End your last day first',
    'أنهِ يومك السابق أولًا',
    "Finissez d'abord votre dernière journée",
  ],
  'MustDoEODSynch.more': [
    'End the journey and start the end-of-day synchronisation from the menu.',
    'أنهِ الرحلة وابدأ مزامنة نهاية اليوم من القائمة.',
    'Terminez la tournée et lancez la synchronisation de fin de journée depuis le menu.',
  ],

  notAtBranch: ['You are not at your branch', 'لست في فرعك', "Vous n'êtes pas à votre agence"],
  'notAtBranch.more': ['Start the journey there.', 'ابدأ الرحلة من هناك.', 'Commencez la tournée là-bas.'],
  tooFarFromCustomer: [
    'You are too far from the customer',
    'أنت بعيد جدًا عن العميل',
    'Vous êtes trop loin du client',
  ],
  'tooFarFromCustomer.more': ['It is {0} m from here.', 'المسافة من هنا {0} م.', "Il est à {0} m d'ici."],

  InvalidOdometerValue: [
    'This odometer reading cannot be right',
    'قراءة العداد غير صحيحة',
    'Kilométrage incorrect',
  ],
  'InvalidOdometerValue.more': [
    'The last one was {0} km. Read it once more; if it is right, call your supervisor.',
    'القراءة السابقة {0} كم. تحقق من العداد، وإن كانت قراءتك صحيحة فاتصل بمشرفك.',
    "Le dernier était de {0} km. Vérifiez le compteur ; s'il est juste, appelez votre superviseur.",
  ],
});

/**
 * Labels of the odometer field; `kilometres` is the unit of both the typed and the last reading.
 */
export default texts({
  speedMeter: ['Odometer reading', 'قراءة العداد', 'Kilométrage'],
  previousSpeedMeter: ['Last reading', 'القراءة السابقة', 'Dernier relevé'],
  kilometres: ['km', 'كم', 'km'],
});
