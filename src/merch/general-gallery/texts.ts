import { texts } from '../../base/translations.ts';

export default texts({
  title: ['Pictures', 'الصور', 'Photos'],
  picture: ['Picture {0}', 'صورة {0}', 'Photo {0}'],
  delete: ['Delete: {0}', 'حذف: {0}', 'Supprimer : {0}'],
});

export const pictures = texts({
  none: ['No pictures yet', 'لا توجد صور بعد', 'Aucune photo'],
  take: ['Take a picture', 'التقط صورة', 'Prendre une photo'],
  takeAnother: ['Take another', 'التقط صورة أخرى', 'Une autre photo'],
});

export const files = texts({
  none: ['No files yet', 'لا توجد ملفات بعد', 'Aucun fichier'],
  take: ['Choose a file', 'اختر ملفًا', 'Choisir un fichier'],
  takeAnother: ['Choose another', 'اختر ملفًا آخر', 'Un autre fichier'],
});
