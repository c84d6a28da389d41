/*
 * Holds the words of the closing screen in English, Arabic and French, in that order. They come in
 * two groups that are reached differently: the exported texts are passed as values to `text` or a
 * titlebar, while the messages are registered when the module loads and are found by their code. A
 * code must therefore match the string used at the call, such as
 * `core.showMessage('NoSelectedVoucher')`.
 */
import { messages, texts } from '../../base/translations.ts';

/**
 * Each entry needs its three languages in the same sequence. `{0}` is replaced by the first
 * argument: `mark` gets the name on the row and serves as the label of its tick, and `aside` gets
 * an amount already written as money. Some entries serve twice: `sold`, `returned`, `net` and the
 * transfers name the figures of the day and those after the closing alike, so a change of wording
 * shows in both blocks.
 */
export default texts({
  closeWorkingDay: ['Close the working day', 'إغلاق يوم العمل', 'Fermer la journée'],
  held: ['On hold at the counter', 'معلّقة عند نقطة البيع', 'En attente au comptoir'],
  count: ['Count the money', 'عدّ النقد', "Compter l'argent"],
  summary: ['What the day came to', 'حصيلة اليوم', 'Le bilan de la journée'],

  newest: ['Newest first', 'الأحدث أولًا', "Les plus récentes d'abord"],
  largest: ['Largest first', 'الأكبر أولًا', "Les plus élevées d'abord"],
  all: ['All', 'الكل', 'Toutes'],
  selectAll: ['Mark all', 'تحديد الكل', 'Tout cocher'],
  mark: ['Mark {0}', 'تحديد {0}', 'Cocher {0}'],
  kept: ['waits until tomorrow', 'تنتظر إلى الغد', "attend jusqu'à demain"],
  noneHeld: ['Nothing is on hold any more', 'لم يعد هناك ما هو معلّق', "Plus rien n'est en attente"],
  giveUp: ['Give up', 'إلغاء', 'Abandonner'],
  keep: ['Keep', 'إبقاء', 'Garder'],

  aside: [
    '{0} is set aside for a colleague. Leave it out when you count.',
    '{0} محجوز لزميل. لا تعدّه هنا.',
    '{0} est mis de côté pour un collègue. Ne le comptez pas.',
  ],
  exit: ['Leave', 'خروج', 'Quitter'],
  next: ['Next', 'التالي', 'Suivant'],
  reset: ['Start again', 'البدء من جديد', 'Recommencer'],
  note: ['Note', 'ملاحظة', 'Note'],

  today: ['Today', 'اليوم', "Aujourd'hui"],
  afterClosing: ['After the last closing', 'بعد آخر إغلاق', 'Après la dernière clôture'],
  sold: ['Sold', 'المبيعات', 'Vendu'],
  returned: ['Returned', 'المرتجعات', 'Repris'],
  net: ['Net', 'الصافي', 'Net'],
  sales: ['Sales', 'عدد عمليات البيع', 'Ventes'],
  cashIn: ['Money from colleagues', 'نقد من الزملاء', 'Argent des collègues'],
  cashOut: ['Money to colleagues', 'نقد إلى الزملاء', 'Argent aux collègues'],
  stockIn: ['Goods from colleagues', 'بضاعة من الزملاء', 'Marchandises des collègues'],
  stockOut: ['Goods to colleagues', 'بضاعة إلى الزملاء', 'Marchandises aux collègues'],
  finish: ['Close day', 'إغلاق اليوم', 'Fermer'],
});

// The endings belong to the code before the dot: `.more` is the explanation, `.yes` and `.no` are
// the two answers. Arguments reach the explanation too, as `{0}` in `confirmClosingWD.more` is the
// counted money. `{0|…}` chooses a form by number, with `#` standing for the number itself: 1
// gives "Give up 1 invoice?" and 3 gives "Give up 3 invoices?". Arabic lists five forms where
// English and French have two, so the forms of one language cannot be copied to another. The two
// `ALLW…Msg` codes are put together in `HeldInvoices` from the operation and `Msg`.
messages({
  CheckAllInprocess: [
    'Some invoices are still on hold',
    'ما زالت هناك فواتير معلّقة',
    'Des factures sont encore en attente',
  ],
  'CheckAllInprocess.more': [
    'Finish each of them, or give it up where your company allows it.',
    'أكمل كلًا منها، أو ألغها إذا كانت شركتك تسمح بذلك.',
    "Terminez chacune, ou abandonnez-la si l'entreprise le permet.",
  ],
  NoSelectedVoucher: ['Mark an invoice first', 'حدّد فاتورة أولًا', "Cochez d'abord une facture"],
  DeleteVoucherMsg: [
    'Give up {0|1 invoice|# invoices}?',
    'إلغاء {0|فاتورة واحدة|فاتورتين|# فواتير|# فاتورة|# فاتورة}؟',
    'Abandonner {0|# facture|# factures} ?',
  ],
  'DeleteVoucherMsg.more': [
    'Nothing of it has been sold, and all of it will be forgotten.',
    'لم يُبع منها شيء، ولن تُحفظ.',
    "Rien n'en a été vendu, et tout sera oublié.",
  ],
  'DeleteVoucherMsg.yes': ['Give up', 'إلغاء', 'Abandonner'],
  'DeleteVoucherMsg.no': ['Back', 'رجوع', 'Revenir'],
  KeepVoucherMsg: [
    'Keep {0|1 invoice|# invoices} until tomorrow?',
    'إبقاء {0|فاتورة واحدة|فاتورتين|# فواتير|# فاتورة|# فاتورة} إلى الغد؟',
    "Garder {0|# facture|# factures} jusqu'à demain ?",
  ],
  'KeepVoucherMsg.yes': ['Keep', 'إبقاء', 'Garder'],
  'KeepVoucherMsg.no': ['Back', 'رجوع', 'Revenir'],
  ALLWVOIDRTNITMSMsg: [
    'A supervisor has to allow that it is given up',
    'يلزم إذن من المشرف لإلغائها',
    "Un superviseur doit autoriser l'abandon",
  ],
  ALLWKEEPVOUEODMsg: [
    'A supervisor has to allow that it waits',
    'يلزم إذن من المشرف لإبقائها',
    "Un superviseur doit autoriser l'attente",
  ],

  confirmClosingWD: ['Close the working day?', 'إغلاق يوم العمل؟', 'Fermer la journée ?'],
  'confirmClosingWD.more': [
    'Counted: {0}. It cannot be changed afterwards.',
    'المعدود: {0}. لا يمكن تغييره بعد ذلك.',
    'Compté : {0}. Ce ne sera plus modifiable.',
  ],
  'confirmClosingWD.yes': ['Close the day', 'إغلاق اليوم', 'Fermer'],
  'confirmClosingWD.no': ['Back', 'رجوع', 'Revenir'],
  heldMoneyHasChanged: [
    'Your money has changed since you counted it',
    'تغيّر النقد لديك منذ أن عددته',
    'Votre argent a changé depuis le comptage',
  ],
  'heldMoneyHasChanged.more': ['Count it once more.', 'عُدّه مرة أخرى.', 'Comptez-le encore une fois.'],
  workingDayIsClosed: ['The working day is closed', 'تم إغلاق يوم العمل', 'La journée est fermée'],
  printCloseWorkingDayMsg: [
    'Print the report of the day?',
    'طباعة تقرير اليوم؟',
    'Imprimer le bilan du jour ?',
  ],
  'printCloseWorkingDayMsg.yes': ['Print', 'طباعة', 'Imprimer'],
  'printCloseWorkingDayMsg.no': ['Not now', 'ليس الآن', 'Pas maintenant'],
});
