/*
 * Holds the wording of the menu and of signing out in English, Arabic and French, always in that
 * order. The first table is registered through the call of `messages`, whose result is not kept:
 * loading the module is what makes its keys known, and callers such as `signOut` then pass a key
 * as a plain string. The other two tables are exported, so their users import them and read the
 * entries from the object.
 */
import { messages, texts } from '../../base/translations.ts';

// A key may have companions: `.more` explains the message further, `.yes` and `.no` caption the
// keys of a question. They are tied to it by the spelling alone, so a renamed key must be changed
// in its companions and in the strings of its callers too. Placeholders are numbered from 0 and
// have to be present in each language. `deliveriesWait` picks its form by the number: 1 gives "1
// delivery still waits for this customer", 3 gives "3 deliveries still wait for this customer".
// Arabic lists four forms where English and French need two.
messages({
  lockedOperation: ['“{0}” comes first', 'يجب إنجاز «{0}» أولًا', "Terminez d'abord « {0} »"],
  disabledOperation: [
    'Your company has switched this off',
    'أوقفت شركتك هذه العملية',
    'Votre entreprise a désactivé cette opération',
  ],
  'disabledOperation.more': [
    'Ask your supervisor if you need it.',
    'اسأل مشرفك إذا كنت تحتاج إليها.',
    'Adressez-vous à votre superviseur si vous en avez besoin.',
  ],
  OperationNotAllowedForNewCustomers: [
    'Leave this new customer first',
    'أنهِ زيارة هذا العميل الجديد أولًا',
    "Quittez d'abord ce nouveau client",
  ],
  'OperationNotAllowedForNewCustomers.more': [
    'The company has not confirmed the customer yet, so nothing can be synchronised during the visit.',
    'لم تؤكد الشركة هذا العميل بعد، لذلك لا يمكن إجراء المزامنة أثناء الزيارة.',
    "L'entreprise n'a pas encore confirmé ce client : la synchronisation est impossible pendant la visite.",
  ],
  ExitCustomer: ['Leave the customer?', 'هل تريد إنهاء زيارة العميل؟', 'Quitter le client ?'],
  'ExitCustomer.yes': ['Leave', 'إنهاء الزيارة', 'Quitter'],
  'ExitCustomer.no': ['Stay', 'البقاء', 'Rester'],
  deliveriesWait: [
    '{0|# delivery still waits|# deliveries still wait} for this customer',
    'لهذا العميل {0|تسليم واحد|تسليمان|# تسليمات|# تسليمًا} بالانتظار',
    'Il reste {0|# livraison|# livraisons} à faire chez ce client',
  ],
  ExitWithoutRedemption: [
    'Leave without redeeming the coupons?',
    'هل تريد المغادرة دون استبدال القسائم؟',
    'Partir sans échanger les coupons ?',
  ],
  'ExitWithoutRedemption.more': [
    'Technicians of this customer have coupons that wait for their goods.',
    'لدى فنيي هذا العميل قسائم بانتظار بضائعها.',
    'Des techniciens de ce client ont des coupons qui attendent leurs articles.',
  ],
  'ExitWithoutRedemption.yes': ['Leave', 'إنهاء الزيارة', 'Quitter'],
  'ExitWithoutRedemption.no': ['Stay', 'البقاء', 'Rester'],
  closeAllOpenedScreens: [
    'Sign out and close the open screens?',
    'تسجيل الخروج وإغلاق الشاشات المفتوحة؟',
    'Se déconnecter et fermer les écrans ouverts ?',
  ],
  'closeAllOpenedScreens.more': [
    'What has not been saved in them is lost.',
    'سيُفقد ما لم يُحفظ فيها.',
    "Ce qui n'y est pas enregistré sera perdu.",
  ],
  'closeAllOpenedScreens.yes': ['Sign out', 'خروج', 'Déconnexion'],
  'closeAllOpenedScreens.no': ['Stay', 'البقاء', 'Rester'],
  SignOutFromLevel3: [
    'Leave the customer before you sign out',
    'أنهِ زيارة العميل قبل تسجيل الخروج',
    'Quittez le client avant de vous déconnecter',
  ],
  CantStartBreakFromCustomerlevel: [
    'Leave the customer before your break',
    'أنهِ زيارة العميل قبل بدء الاستراحة',
    'Quittez le client avant votre pause',
  ],
  NotAllowOpenOutstandingScreen: [
    'Open invoices are collected by the collection plan',
    'تُحصَّل الفواتير المستحقة من خلال خطة التحصيل',
    "Les factures ouvertes sont encaissées selon le plan d'encaissement",
  ],
  Logout: ['Signing out', 'جارٍ تسجيل الخروج', 'Déconnexion'],

  company: ['Company', 'الشركة', 'Entreprise'],
  traveling: ['On the road', 'على الطريق', 'En route'],
  customer: ['Customer', 'العميل', 'Client'],
});

/**
 * Captions of the menu itself, kept apart from the messages above because they are reached through
 * the import and not by a string key. Placeholders are filled by position: `doneOf` with 2 and 5
 * reads "2 of 5 done" in English, so the count done must be passed before the total. A translation
 * may move a placeholder within its sentence, but not renumber it.
 */
export default texts({
  operations: ['Operations', 'العمليات', 'Opérations'],
  closeMenu: ['Close menu', 'إغلاق القائمة', 'Fermer le menu'],

  menu: ['Main', 'الرئيسية', 'Principal'],
  extra: ['More', 'المزيد', 'Autres'],
  setting: ['Settings', 'الإعدادات', 'Réglages'],
  nothingHere: ['Nothing here yet', 'لا يوجد شيء هنا بعد', 'Rien ici pour le moment'],

  BreakTime: ['Take a break', 'استراحة', 'Pause'],
  logoutButton: ['Sign out', 'خروج', 'Déconnexion'],

  doneOf: ['{0} of {1} done', 'تم {0} من {1}', '{0} sur {1} faits'],
  countNew: ['{0} new', '{0} جديدة', '{0} à lire'],
  done: ['Done', 'تم', 'Terminé'],
  notCompleted: ['Not finished', 'غير مكتمل', 'Inachevé'],
  open: ['Open', 'مفتوح', 'Ouvert'],
  opensAfter: ['Opens after “{0}”', 'يفتح بعد «{0}»', 'Disponible après « {0} »'],
  switchedOff: ['Switched off by your company', 'أوقفته شركتك', 'Désactivé par votre entreprise'],
  emptyFolder: ['Empty', 'فارغ', 'Vide'],
});

/** Names of the entries that the app adds to the company's own. */
export const entryTexts = texts({
  aboutButton: ['About this app', 'حول التطبيق', "À propos de l'application"],
  settingButton: ['Settings', 'الإعدادات', 'Réglages'],
  SynchronizationMsg: ['Synchronise', 'مزامنة', 'Synchroniser'],
  SynchronizationFullMsg: [
    'Synchronise with the company',
    'مزامنة مع الشركة',
    "Synchroniser avec l'entreprise",
  ],
});
