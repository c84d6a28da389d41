/*
 * Holds the wording of special discounts in English, Arabic and French, in that order. The labels
 * are exported for the screen to read by key, such as its title. The messages are not exported:
 * they are registered when this module is loaded, and other code refers to them by name. Saving a
 * grant does so for the description in its header and for the refusal when a budget is overdrawn,
 * so a key renamed here has to be renamed there too.
 */
import { messages, texts } from '../../base/translations.ts';

/**
 * Each entry needs its three languages in the same order, since nothing but the position tells
 * them apart. {0} marks where a value goes, and each language may place it differently: for 10%,
 * off reads "10% off" in English and "-10%" in French. Labels that contain {0} need a value from
 * whoever shows them, while the others are shown as they stand. The wording of noBudget is
 * repeated in the message SelectBudget below, so the two should be changed together.
 */
export default texts({
  specialDiscount: ['Special discount', 'خصم خاص', 'Remise spéciale'],
  kinds: ['Kind of discount', 'نوع الخصم', 'Type de remise'],
  Promotion: ['Promotion', 'عرض', 'Promotion'],
  Invoice: ['Invoice', 'فاتورة', 'Facture'],
  Item: ['Items', 'أصناف', 'Articles'],
  confirm: ['Grant', 'منح', 'Accorder'],
  quantity: ['Quantity', 'الكمية', 'Quantité'],
  pieces: ['Pieces', 'القطع', 'Pièces'],
  howMany: ['How many pieces does he buy?', 'كم قطعة يشتري؟', 'Combien de pièces achète-t-il ?'],

  insteadOf: ['Instead of {0}', 'بدلًا من {0}', 'Au lieu de {0}'],
  nothingMore: [
    'So few pieces bring him nothing more',
    'هذه الكمية لا تزيده شيئًا',
    'Si peu de pièces ne lui apportent rien de plus',
  ],
  choose: ['Choose another', 'اختيار آخر', 'Choisir une autre'],
  less: ['Less', 'أقل', 'Moins'],
  more: ['More', 'أكثر', 'Plus'],
  cost: ['Costs', 'التكلفة', 'Coût'],
  covered: ['Covered', 'المغطى', 'Couvert'],
  stillToCover: ['Still to cover', 'المتبقي للتغطية', 'Reste à couvrir'],
  coveredBy: ['Goods that cover it', 'بضاعة تغطي التكلفة', 'Articles qui le couvrent'],
  covers: ['covers {0}', 'يغطي {0}', 'couvre {0}'],
  off: ['{0} off', 'خصم {0}', '-{0}'],
  hideItems: ['Hide items', 'إخفاء الأصناف', 'Masquer les articles'],
  noPromotions: ['No better promotions', 'لا توجد عروض أفضل', 'Pas de meilleure promotion'],
  noPromotionsHint: [
    'There is nothing beyond the promotions that he gets anyway.',
    'لا يوجد ما يزيد على العروض التي يحصل عليها أصلًا.',
    "Il n'y a rien au-delà des promotions qu'il reçoit déjà.",
  ],

  percent: ['Discount in percent', 'الخصم بالنسبة', 'Remise en %'],
  amount: ['Discount amount', 'مبلغ الخصم', 'Montant de la remise'],
  atMost: ['At most {0}', 'بحد أقصى {0}', 'Au plus {0}'],
  budget: ['Budget', 'الميزانية', 'Budget'],
  leftInBudget: ['Left in the budget', 'المتبقي في الميزانية', 'Reste du budget'],
  until: ['Until', 'حتى', "Jusqu'au"],
  noBudget: ['No budget runs now', 'لا توجد ميزانية سارية الآن', "Aucun budget n'est ouvert"],

  discount: ['Discount', 'الخصم', 'Remise'],
  onInvoiceOf: ['On an invoice from', 'على فاتورة من', 'Sur une facture dès'],
  noItems: ['No items with a special discount', 'لا توجد أصناف بخصم خاص', 'Aucun article en remise spéciale'],
});

messages({
  promotionDiscount: ['Promotion discount', 'خصم عرض', 'Remise sur promotion'],
  invoiceDiscount: ['Invoice discount', 'خصم فاتورة', 'Remise sur facture'],
  itemDiscount: ['Item discount', 'خصم أصناف', 'Remise sur articles'],
  selectPromotionMessage: [
    'Which promotion does he get?',
    'أي عرض يحصل عليه؟',
    'Quelle promotion reçoit-il ?',
  ],

  changeDiscountKind: [
    'Give up what you have entered?',
    'هل تريد التراجع عما أدخلته؟',
    'Abandonner la saisie ?',
  ],
  'changeDiscountKind.more': [
    'Only one kind of discount is granted at a time.',
    'يُمنح نوع واحد من الخصم في كل مرة.',
    "On n'accorde qu'un type de remise à la fois.",
  ],
  'changeDiscountKind.yes': ['Give up', 'تراجع', 'Abandonner'],
  'changeDiscountKind.no': ['Stay here', 'البقاء هنا', 'Rester ici'],
  ExceedVal: [
    'You may grant him {0} at most',
    'يُسمح لك بمنحه {0} كحد أقصى',
    'Vous pouvez lui accorder {0} au plus',
  ],
  ZeroProCostNotAllowed: [
    'He would get no more than now',
    'لن يحصل على أكثر مما يحصل عليه الآن',
    "Il n'aurait rien de plus que maintenant",
  ],
  'ZeroProCostNotAllowed.more': [
    '{0}\nChoose another promotion for him, or a larger quantity.',
    '{0}\nاختر له عرضًا آخر أو كمية أكبر.',
    '{0}\nChoisissez une autre promotion ou une plus grande quantité.',
  ],
  invalidConfirm: ['Nothing is entered yet', 'لم تُدخل شيئًا بعد', "Rien n'est encore saisi"],
  lessThanPromotionscost: [
    'What he buys does not cover the cost',
    'ما يشتريه لا يغطي التكلفة',
    "Ce qu'il achète ne couvre pas le coût",
  ],
  'lessThanPromotionscost.more': [
    'Enter more of the items that cover it.',
    'أدخل كمية أكبر من الأصناف التي تغطيها.',
    'Ajoutez des articles qui le couvrent.',
  ],
  SelectBudget: ['No budget runs now', 'لا توجد ميزانية سارية الآن', "Aucun budget n'est ouvert"],
  WrongDiscVal: ['Enter the amount of the discount', 'أدخل مبلغ الخصم', 'Saisissez le montant de la remise'],
  WrongRemBudget: [
    'There is not that much left in the budget',
    'المتبقي في الميزانية لا يكفي',
    'Le budget ne suffit plus',
  ],
  confirmSpecialDisc: ['Grant this discount?', 'هل تريد منح هذا الخصم؟', 'Accorder cette remise ?'],
  'confirmSpecialDisc.more': ['{0}', '{0}', '{0}'],
  'confirmSpecialDisc.yes': ['Grant', 'منح', 'Accorder'],
  specialDiscountSaved: ['Discount granted', 'تم منح الخصم', 'Remise accordée'],
  'specialDiscountSaved.more': ['{0}', '{0}', '{0}'],
});
