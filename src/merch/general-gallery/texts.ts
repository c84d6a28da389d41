import { texts } from '../../base/texts.ts';

export default texts({
  title: ['Pictures', 'الصور', 'Photos'],
  none: ['No pictures yet', 'لا توجد صور بعد', 'Aucune photo'],
  take: ['Take a picture', 'التقط صورة', 'Prendre une photo'],
  takeAnother: ['Take another', 'التقط صورة أخرى', 'Une autre photo'],
  done: ['Done', 'تم', 'Terminé'],
  picture: ['Picture {0}', 'صورة {0}', 'Photo {0}'],
  delete: ['Delete picture {0}', 'حذف الصورة {0}', 'Supprimer la photo {0}'],
});
