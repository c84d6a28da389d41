import { messages, texts } from '../../base/translations.ts';

export default texts({
  title: ['Pictures', 'الصور', 'Photos'],
  none: ['No pictures yet', 'لا توجد صور بعد', 'Aucune photo'],
  take: ['Take a picture', 'التقط صورة', 'Prendre une photo'],
  takeAnother: ['Take another', 'التقط صورة أخرى', 'Une autre photo'],
  delete: ['Delete the selected pictures', 'حذف الصور المحددة', 'Supprimer les photos choisies'],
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
  SelectPicturesFirst: [
    'Select the pictures to delete first',
    'حدّد أولًا الصور المراد حذفها',
    "Choisissez d'abord les photos à supprimer",
  ],
  DeleteSelctedPictures: ['Pictures to delete: {0}', 'الصور المراد حذفها: {0}', 'Photos à supprimer : {0}'],
  'DeleteSelctedPictures.more': [
    'They cannot be brought back.',
    'لا يمكن استعادتها بعد ذلك.',
    'Elles ne pourront pas être récupérées.',
  ],
  'DeleteSelctedPictures.yes': ['Delete', 'حذف', 'Supprimer'],
  'DeleteSelctedPictures.no': ['Keep', 'إبقاء', 'Garder'],
});
