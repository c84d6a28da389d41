/*
 * Words for albums of pictures and attached files in English, Arabic and French, where {0} takes
 * the value put in.
 */
import { texts } from '../../base/translations.ts';

export default texts({
  title: ['Pictures', 'الصور', 'Photos'],
  picture: ['Picture {0}', 'صورة {0}', 'Photo {0}'],
  delete: ['Delete: {0}', 'حذف: {0}', 'Supprimer : {0}'],
  noFiles: ['No files yet', 'لا توجد ملفات بعد', 'Aucun fichier'],
  choose: ['Choose a file', 'اختر ملفًا', 'Choisir un fichier'],
  chooseAnother: ['Choose another', 'اختر ملفًا آخر', 'Un autre fichier'],
});
