/*
 * Words for the list of cash transfers and for the view of a single one, each in English, Arabic
 * and French in that order. {0} stands for a name or a date.
 */
import { texts } from '../../base/translations.ts';

/**
 * Giving and receiving have separate wordings, such as toWhom and fromWhom, because a device saves
 * transfers in both directions.
 */
export default texts({
  title: ['Cash transfers', 'تحويلات النقد', 'Transferts de caisse'],
  one: ['Cash transfer', 'تحويل نقد', 'Transfert de caisse'],
  newOne: ['New transfer', 'تحويل جديد', 'Nouveau transfert'],
  none: ['No transfers yet', 'لا توجد تحويلات بعد', 'Aucun transfert'],
  noneHint: [
    'Money that you give to a colleague, or take from one, stands here.',
    'تجد هنا النقد الذي تسلّمه لزميل أو تستلمه منه.',
    "Vous trouverez ici l'argent remis à un collègue ou reçu de lui.",
  ],
  toWhom: ['To {0}', 'إلى {0}', 'À : {0}'],
  fromWhom: ['From {0}', 'من {0}', 'De : {0}'],
  rejected: ['rejected', 'مرفوض', 'refusé'],
  youGave: ['You gave', 'سلّمت', 'Vous avez remis'],
  youReceived: ['You received', 'استلمت', 'Vous avez reçu'],
  offered: ['Offered, not handed over', 'عُرض ولم يُسلَّم', 'Proposé, non remis'],
  reference: ['Reference', 'المرجع', 'Référence'],
  note: ['Note', 'ملاحظة', 'Note'],
  due: ['due {0}', 'يستحق {0}', 'échéance {0}'],
});
