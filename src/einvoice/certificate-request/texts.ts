/*
 * Holds the words of the certificate page, each in English, Arabic and French, in that order. The
 * default export is used directly by the controller and the view for labels, states and buttons.
 * The messages are registered as the module loads, and are named elsewhere by their keys as plain
 * strings.
 */
import { messages, texts } from '../../base/translations.ts';

/**
 * The view picks between isRegistered and isNotRegistered, whenRenewed and whence, and renew and
 * register by whether a certificate is known. eachLine stands in place of the form until a line of
 * business is chosen. The controller goes by the key of a button and not by its text, so rewording
 * one does not change what is sent.
 */
export default texts({
  title: ['E-invoicing certificate', 'شهادة الفوترة الإلكترونية', 'Certificat fiscal'],
  lineOfBusiness: ['Line of business', 'خط الأعمال', "Branche d'activité"],
  otp: [
    'One-time code of the tax authority',
    'رمز هيئة الضرائب لمرة واحدة',
    "Code unique de l'administration",
  ],
  commonName: ['Name of the device', 'اسم الجهاز', "Nom de l'appareil"],
  solutionName: ['Maker', 'الشركة المصنّعة', 'Fabricant'],
  solutionModel: ['Model', 'الطراز', 'Modèle'],
  serialNumber: ['Serial number', 'الرقم التسلسلي', 'Numéro de série'],
  isRegistered: ['This device is registered', 'هذا الجهاز مسجَّل', 'Cet appareil est inscrit'],
  isNotRegistered: [
    'This device is not registered yet',
    'هذا الجهاز غير مسجَّل بعد',
    "Cet appareil n'est pas encore inscrit",
  ],
  whence: [
    'Ask your office for the code. Then this device can make e-invoices.',
    'اطلب الرمز من مكتبك ليتمكن هذا الجهاز من إصدار الفواتير الإلكترونية.',
    'Demandez le code au bureau. Cet appareil pourra ensuite émettre des factures électroniques.',
  ],
  whenRenewed: [
    'Nothing has to be done until your office gives you a new code.',
    'لا يلزم أي إجراء إلى أن يعطيك مكتبك رمزًا جديدًا.',
    'Rien à faire tant que le bureau ne vous donne pas un nouveau code.',
  ],
  eachLine: [
    'Each line of business has a certificate of its own',
    'لكل خط أعمال شهادة خاصة به',
    "Chaque branche d'activité a son propre certificat",
  ],
  chooseLine: ['Choose a line of business', 'اختر خط الأعمال', "Choisissez une branche d'activité"],
  register: ['Register', 'تسجيل', 'Inscrire'],
  renew: ['Renew', 'تجديد', 'Renouveler'],
});

/**
 * Puts the verb of each language before the name: 'the model', 'الطراز' and 'le modèle' become
 * 'Enter the model', 'أدخل الطراز' and 'Saisissez le modèle'. A name therefore brings its own
 * article. It has to stand above the call of messages, which uses it while the module loads.
 */
const missing = (name: readonly [string, string, string]) =>
  [`Enter ${name[0]}`, `أدخل ${name[1]}`, `Saisissez ${name[2]}`] as const;

// The insert keys are the values of NEEDED in the controller, and the others are returned or shown
// by name, so a key can only be renamed together with its users. The {0} of terminalRefused takes
// the gateway's own words, and stays empty where the gateway gave none.
messages({
  insertOTPCode: missing(['the one-time code', 'الرمز', 'le code unique']),
  insertCommonName: missing(['a name for the device', 'اسم الجهاز', "un nom pour l'appareil"]),
  insertSolutionName: missing(['the maker', 'الشركة المصنّعة', 'le fabricant']),
  insertSolutionModel: missing(['the model', 'الطراز', 'le modèle']),
  insertSolutionSerialNumber: missing(['the serial number', 'الرقم التسلسلي', 'le numéro de série']),
  certificateNotNeeded: [
    'No certificate is needed here',
    'لا حاجة إلى شهادة هنا',
    "Aucun certificat n'est nécessaire ici",
  ],
  successRegistration: [
    'This device can make e-invoices now',
    'يمكن لهذا الجهاز الآن إصدار فواتير إلكترونية',
    'Cet appareil peut émettre des factures électroniques',
  ],
  terminalRefused: [
    'The tax authority has not registered this device\n{0}',
    'لم تسجّل هيئة الضرائب هذا الجهاز\n{0}',
    "L'administration fiscale n'a pas inscrit cet appareil\n{0}",
  ],
  'terminalRefused.more': [
    'Look at the code: it is short-lived, and good for one device.',
    'تحقق من الرمز: فهو صالح لمدة قصيرة ولجهاز واحد.',
    'Vérifiez le code : il est de courte durée et ne sert que pour un appareil.',
  ],
  terminalUnanswered: [
    'The tax authority does not answer',
    'هيئة الضرائب لا تستجيب',
    "L'administration fiscale ne répond pas",
  ],
  'terminalUnanswered.more': [
    'Try again later. Should the code be used up by then, your office has to get a new one.',
    'أعد المحاولة لاحقًا. وإذا انتهت صلاحية الرمز فاطلب رمزًا جديدًا من مكتبك.',
    "Réessayez plus tard. Si le code n'est plus valable, demandez-en un autre au bureau.",
  ],
  'terminalUnanswered.offline': [
    'There is no network. Try again as soon as there is.',
    'لا توجد شبكة. أعد المحاولة عند توفرها.',
    "Il n'y a pas de réseau. Réessayez dès qu'il revient.",
  ],
  certificateWaits: [
    'Your company does not know the new certificate yet',
    'لم تصل الشهادة الجديدة إلى شركتك بعد',
    'Votre entreprise ne connaît pas encore le nouveau certificat',
  ],
  'certificateWaits.more': [
    'It is kept here. Open this page again when there is a network; no new code is needed.',
    'الشهادة محفوظة هنا. افتح هذه الصفحة مرة أخرى عند توفر الشبكة، ولا حاجة إلى رمز جديد.',
    "Il est conservé ici. Rouvrez cette page quand il y aura du réseau ; aucun nouveau code n'est nécessaire.",
  ],
});
