/*
 * Holds the wording of both hand-in screens, each entry in English, Arabic and French in that
 * order. The default export is used as values, for titles, buttons and help. What goes to
 * `messages` is named by its key instead, as the checks and `handInKinds` in `handIn.ts` do. That
 * registration runs when the module is loaded, so a screen that names such a key relies on this
 * module being imported.
 */
import { messages, texts } from '../../base/translations.ts';

export default texts({
  depositTitle: ['Bank deposit', 'إيداع بنكي', 'Dépôt en banque'],
  depositSave: ['Deposit', 'إيداع', 'Déposer'],
  collectionTitle: ['Hand in money', 'تسليم النقد للشركة', "Remise à l'entreprise"],
  collectionSave: ['Hand in', 'تسليم', 'Remettre'],
  bank: ['Bank', 'المصرف', 'Banque'],
  branch: ['Branch', 'الفرع', 'Agence'],
  date: ['Date', 'التاريخ', 'Date'],
  note: ['Note', 'ملاحظة', 'Note'],
  reset: ['Start again', 'البدء من جديد', 'Recommencer'],
  helpAmount: [
    'Cash goes in part as well: tap its amount to type it.',
    'يمكن تسليم جزء من النقد: اضغط على المبلغ لإدخاله.',
    "Les espèces se remettent aussi en partie : touchez le montant pour l'entrer.",
  ],
  helpWhole: [
    'Tick what you hand over as a whole.',
    'حدّد ما تسلّمه كاملًا.',
    'Cochez ce que vous remettez en entier.',
  ],
});

// A suffix adds a part to the message before it: `.more` a further line, `.yes` and `.no` the
// answers. Both parts of a message share its parameters, so {1} can stand in `.more` alone. In the
// questions {1} is the place; in `MoneyDeposited` and `MoneyHandedIn` it is the money that he
// keeps.
messages({
  PleaseChooseMoney: ['Choose what you hand over', 'اختر ما تريد تسليمه', 'Choisissez ce que vous remettez'],
  PleaseChooseBank: ['Choose the bank', 'اختر المصرف', 'Choisissez la banque'],
  PleaseChooseBranch: ['Choose the branch', 'اختر فرع المصرف', "Choisissez l'agence"],

  ConfirmDeposit: ['Have you deposited {0}?', 'هل أودعت {0}؟', 'Avez-vous déposé {0} ?'],
  'ConfirmDeposit.more': ['{1}', '{1}', '{1}'],
  'ConfirmDeposit.yes': ['Deposited', 'تم الإيداع', 'Déposé'],
  'ConfirmDeposit.no': ['Back', 'رجوع', 'Revenir'],
  MoneyDeposited: ['Deposited: {0}', 'تم إيداع {0}', 'Déposé : {0}'],
  'MoneyDeposited.more': ['You keep {1}', 'يبقى معك {1}', 'Vous gardez {1}'],

  ConfirmCollection: [
    'Have you handed in {0}?',
    'هل سلّمت {0} للشركة؟',
    "Avez-vous remis {0} à l'entreprise ?",
  ],
  'ConfirmCollection.more': ['{1}', '{1}', '{1}'],
  'ConfirmCollection.yes': ['Handed in', 'تم التسليم', 'Remis'],
  'ConfirmCollection.no': ['Back', 'رجوع', 'Revenir'],
  MoneyHandedIn: ['Handed in: {0}', 'تم تسليم {0}', 'Remis : {0}'],
  'MoneyHandedIn.more': ['You keep {1}', 'يبقى معك {1}', 'Vous gardez {1}'],

  cashCollectionRestrictionMessage: [
    'Your company does not take in money this way',
    'لا تستلم شركتك النقد بهذه الطريقة',
    "Votre entreprise n'encaisse pas de cette façon",
  ],
  AllowCashCollection: [
    'Handing in money needs an approval',
    'تسليم النقد للشركة يحتاج إلى موافقة',
    "La remise d'argent demande une autorisation",
  ],
});
