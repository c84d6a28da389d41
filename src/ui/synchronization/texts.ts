/*
 * Holds the wording of a synchronisation, each text as an array of English, Arabic and French in
 * that order, with `{0}` and `{1}` filled in by position. It comes in two sets. The first is
 * handed to `messages` as soon as the module is loaded and is then asked for by name, which is why
 * tellEnd imports this module for its effect alone. The second is the default export, whose
 * entries are reached as properties.
 */
import { messages, texts } from '../../base/translations.ts';

// A dialog is spread over keys with the same beginning: the bare name is its headline, `.more` the
// explanation, and the other endings its buttons. Renaming one means renaming them together, and
// also the string in the caller. With 3 refused documents tellEnd gets "Refused by the company:
// 3", and a yes there opens the list of them. The `.more` of InvalidConnectionRetryMessage is
// nothing but its parameter, so that whole line comes from the caller.
messages({
  companyRefused: ['Refused by the company: {0}', 'مرفوضة من الشركة: {0}', "Refusés par l'entreprise : {0}"],
  'companyRefused.more': [
    'What it refused is safe on this device. Everything else has arrived.',
    'ما رفضته محفوظ على هذا الجهاز. وصل كل ما عداه.',
    "Ce qu'elle a refusé est en sécurité sur cet appareil. Tout le reste est arrivé.",
  ],
  'companyRefused.yes': ['See why', 'عرض السبب', 'Voir pourquoi'],
  'companyRefused.no': ['Later', 'لاحقًا', 'Plus tard'],

  posCustomerChanged: [
    'Your company has changed the counter customer',
    'غيّرت شركتك عميل نقطة البيع',
    'Votre entreprise a changé le client du comptoir',
  ],
  'posCustomerChanged.more': [
    'Sign in again to sell to the new one.',
    'سجّل الدخول من جديد لتبيع للعميل الجديد.',
    'Reconnectez-vous pour vendre au nouveau.',
  ],
  'posCustomerChanged.yes': ['Sign out', 'خروج', 'Déconnexion'],
  'posCustomerChanged.no': ['Later', 'لاحقًا', 'Plus tard'],

  InvalidConnectionRetryMessage: [
    'Your company wants a synchronisation now, but it did not work',
    'تطلب شركتك المزامنة الآن، لكنها لم تنجح',
    "Votre entreprise demande une synchronisation, mais elle n'a pas abouti",
  ],
  'InvalidConnectionRetryMessage.more': ['{0}', '{0}', '{0}'],
  'InvalidConnectionRetryMessage.button1': ['Skip it', 'تخطٍّ', 'Passer'],
  'InvalidConnectionRetryMessage.button2': ['Try again', 'حاول مرة أخرى', 'Réessayer'],
  MustDoACToViolate: [
    'Skipping a synchronisation needs an approval',
    'تخطي المزامنة يحتاج إلى موافقة',
    'Passer une synchronisation demande une autorisation',
  ],
});

/**
 * The parts up to `dataOfBefore` begin in lower case and have no full stop because `and` joins two
 * of them: `refused` with 2 and `dataOfYesterday` give "your company refused 2 of your documents,
 * and your data are from yesterday". `dataOfToday` and `dataOfBefore` read alike in English but
 * not in Arabic and French, where the first expects an hour and the second a day, so they cannot
 * be merged.
 */
export default texts({
  // One sentence is made of what is sent and how old the data are.
  allSent: [
    'your company has all your documents',
    'استلمت شركتك كل مستنداتك',
    'votre entreprise a tous vos documents',
  ],
  refused: [
    'your company refused {0} of your documents',
    'رفضت شركتك {0} من مستنداتك',
    'votre entreprise a refusé {0} de vos documents',
  ],
  waiting: [
    'your company is waiting for {0} of your documents',
    'تنتظر شركتك {0} من مستنداتك',
    'votre entreprise attend {0} de vos documents',
  ],
  refusedAndWaiting: [
    'your company refused {0} of your documents and is still waiting for {1}',
    'رفضت شركتك {0} من مستنداتك وما زالت تنتظر {1}',
    'votre entreprise a refusé {0} de vos documents et en attend encore {1}',
  ],
  dataOfToday: ['your data are from {0}', 'بياناتك من الساعة {0}', 'vos données datent de {0}'],
  dataOfYesterday: ['your data are from yesterday', 'بياناتك من أمس', "vos données datent d'hier"],
  dataOfBefore: ['your data are from {0}', 'بياناتك من {0}', 'vos données datent du {0}'],
  and: ['{0}, and {1}', '{0}، و{1}', '{0}, et {1}'],

  sendNow: [
    'Synchronise now to send everything.',
    'أجرِ المزامنة الآن لإرسال كل شيء.',
    'Synchronisez maintenant pour tout envoyer.',
  ],
  getNow: [
    'Synchronise now to get those of today.',
    'أجرِ المزامنة الآن لتحصل على بيانات اليوم.',
    'Synchronisez maintenant pour recevoir celles du jour.',
  ],
  nothingToDo: ['There is nothing you have to do.', 'ليس عليك فعل شيء.', "Vous n'avez rien à faire."],
  askCompany: [
    'See why, then correct them or ask your company.',
    'اعرف السبب، ثم صحّحها أو اسأل شركتك.',
    'Regardez pourquoi, puis corrigez-les ou demandez à votre entreprise.',
  ],
  goOnOffline: [
    'You have no network: go on working, and synchronise later.',
    'لا توجد شبكة: تابع عملك وأجرِ المزامنة لاحقًا.',
    'Vous êtes hors réseau : continuez, et synchronisez plus tard.',
  ],

  sendPhotos: ['Send your pictures: {0}', 'إرسال صورك: {0}', 'Envoyer vos photos : {0}'],
  getMedia: [
    'Get pictures of items and customers',
    'جلب صور الأصناف والعملاء',
    'Recevoir les images des articles et des clients',
  ],
  getMediaMore: [
    'Takes longer, and more of your data volume',
    'يستغرق وقتًا أطول ويستهلك بيانات أكثر',
    'Plus long, et consomme plus de données',
  ],
  why: ['What was refused, and why', 'ما الذي رُفض ولماذا', 'Ce qui a été refusé, et pourquoi'],
  start: ['Synchronise', 'مزامنة', 'Synchroniser'],
});
