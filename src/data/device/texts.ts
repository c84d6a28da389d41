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
  featureNotAllowed: [
    'Your company does not allow this on this device',
    'لا تسمح شركتك بهذا على هذا الجهاز',
    "Votre entreprise n'autorise pas cela sur cet appareil",
  ],
});
