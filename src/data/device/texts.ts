import { messages } from '../../base/texts.ts';

messages({
  ScanningFailed: [
    'This device cannot scan',
    'لا يمكن لهذا الجهاز المسح',
    'Cet appareil ne peut pas scanner',
  ],
  'ScanningFailed.more': [
    'Type the code instead.',
    'اكتب الرمز بدلًا من ذلك.',
    'Saisissez le code à la place.',
  ],
  TurnOnLocation: ['Location is switched off', 'خدمة الموقع متوقفة', 'La localisation est désactivée'],
  'TurnOnLocation.more': [
    'Switch it on, allow this app to use it, and try again.',
    'شغّلها واسمح لهذا التطبيق باستخدامها، ثم حاول مرة أخرى.',
    "Activez-la, autorisez cette application à s'en servir, puis réessayez.",
  ],
  NotSupported: [
    'This device cannot do that',
    'لا يمكن لهذا الجهاز القيام بذلك',
    'Cet appareil ne peut pas le faire',
  ],
  featureNotAllowed: [
    'Your company does not allow this on this device',
    'لا تسمح شركتك بهذا على هذا الجهاز',
    "Votre entreprise n'autorise pas cela sur cet appareil",
  ],
});
