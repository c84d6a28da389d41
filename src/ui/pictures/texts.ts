/*
 * Holds the wording for pictures and attached files, each entry in English, Arabic and French, in
 * that order. The default export is for views, which pass an entry such as `texts.picture` to
 * their `text` method. The `messages` call runs on import and supplies texts that code asks for by
 * key, such as `showConfirmMessage('DeleteSelctedPictures', [1])`.
 */
import { messages, texts } from '../../base/translations.ts';

/**
 * `{0}` is filled with the first value: the viewer passes `index + 1`, so index 0 reads `Picture
 * 1`. In `stars` the number picks one of the forms between the bars and replaces `#`. Arabic lists
 * five forms where English and French need two, so the lists differ in length.
 */
export default texts({
  title: ['Pictures', 'الصور', 'Photos'],
  none: ['No pictures yet', 'لا توجد صور بعد', 'Aucune photo'],
  take: ['Take a picture', 'التقط صورة', 'Prendre une photo'],
  takeAnother: ['Take another', 'التقط صورة أخرى', 'Une autre photo'],
  noFiles: ['No files yet', 'لا توجد ملفات بعد', 'Aucun fichier'],
  choose: ['Choose a file', 'اختر ملفًا', 'Choisir un fichier'],
  chooseAnother: ['Choose another', 'اختر ملفًا آخر', 'Un autre fichier'],
  delete: ['Delete what is selected', 'حذف المحدد', 'Supprimer la sélection'],
  picture: ['Picture {0}', 'صورة {0}', 'Photo {0}'],
  all: ['Select all', 'تحديد الكل', 'Tout sélectionner'],
  select: ['Select picture {0}', 'تحديد الصورة {0}', 'Choisir la photo {0}'],
  rank: ['Rank', 'التقييم', 'Appréciation'],
  stars: ['{0|1 star|# stars}', '{0|نجمة واحدة|نجمتان|# نجوم|# نجمة|# نجمة}', '{0|1 étoile|# étoiles}'],
  note: ['Note', 'ملاحظة', 'Note'],

  deleteThis: ['Delete', 'حذف', 'Supprimer'],
  previous: ['Previous', 'السابقة', 'Précédente'],
  next: ['Next', 'التالية', 'Suivante'],
});

// Keys must match their callers letter for letter. Those ending in `.more`, `.yes` and `.no` add
// the explanation and the button labels to the message of the same name. A test compares `Pictures
// to delete: 2` word for word.
messages({
  ExceedPictureMaxVal: [
    'This question takes at most {0|# picture|# pictures}',
    'الحد الأقصى لهذا السؤال: {0} من الصور',
    'Cette question admet {0|# photo|# photos} au plus',
  ],
  exceededMaximumAllowed: [
    'All pictures are taken: {0} at most',
    'اكتمل عدد الصور: {0} كحد أقصى',
    'Toutes les photos sont prises : {0} au plus',
  ],
  FileNotOpened: ['{0} cannot be opened here', 'لا يمكن فتح {0} هنا', "{0} ne s'ouvre pas ici"],
  'FileNotOpened.more': [
    'This device keeps files until the end of the day on which they were sent.',
    'تبقى الملفات التي وصلت إلى الشركة على هذا الجهاز حتى نهاية اليوم.',
    "Les fichiers reçus par l'entreprise restent sur cet appareil jusqu'à la fin de la journée.",
  ],
  SelectPicturesFirst: [
    'Select first what you want to delete',
    'حدّد أولًا ما تريد حذفه',
    "Choisissez d'abord ce qui est à supprimer",
  ],
  DeleteSelctedPictures: ['Pictures to delete: {0}', 'الصور المراد حذفها: {0}', 'Photos à supprimer : {0}'],
  'DeleteSelctedPictures.more': [
    'They cannot be brought back.',
    'لا يمكن استعادتها بعد ذلك.',
    'Elles ne pourront pas être récupérées.',
  ],
  'DeleteSelctedPictures.yes': ['Delete', 'حذف', 'Supprimer'],
  'DeleteSelctedPictures.no': ['Keep', 'إبقاء', 'Garder'],
  DeleteSelectedFiles: ['Files to delete: {0}', 'الملفات المراد حذفها: {0}', 'Fichiers à supprimer : {0}'],
  'DeleteSelectedFiles.more': [
    'They are removed here. Your own copies stay.',
    'تُزال من هنا، وتبقى نسخك لديك.',
    'Ils sont retirés ici. Vos propres copies restent.',
  ],
  'DeleteSelectedFiles.yes': ['Delete', 'حذف', 'Supprimer'],
  'DeleteSelectedFiles.no': ['Keep', 'إبقاء', 'Garder'],
});
