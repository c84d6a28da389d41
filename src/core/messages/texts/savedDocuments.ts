/** Why a saved document cannot be changed or cancelled, wherever it is listed. */
import { messages } from '../../../base/translations.ts';

// Each key has its text in English, Arabic and French, in that order. Keep the order, and keep {0}
// in all three texts of a key that uses it, or the name or number is lost in one language only. In
// {0|…} the number picks a form and # stands for it: with 1, the English exceedavailabledays
// begins with "One day", with 3 it begins with "3 days". Arabic needs five such forms where
// English and French have two, so forms cannot be copied across. Keys ending in .more add an
// explanation to the key before the dot; .yes and .no label the two answers to its question.
messages({
  VoucherIsUploaded: [
    'The company has it already. It cannot be changed any more.',
    'وصل إلى الشركة ولا يمكن تعديله.',
    "L'entreprise l'a déjà. Il ne peut plus être modifié.",
  ],
  VoucherOfColleague: [
    'A colleague made {0} on this device: only he can change or cancel it',
    'أنشأ زميل {0} على هذا الجهاز، ولا يمكن لغيره تعديله أو إلغاؤه',
    "Un collègue a créé {0} sur cet appareil : lui seul peut le modifier ou l'annuler",
  ],
  VoucherNotCancable: [
    'The company has it already: only the company can cancel it now',
    'استلمته الشركة، ولا يمكن إلغاؤه إلا من خلالها',
    "L'entreprise l'a déjà reçu : elle seule peut l'annuler",
  ],
  NoVouchers: [
    'Nothing is saved here yet',
    'لا توجد مستندات محفوظة هنا بعد',
    "Rien n'est encore enregistré ici",
  ],
  'NoVouchers.more': [
    'You find here what you have saved.',
    'ستجد هنا ما تحفظه.',
    'Vous retrouverez ici ce que vous enregistrez.',
  ],
  CancelVoucherConfirmation: ['Cancel this document?', 'هل تريد إلغاء هذا المستند؟', 'Annuler ce document ?'],
  'CancelVoucherConfirmation.more': [
    '{0} cannot be brought back.',
    'لا يمكن استرجاع {0} بعد ذلك.',
    'Impossible de rétablir {0} ensuite.',
  ],
  'CancelVoucherConfirmation.yes': ['Cancel it', 'إلغاء المستند', "L'annuler"],
  'CancelVoucherConfirmation.no': ['Keep it', 'الإبقاء عليه', 'Le garder'],
  exceedavailabledays: [
    '{0|One day|# days} can be shown together',
    'يمكن عرض {0|يوم واحد|يومين|# أيام|# يومًا|# يوم} معًا',
    '{0|Un jour|# jours} au plus ensemble',
  ],
  printNotAllowed: [
    'What is cancelled is not printed',
    'لا يُطبع المستند الملغى',
    "Un document annulé ne s'imprime pas",
  ],
  PaperNotHere: [
    'It is not on this device, so it cannot be printed here',
    'ليس محفوظًا على هذا الجهاز، فلا يمكن طباعته هنا',
    "Il n'est pas sur cet appareil : impossible de l'imprimer ici",
  ],
  'PaperNotHere.more': [
    'The company has it: ask the office for a copy.',
    'هو محفوظ لدى الشركة: اطلب نسخة من المكتب.',
    "L'entreprise l'a : demandez une copie au bureau.",
  ],
  CancelVoucherNotAllowed: [
    'Another document goes with it, so it cannot be cancelled alone',
    'لا يمكن إلغاؤه وحده لأنه مرتبط بمستند آخر',
    "Un autre document en dépend : il ne s'annule pas seul",
  ],
  'CancelVoucherNotAllowed.more': [
    'Cancel that one first, such as an invoice, a payment or a return.',
    'ألغِ ذلك المستند أولًا، مثل فاتورة أو دفعة أو مرتجع.',
    "Annulez-le d'abord, par exemple une facture, un paiement ou un retour.",
  ],
});
