import { texts } from '../../base/translations.ts';

export default texts({
  welcome: ['Welcome', 'أهلًا بك', 'Bienvenue'],
  intro: [
    'Everything for your day, with or without a network.',
    'كل ما تحتاجه ليومك، بالإنترنت أو بدونه.',
    'Tout pour votre journée, avec ou sans réseau.',
  ],
  introMore: [
    "First, your company's customers, items and prices are fetched. This is needed once.",
    'نحمّل أولًا عملاء شركتك وأصنافها وأسعارها، مرة واحدة فقط.',
    "L'application charge d'abord les clients, les articles et les prix de votre entreprise. Une seule fois suffit.",
  ],
  start: ['Get started', 'ابدأ', 'Commencer'],

  working: ['Getting your day ready', 'نجهّز لك يومك', 'Préparation de votre journée'],
  keepOpen: [
    'Keep the app open until it is done.',
    'أبقِ التطبيق مفتوحًا حتى ينتهي.',
    "Gardez l'application ouverte jusqu'à la fin.",
  ],

  failed: ['The data did not arrive', 'لم يكتمل التحميل', "Le chargement n'a pas abouti"],
  nothingLost: [
    'Nothing is lost. Try again when you are ready.',
    'لم يُفقد شيء. حاول مرة أخرى عندما تكون مستعدًا.',
    "Rien n'est perdu. Réessayez quand vous voulez.",
  ],
  tryAgain: ['Try again', 'حاول مرة أخرى', 'Réessayer'],

  notAssigned: [
    'One step is left for your company',
    'بقيت خطوة واحدة لدى شركتك',
    'Il reste une étape côté entreprise',
  ],
  tellNumber: [
    'Give them the number of this device. Once it is assigned to you, go on here.',
    'أعطها رقم هذا الجهاز. بعد تخصيصه لك، تابع من هنا.',
    "Donnez-lui le numéro de cet appareil. Dès qu'il vous est attribué, continuez ici.",
  ],
  deviceNumber: ['Device number', 'رقم الجهاز', "Numéro de l'appareil"],
  copyNumber: ['Copy the number', 'نسخ الرقم', 'Copier le numéro'],
  copied: ['Copied', 'تم النسخ', 'Copié'],
  goOn: ['Go on', 'متابعة', 'Continuer'],
});
