import { messages, texts } from '../../base/translations.ts';

export default texts({
  title: ['Scan a code', 'مسح رمز', 'Scanner un code'],
  code: ['Or type the code', 'أو اكتب الرمز', 'Ou saisissez le code'],
  use: ['Use this code', 'استخدم هذا الرمز', 'Utiliser ce code'],
  typeInstead: [
    'Allow this app to use it, or type the code.',
    'اسمح للتطبيق باستخدامها، أو اكتب الرمز.',
    "Autorisez l'application à s'en servir, ou saisissez le code.",
  ],
});

messages({
  ScanningFailed: ['The code cannot be scanned', 'تعذّر مسح الرمز', 'Le code ne peut pas être scanné'],
  'ScanningFailed.more': [
    'Type the code instead.',
    'اكتب الرمز بدلًا من ذلك.',
    'Saisissez le code à la place.',
  ],
});
