/*
 * Holds the wording of the settings in English, Arabic and French. The default export is used by
 * property: the view, the controller, the test page and the screen's declaration pick their
 * entries from it. The messages below go another way: they are registered when this module loads,
 * and are then shown by name.
 */
import { messages, texts } from '../../base/translations.ts';

/**
 * The order of the languages is the same in each entry and must stay so, as nothing else marks
 * which is which. `{0}` has to stand in all three translations: `version` gets the version number
 * there, `seconds` the waiting time, so that 30 reads "30 s".
 */
export default texts({
  title: ['Settings', 'الإعدادات', 'Réglages'],

  printer: ['Printer', 'الطابعة', 'Imprimante'],
  noPrinter: ['None from your company yet', 'لم تحدد شركتك طابعة بعد', "Aucune fournie par l'entreprise"],
  testPrint: ['Test print', 'طباعة تجريبية', 'Page de test'],
  findPrinter: ['Find it by Bluetooth', 'البحث عنها عبر البلوتوث', 'La trouver en Bluetooth'],
  password: ['Change password', 'تغيير كلمة المرور', 'Changer de mot de passe'],
  version: ['Version {0}', 'النسخة {0}', 'Version {0}'],
  look: ['Look for a newer one', 'البحث عن نسخة أحدث', 'Chercher une mise à jour'],
  fetching: [
    'A new version is on its way. Go on working.',
    'نسخة جديدة في الطريق. تابع عملك.',
    'Une nouvelle version arrive. Continuez à travailler.',
  ],

  device: ['This device', 'هذا الجهاز', 'Cet appareil'],
  deviceNumber: [
    'Copy its number for your company',
    'نسخ رقم الجهاز لإرساله إلى شركتك',
    "Copier son numéro pour l'entreprise",
  ],
  copied: ['Copied', 'تم النسخ', 'Copié'],
  model: ['Model', 'الطراز', 'Modèle'],
  platform: ['System', 'النظام', 'Système'],
  build: ['Build', 'رقم الإصدار', 'Numéro de build'],
  update: ['Update', 'التحديث', 'Mise à jour'],
  shell: ['Native part', 'الجزء الأصلي', 'Partie native'],

  aboutPrinter: ['About the printer', 'عن الطابعة', "À propos de l'imprimante"],
  printerClass: ['Kind', 'النوع', 'Type'],
  address: ['Bluetooth address', 'عنوان البلوتوث', 'Adresse Bluetooth'],
  pinCode: ['PIN for pairing', 'رمز الاقتران', "Code d'association"],
  serial: ['Serial number', 'الرقم التسلسلي', 'Numéro de série'],
  resolution: ['Dots per inch', 'نقطة في البوصة', 'Points par pouce'],

  more: ['More', 'المزيد', 'Plus'],
  user: ['Signed in', 'المستخدم الحالي', 'Connecté'],
  owner: ['Belongs to', 'الجهاز باسم', 'Attribué à'],
  patience: ['Waits for the company', 'مدة انتظار الشركة', "Attente de l'entreprise"],
  seconds: ['{0} s', '{0} ث', '{0} s'],

  helpLanguage: [
    'The whole app changes its language at once.',
    'يتغير لغة التطبيق كله فورًا.',
    "Toute l'application change de langue aussitôt.",
  ],
  helpTest: [
    'Try your printer here before you stand in front of a customer.',
    'جرّب طابعتك هنا قبل أن تقف أمام العميل.',
    "Essayez l'imprimante ici avant d'être devant un client.",
  ],
});

// `SettingController` passes these names as plain strings, `savingPassword` to `busy` while the
// password is stored and the others to `showMessage`. The tests compare the names too, so a
// renamed one has to change in all these places.
messages({
  versionIsCurrent: ['You have the newest version', 'لديك أحدث نسخة', 'Vous avez la dernière version'],
  savingPassword: ['One moment', 'لحظة من فضلك', 'Un instant'],
  passwordChanged: ['Your password is changed', 'تم تغيير كلمة المرور', 'Votre mot de passe est changé'],
  'passwordChanged.more': [
    'Use it from the next sign-in on.',
    'استخدمها ابتداءً من تسجيل الدخول القادم.',
    'Utilisez-le dès la prochaine connexion.',
  ],
});
