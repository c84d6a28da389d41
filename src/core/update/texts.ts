/*
 * Words the update of the app in English, Arabic and French, in that order in every entry. The
 * default export holds short labels for code that imports them, while the longer wordings are
 * handed to `messages` as this module loads and are then found by key. The update roads pass such
 * keys as plain strings to `setMask`, `busy` and `failedBy`, so a key renamed here must be renamed
 * there too.
 */
import { messages, texts } from '../../base/translations.ts';

export default texts({
  ready: ['New version ready', 'نسخة جديدة جاهزة', 'Nouvelle version prête'],
  restart: ['Restart', 'إعادة التشغيل', 'Redémarrer'],
});

// By plugin the masks run CurrentVersion, DownloadVersion, DownloadingVersion, ExtractVersion,
// ConfirmVersion; a desktop host goes from CurrentVersion through DownloadingVersion to
// updateVersion. `{0}` takes the first value passed with the key, so 42 reads "Getting the new
// version: 42%", and each language needs the placeholder. The entries built at the end give three
// failures one shared explanation under their key plus `.more`, such as `updateFailed.more`; a
// further failure joins by adding its key to that list.
messages({
  restartNow: [
    'Restart with the new version?',
    'إعادة التشغيل بالنسخة الجديدة؟',
    'Redémarrer avec la nouvelle version ?',
  ],
  'restartNow.more': [
    'It takes a moment, then you sign in again. Finish what you are entering first.',
    'يستغرق ذلك لحظات ثم تسجّل الدخول من جديد. أكمل أولًا ما تُدخله الآن.',
    "Cela prend un instant, puis vous vous reconnectez. Terminez d'abord votre saisie en cours.",
  ],
  'restartNow.yes': ['Restart', 'إعادة التشغيل', 'Redémarrer'],
  'restartNow.no': ['Later', 'لاحقًا', 'Plus tard'],

  // While it is looked for and fetched.
  CurrentVersion: [
    'Looking for a new version',
    'جارٍ البحث عن نسخة جديدة',
    "Recherche d'une nouvelle version",
  ],
  DownloadVersion: [
    'A new version was found',
    'تم العثور على نسخة جديدة',
    'Une nouvelle version est disponible',
  ],
  DownloadingVersion: [
    'Getting the new version: {0}%',
    'جارٍ تنزيل النسخة الجديدة: {0}%',
    'Téléchargement de la nouvelle version : {0} %',
  ],
  ExtractVersion: [
    'Unpacking the new version',
    'جارٍ فك النسخة الجديدة',
    'Décompression de la nouvelle version',
  ],
  ConfirmVersion: [
    'Installing the new version',
    'جارٍ تثبيت النسخة الجديدة',
    'Installation de la nouvelle version',
  ],
  updateVersion: [
    'Installing the new version',
    'جارٍ تثبيت النسخة الجديدة',
    'Installation de la nouvelle version',
  ],
  UpdateApplication: [
    'Looking for a new version',
    'جارٍ البحث عن نسخة جديدة',
    "Recherche d'une nouvelle version",
  ],

  updateNotLooked: [
    'Could not look for a new version',
    'تعذّر البحث عن نسخة جديدة',
    "La recherche d'une nouvelle version a échoué",
  ],
  updateFailed: [
    'The new version could not be installed',
    'تعذّر تثبيت النسخة الجديدة',
    "La nouvelle version n'a pas pu être installée",
  ],
  downloadVersionFailed: [
    'The new version did not arrive',
    'لم تصل النسخة الجديدة',
    "La nouvelle version n'est pas arrivée",
  ],
  ...Object.fromEntries(
    ['updateNotLooked', 'updateFailed', 'downloadVersionFailed'].map((key) => [
      `${key}.more`,
      [
        'Go on with the one you have. The next synchronisation tries again.',
        'تابع بالنسخة الحالية. ستحاول المزامنة التالية مرة أخرى.',
        'Continuez avec celle que vous avez. La prochaine synchronisation réessaiera.',
      ] as const,
    ]),
  ),
});
