import { texts } from '../../base/texts.ts';

export default texts({
  welcome: ['Welcome', 'أهلًا بك', 'Bienvenue'],
  intro: [
    'Everything for your day, with or without a network.',
    'كل ما تحتاجه ليومك، مع الشبكة أو بدونها.',
    'Tout pour votre journée, avec ou sans réseau.',
  ],
  introMore: [
    'First, your company’s customers, items and prices are fetched. This is needed once.',
    'في البداية يتم جلب عملاء شركتك وأصنافها وأسعارها، وهذا مطلوب مرة واحدة فقط.',
    "D'abord, les clients, les articles et les prix de votre société sont chargés. C'est nécessaire une seule fois.",
  ],
  start: ['Get started', 'ابدأ', 'Commencer'],

  working: ['Getting your day ready', 'نجهّز لك يومك', 'Préparation de votre journée'],
  keepOpen: [
    'Keep the app open until it is done.',
    'أبقِ التطبيق مفتوحًا حتى ينتهي.',
    "Gardez l'application ouverte jusqu'à la fin.",
  ],

  failed: ['That did not work yet', 'لم ينجح ذلك بعد', "Cela n'a pas encore marché"],
  nothingLost: [
    'Nothing is lost. Try again when you are ready.',
    'لم يُفقد شيء. حاول مرة أخرى عندما تكون مستعدًا.',
    "Rien n'est perdu. Réessayez quand vous voulez.",
  ],
  tryAgain: ['Try again', 'حاول مرة أخرى', 'Réessayer'],

  notAssigned: [
    'One step is left for your company',
    'بقيت خطوة واحدة على شركتك',
    'Il reste une étape à votre société',
  ],
  tellNumber: [
    'Give them the number of this device. Once it is assigned to you, go on here.',
    'أعطهم رقم هذا الجهاز. بعد تخصيصه لك، تابع من هنا.',
    "Donnez-leur le numéro de cet appareil. Dès qu'il vous est attribué, continuez ici.",
  ],
  deviceNumber: ['Device number', 'رقم الجهاز', "Numéro de l'appareil"],
  copyNumber: ['Copy the number', 'نسخ الرقم', 'Copier le numéro'],
  copied: ['Copied', 'تم النسخ', 'Copié'],
  goOn: ['Go on', 'متابعة', 'Continuer'],
});
