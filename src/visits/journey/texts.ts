/** What the start of a journey, its end and breaks say alike. */
import { messages, texts } from '../../base/translations.ts';

messages({
  MustDoEODSynch: [
    'Close your last day first',
    'أقفل يومك السابق أولًا',
    "Clôturez d'abord votre dernière journée",
  ],
  'MustDoEODSynch.more': [
    'End the journey and start the end-of-day synchronisation from the menu.',
    'أنهِ الرحلة وابدأ مزامنة نهاية اليوم من القائمة.',
    'Terminez la tournée et lancez la synchronisation de fin de journée depuis le menu.',
  ],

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

export default texts({
  speedMeter: ['Odometer reading', 'قراءة العداد', 'Kilométrage'],
  previousSpeedMeter: ['Last reading', 'القراءة السابقة', 'Dernier relevé'],
  kilometres: ['km', 'كم', 'km'],
});
