/*
 * Holds the words of the first run in English, Arabic and French. The view takes an entry by its
 * name and lets the controller turn it into the chosen language, so the view itself holds no
 * wording. What exactly failed is not said here, because a failed step brings the key of its own
 * message.
 */
import { texts } from '../../base/translations.ts';

/**
 * The place in an entry tells the language, so the order must be the same throughout: with Arabic
 * chosen, start gives its second text, «ابدأ». The texts start, stayInTab, tryAgain and goOn are
 * four labels for one action and can be reworded apart from each other. The text nothingLost
 * appears only when a failure has no advice of its own. Setup.test.ts looks for “Copied”, “Add to
 * Home Screen” and the Arabic tryAgain word for word, so new wording there must be followed in the
 * test.
 */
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

  toHomeScreen: [
    'First put the app on your home screen',
    'أضف التطبيق أولًا إلى الشاشة الرئيسية',
    "Ajoutez d'abord l'application à l'écran d'accueil",
  ],
  forgetsSoon: [
    'This browser deletes what was not opened for a week, also work that was not sent. On the home screen your data stays.',
    'يحذف هذا المتصفح ما لم يُفتح منذ أسبوع، حتى العمل الذي لم يُرسل. على الشاشة الرئيسية تبقى بياناتك.',
    "Ce navigateur efface ce qui n'a pas été ouvert depuis une semaine, même le travail non envoyé. Sur l'écran d'accueil, vos données restent.",
  ],
  tapShare: [
    'Tap “Share” in the browser',
    'اضغط «مشاركة» في المتصفح',
    'Touchez « Partager » dans le navigateur',
  ],
  addToHomeScreen: [
    'Choose “Add to Home Screen”',
    'اختر «إضافة إلى الشاشة الرئيسية»',
    "Choisissez « Sur l'écran d'accueil »",
  ],
  startThere: [
    'Open the app there, and get started',
    'افتح التطبيق من هناك وابدأ',
    "Ouvrez l'application là-bas, et commencez",
  ],
  stayInTab: ['Go on in the browser', 'متابعة في المتصفح', 'Continuer dans le navigateur'],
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
