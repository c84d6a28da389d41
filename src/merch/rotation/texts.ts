/*
 * Holds the wording of the rotation screen in English, Arabic and French, in that order in each
 * entry. The labels are exported for the view and the screen's title bar, which refer to them by
 * property. The messages are not exported: they are registered by name when the module is loaded,
 * so something has to import it before they are shown.
 */
import { messages, texts } from '../../base/translations.ts';

export default texts({
  title: ['Turn goods round', 'تدوير البضاعة', 'Rotation des produits'],
  search: ['Shelf', 'الرف', 'Rayon'],
  before: ['Before', 'قبل', 'Avant'],
  emptied: ['Emptied', 'بعد التفريغ', 'Vidé'],
  after: ['After', 'بعد', 'Après'],
  plan: ['Plan', 'المخطط', 'Plan'],
  next: ['Next step', 'الخطوة التالية', 'Étape suivante'],
  notYet: ['Not yet', 'ليس بعد', 'Pas encore'],
  open: ['Open', 'مفتوح', 'Ouvert'],
  empty: ['Empty', 'خالي', 'Vide'],
  closed: ['Closed', 'مغلق', 'Fermé'],
});

// The names are the link to the code that shows a message, so renaming one here alone breaks that
// link. Each question beginning with confirm has a second entry ending in .more, which tells that
// the pictures are final after the step.
messages({
  RotationNotAllowed: [
    'Goods on this shelf are turned round only with an approval',
    'تدوير البضاعة على هذا الرف يحتاج إلى موافقة',
    'La rotation à ce rayon demande une autorisation',
  ],
  GetBeforeRotationPictureFirst: [
    'First a picture of the shelf as it is',
    'التقط أولًا صورة للرف كما هو',
    "D'abord une photo du rayon tel qu'il est",
  ],
  GetEmptyRotationPictureFirst: [
    'First a picture of the emptied shelf',
    'التقط أولًا صورة للرف بعد تفريغه',
    "D'abord une photo du rayon vidé",
  ],
  confirmBeforeRotationLocked: [
    'Go on to empty the shelf?',
    'الانتقال إلى تفريغ الرف؟',
    'Passer au rayon à vider ?',
  ],
  'confirmBeforeRotationLocked.more': [
    'These pictures are saved and cannot be changed any more.',
    'ستُحفظ هذه الصور ولا يمكن تغييرها بعد ذلك.',
    'Ces photos sont enregistrées et ne peuvent plus changer.',
  ],
  confirmEmptyRotationLocked: [
    'Go on to fill the shelf again?',
    'الانتقال إلى إعادة تعبئة الرف؟',
    'Passer au rayon à remplir ?',
  ],
  'confirmEmptyRotationLocked.more': [
    'These pictures are saved and cannot be changed any more.',
    'ستُحفظ هذه الصور ولا يمكن تغييرها بعد ذلك.',
    'Ces photos sont enregistrées et ne peuvent plus changer.',
  ],
  confirmAfterRotationLocked: [
    'Are all goods back in their place?',
    'هل أُعيدت كل البضاعة إلى مكانها؟',
    'Tout est remis en place ?',
  ],
  'confirmAfterRotationLocked.more': [
    'These pictures are saved and cannot be changed any more.',
    'ستُحفظ هذه الصور ولا يمكن تغييرها بعد ذلك.',
    'Ces photos sont enregistrées et ne peuvent plus changer.',
  ],
});
