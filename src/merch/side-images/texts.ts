/*
 * Holds the words of the album screens and of the question before deleting, in English, Arabic and
 * French in that order. In a text, {0|…} picks a wording by the first value and {1|…} by the
 * second, with # standing for the number. Arabic lists more forms than the others, as its plurals
 * need them.
 */
import { messages, texts } from '../../base/translations.ts';

export default texts({
  title: ['Photo albums', 'ألبومات الصور', 'Albums photo'],
  album: ['Album', 'ألبوم', 'Album'],
  newAlbum: ['New album', 'ألبوم جديد', 'Nouvel album'],
  none: ['No albums today', 'لا توجد ألبومات اليوم', "Aucun album aujourd'hui"],
  noneHint: [
    'Take pictures of a shop or another place. They are sent with the next synchronisation.',
    'التقط صورًا لمتجر أو لمكان آخر. تُرسل مع المزامنة التالية.',
    "Photographiez un magasin ou un autre lieu. L'envoi se fait à la prochaine synchronisation.",
  ],
  take: ['Take pictures', 'التقاط صور', 'Prendre des photos'],
  pictures: ['{0|1 picture|# pictures}', '{0|صورة واحدة|صورتان|# صور|# صورة|# صورة}', '{0|1 photo|# photos}'],
  deleteAlbums: ['Delete the selected albums', 'حذف الألبومات المحددة', 'Supprimer les albums choisis'],

  where: ['Where is this?', 'أين هذا المكان؟', 'Où est-ce ?'],
  whereHint: [
    'Choose a customer or another place',
    'اختر عميلًا أو مكانًا آخر',
    'Choisissez un client ou un autre lieu',
  ],
  another: ['Another', 'صورة أخرى', 'Une autre'],
  deletePictures: ['Delete the selected pictures', 'حذف الصور المحددة', 'Supprimer les photos choisies'],
  save: ['Save', 'حفظ', 'Enregistrer'],
});

// The question counts albums with {0} and its .more line counts pictures with {1}, so both numbers
// are needed in this order: 2 and 5 give "Delete 2 albums?" and "The 5 pictures in it cannot be
// brought back."
messages({
  SavingAlbum: ['Saving the album', 'جارٍ حفظ الألبوم', "Enregistrement de l'album"],
  DeleteAlbums: [
    'Delete {0|this album|# albums}?',
    'حذف {0|هذا الألبوم|ألبومين|# ألبومات|# ألبومًا|# ألبوم}؟',
    'Supprimer {0|cet album|# albums} ?',
  ],
  'DeleteAlbums.more': [
    '{1|The picture in it|The # pictures in it} cannot be brought back.',
    'لا يمكن بعد ذلك استعادة ما فيه من صور: {1}.',
    '{1|La photo ne pourra pas être récupérée|Les # photos ne pourront pas être récupérées}.',
  ],
  'DeleteAlbums.yes': ['Delete', 'حذف', 'Supprimer'],
  'DeleteAlbums.no': ['Keep', 'إبقاء', 'Garder'],
});
