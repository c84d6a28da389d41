/*
 * Holds the words of the vendor return, in each entry in the order English, Arabic, French. The
 * labels are the default export and are read by their key, as the title bar does with
 * `returntovendor`. The messages are handed over while the module loads and are not exported: code
 * refers to them by their name as a text. A number in braces is a place for a value, so it has to
 * stand in all three languages of an entry.
 */
import { messages, texts } from '../../base/translations.ts';

/**
 * A key is shared with the code that reads it, so renaming one means changing both. `madeOn`,
 * `until` and `withDate` are patterns to be filled in, while `made` and `expires` stand as they
 * are.
 */
export default texts({
  returntovendor: ['Return to vendor', 'إرجاع للمورد', 'Retour au fournisseur'],
  summary: ['Before you save', 'قبل الحفظ', "Avant d'enregistrer"],
  reset: ['Start over', 'البدء من جديد', 'Recommencer'],
  details: ['Details', 'التفاصيل', 'Détails'],
  sort: ['Sort', 'ترتيب', 'Trier'],
  quantity: ['Quantity', 'الكمية', 'Quantité'],
  save: ['Save', 'حفظ', 'Valider'],
  saveAndSend: ['Save and send', 'حفظ وإرسال', 'Valider et envoyer'],

  // Why an item goes back
  howMuch: ['Goes back', 'يعود للمورد', 'Repart'],
  nothing: ['Nothing yet', 'لا شيء بعد', "Rien pour l'instant"],
  more: ['One more', 'زيادة', 'Un de plus'],
  less: ['One less', 'إنقاص', 'Un de moins'],
  done: ['Done', 'تم', 'Terminé'],
  addDate: ['Add a date', 'إضافة تاريخ', 'Ajouter une date'],
  made: ['Made on', 'تاريخ الإنتاج', 'Produit le'],
  expires: ['Expires', 'تاريخ الانتهاء', 'Expire le'],
  madeOn: ['Made {0}', 'إنتاج {0}', 'Produit le {0}'],
  until: ['Until {0}', 'حتى {0}', "Jusqu'au {0}"],
  withDate: ['{0} with a date', '{0} بتاريخ', '{0} avec date'],
});

// `RequiredDateQty` and `SelectedAndRequiredQtyNotMatch` are the very texts that
// `ReturnedGoods.unclear` gives, so they can only be renamed together with it. An ending belongs
// to the message before it: `.more` explains it, `.yes` and `.no` are the answers to a question.
// In the message about differing quantities the order of the values matters: with 24 typed and 12
// dated, {1} is 12 and {2} is 24.
messages({
  RequiredDateQty: ['{0}: which dates?', '{0}: ما التواريخ؟', '{0} : quelles dates ?'],
  'RequiredDateQty.more': [
    'The vendor wants to know until when these goods are good.',
    'يريد المورد معرفة تاريخ انتهاء هذه البضاعة.',
    "Le fournisseur veut connaître la date d'expiration de ces articles.",
  ],
  SelectedAndRequiredQtyNotMatch: [
    '{0}: {1} have a date, but {2} go back',
    '{0}: {1} لها تاريخ، بينما يعود {2}',
    '{0} : {1} avec une date, mais {2} repartent',
  ],
  'SelectedAndRequiredQtyNotMatch.more': [
    'Change the quantity of a date, or remove the dates.',
    'غيّر كمية أحد التواريخ أو احذف التواريخ.',
    "Changez la quantité d'une date, ou supprimez les dates.",
  ],
  CustomerNotHere: [
    'This customer is not on your device',
    'هذا العميل غير موجود على جهازك',
    "Ce client n'est pas sur votre appareil",
  ],
  'CustomerNotHere.more': [
    'His prices are needed for it. Synchronise, or ask your company.',
    'أسعاره مطلوبة لذلك. قم بالمزامنة أو اسأل شركتك.',
    'Il faut ses prix. Synchronisez, ou demandez à votre entreprise.',
  ],
  DateExists: ['These dates are there already', 'هذان التاريخان موجودان بالفعل', 'Ces dates existent déjà'],
  ExpiryDateExists: ['{0} is there already', 'التاريخ {0} موجود بالفعل', 'Le {0} existe déjà'],
  cancelReturnedItem: ['Leave {0} as it was?', 'ترك {0} كما كان؟', 'Laisser {0} comme avant ?'],
  'cancelReturnedItem.more': [
    'What you have just entered for it is not taken over.',
    'لن يُعتمد ما أدخلته له الآن.',
    "Ce que vous venez de saisir n'est pas repris.",
  ],
  'cancelReturnedItem.yes': ['As it was', 'كما كان', 'Comme avant'],
  'cancelReturnedItem.no': ['Stay', 'البقاء', 'Rester'],
  ResetRTV: ['Start this return over?', 'هل تريد بدء هذا الإرجاع من جديد؟', 'Recommencer ce retour ?'],
  'ResetRTV.more': [
    'The quantities that you have entered are lost.',
    'ستفقد الكميات التي أدخلتها.',
    'Les quantités saisies seront perdues.',
  ],
  'ResetRTV.yes': ['Start over', 'البدء من جديد', 'Recommencer'],
  'ResetRTV.no': ['Back', 'رجوع', 'Revenir'],
  ConfirmRTV: ['Return {0} to the vendor?', 'إرجاع البضاعة للمورد ({0})؟', 'Retourner {0} au fournisseur ?'],
  'ConfirmRTV.yes': ['Save', 'حفظ', 'Valider'],
  'ConfirmRTV.no': ['Back', 'رجوع', 'Revenir'],
  CancelRTV: ['Leave this return?', 'مغادرة هذا الإرجاع؟', 'Quitter ce retour ?'],
  'CancelRTV.more': [
    'What you have entered here will be lost.',
    'لن يُحفظ ما أدخلته هنا.',
    'Ce que vous avez saisi ici sera perdu.',
  ],
  'CancelRTV.yes': ['Leave', 'مغادرة', 'Quitter'],
  'CancelRTV.no': ['Stay', 'البقاء', 'Rester'],
});
