/*
 * Holds the words of the login, each in English, Arabic and French, in that order. Messages are
 * registered under their names as soon as this module is loaded, while the labels and help texts
 * are exported for the view and the screen to pick from.
 */
import { messages, texts } from '../../base/translations.ts';

// An entry with `.more` carries the longer explanation to the message of the same name, so both
// have to be renamed together.
messages({
  SelectUser: ['Choose your name first', 'اختر اسمك أولًا', "Choisissez d'abord votre nom"],
  InsertPassword: ['Enter your password', 'أدخل كلمة المرور', 'Saisissez votre mot de passe'],
  InvalidUser: ['This password is not right', 'كلمة المرور غير صحيحة', 'Mot de passe incorrect'],
  'InvalidUser.more': [
    'Try again. If your company gave you a new one, refresh the users first.',
    'حاول مرة أخرى. إذا أعطتك الشركة كلمة مرور جديدة فحدّث قائمة المستخدمين أولًا.',
    "Réessayez. Si votre entreprise vous en a donné un nouveau, actualisez d'abord les utilisateurs.",
  ],
  Logining: ['Signing in', 'جارٍ تسجيل الدخول', 'Connexion'],
});

/**
 * `{0}` is filled in when the text is drawn: `version` gets the build there. Each translation
 * needs the placeholder too.
 */
export default texts({
  language: ['Language', 'اللغة', 'Langue'],
  user: ['User', 'المستخدم', 'Utilisateur'],
  chooseUser: ['Choose your name', 'اختر اسمك', 'Choisissez votre nom'],
  refreshUsers: ['Refresh the users', 'تحديث قائمة المستخدمين', 'Actualiser les utilisateurs'],
  password: ['Password', 'كلمة المرور', 'Mot de passe'],
  showPassword: ['Show password', 'إظهار كلمة المرور', 'Afficher le mot de passe'],
  login: ['Sign in', 'تسجيل الدخول', 'Se connecter'],
  help: ['Help', 'مساعدة', 'Aide'],
  version: ['Version {0}', 'النسخة {0}', 'Version {0}'],

  helpUser: [
    'Choose your name here, then enter your password.',
    'اختر اسمك من هنا ثم أدخل كلمة المرور.',
    'Choisissez ici votre nom, puis saisissez votre mot de passe.',
  ],
  helpRefresh: [
    'Is your name missing, or your password new? This gets them from your company.',
    'اسمك غير موجود أو كلمة مرورك جديدة؟ هذا الزر يجلبهما من شركتك.',
    'Votre nom manque, ou votre mot de passe est nouveau ? Ce bouton les demande à votre entreprise.',
  ],
});
