/** Why something cannot be entered on a voucher, and what a supervisor is asked for. */
import { messages } from '../../../base/translations.ts';

// The keys are the names that checks give as `message`, as plain strings, so a key and its check
// have to be renamed together. A key need not equal the approval code: `CHNGITMPRICE` is asked for
// with the text of `ReadACToChangePrice`. The texts stand in a fixed order, English, Arabic,
// French, and use the same numbered places in each; `WeightOutOfTolerance` needs two values, {0}
// and {1}. These calls run when the module is loaded, which is why `linePrices.ts` imports it
// without taking a name from it: that import looks idle but brings in the texts.
messages({
  FoundQtyBelowTold: [
    '{0} are listed by serial or date',
    '{0} مدرجة بالأرقام التسلسلية أو التواريخ',
    '{0} sont notés par numéro de série ou par date',
  ],
  'FoundQtyBelowTold.more': [
    'Change that list first. The quantity follows it.',
    'عدّل تلك القائمة أولًا، وستتبعها الكمية.',
    "Modifiez d'abord cette liste. La quantité la suit.",
  ],
  SelectedQtyExceedBatchQty: [
    'The promotion gives less of this batch',
    'العرض يعطي كمية أقل من هذه التشغيلة',
    'La promotion donne moins de ce lot',
  ],
  QtyOverOnlineWHQty: [
    'Too much: the warehouse has {0}',
    'في المستودع {0} فقط',
    "Trop : l'entrepôt en a {0}",
  ],
  QtyOverOrderedQty: [
    'That is more than the customer has ordered',
    'الكمية أكبر مما طلبه العميل',
    "C'est plus que ce que le client a commandé",
  ],
  QtyExceedDeliveryOrderQty: [
    'That is more than the customer has ordered',
    'الكمية أكبر مما طلبه العميل',
    "C'est plus que ce que le client a commandé",
  ],
  QtyExceedLimit: [
    'The customer has had all that he gets of this gift',
    'استلم العميل كامل حصته من هذه الهدية',
    'Le client a déjà reçu tout ce à quoi il a droit de ce cadeau',
  ],
  RequestedQtyFixed: [
    'The quantities are those of the requests',
    'الكميات محددة في الطلبات',
    'Les quantités sont celles des demandes',
  ],
  QuotedQtyFixed: [
    'The quantities are those of the quotation',
    'الكميات محددة في عرض السعر',
    'Les quantités sont celles du devis',
  ],
  EnterProQty: [
    'First enter the weight that is taken here',
    'أدخل أولًا الوزن المأخوذ من هنا',
    "Saisissez d'abord le poids pris ici",
  ],
  WeightOutOfTolerance: [
    'So many pieces weigh from {0} to {1}',
    'وزن هذا العدد من {0} إلى {1}',
    'Ce nombre de pièces pèse de {0} à {1}',
  ],
  BRKITMTOL: [
    'Weight and pieces are far apart: this needs an approval',
    'الوزن لا يناسب العدد ويحتاج إلى موافقة',
    'Le poids et le nombre de pièces ne concordent pas : une autorisation est nécessaire',
  ],
  DistributionBatchOverLimit: [
    'An item has at most {0|# date|# dates}',
    'لا يزيد عدد التواريخ للصنف عن {0}',
    'Un article a au plus {0|# date|# dates}',
  ],
  CantSellItem: [
    'This item is not sold to this customer',
    'هذا الصنف لا يباع لهذا العميل',
    "Cet article n'est pas vendu à ce client",
  ],
  NotAllowCreditSales: [
    'This item is not sold on credit',
    'هذا الصنف لا يباع بالآجل',
    'Cet article ne se vend pas à crédit',
  ],
  CantEditBouns: [
    'Nothing is given free of this item',
    'لا يُعطى هذا الصنف مجانًا',
    'Cet article ne se donne pas gratuitement',
  ],
  BonusNotAllowedForCWItems: [
    'Nothing is given free of what is sold by weight',
    'لا يُعطى مجانًا مما يباع بالوزن',
    'Rien ne se donne gratuitement de ce qui se vend au poids',
  ],
  ReadACToChangeBonus: [
    'Giving this away needs an approval',
    'إعطاء هذه الكمية مجانًا يحتاج إلى موافقة',
    'Donner cette quantité demande une autorisation',
  ],
  ExceedWHQty: [
    'That is more than the warehouse has: {0}',
    'الكمية أكبر من المتوفر في المستودع: {0}',
    "C'est plus que n'en a l'entrepôt : {0}",
  ],
  QtyOverWH: [
    'More than the warehouse has needs an approval',
    'طلب أكثر من كمية المستودع يحتاج إلى موافقة',
    "Dépasser le stock de l'entrepôt demande une autorisation",
  ],
  QtyOverQuota: [
    "More than the customer's quota needs an approval",
    'تجاوز حصة العميل يحتاج إلى موافقة',
    'Dépasser le quota du client demande une autorisation',
  ],
});

// Prices, discounts and taxes -----------------------------------------------------------------------------------------

messages({
  PriceLessThanMin: [
    'That is less than the lowest price of this item',
    'السعر أقل من الحد الأدنى لهذا الصنف',
    "C'est moins que le prix minimum de cet article",
  ],
  PriceOverThanMax: [
    'That is more than the highest price of this item',
    'السعر أعلى من الحد الأقصى لهذا الصنف',
    "C'est plus que le prix maximum de cet article",
  ],
  ReadACToChangePrice: [
    'Changing this price needs an approval',
    'تغيير هذا السعر يحتاج إلى موافقة',
    'Changer ce prix demande une autorisation',
  ],
  EXDITMPRCMINMAX: [
    'This price is beyond its limits and needs an approval',
    'السعر خارج الحدود ويحتاج إلى موافقة',
    'Ce prix est hors limites et demande une autorisation',
  ],

  DiscPerOver100: [
    'All discounts together would be more than the goods are worth',
    'مجموع الخصومات أكبر من قيمة البضاعة',
    'Les remises dépasseraient la valeur des marchandises',
  ],
  DiscPerOverLimit: [
    'That is more than the price list allows',
    'الخصم أكبر مما تسمح به قائمة الأسعار',
    "C'est plus que la liste de prix ne permet",
  ],
  ChangeClassDiscNotAllowed: [
    'This discount cannot be changed here',
    'لا يمكن تغيير هذا الخصم',
    'Cette remise ne peut pas être changée',
  ],
  exceedDiscountBalance: [
    'This customer has only {0} of discount left',
    'لم يبقَ لهذا العميل من الخصم سوى {0}',
    'Il ne reste que {0} de remise à ce client',
  ],
  CHNGCSHDISCOUNT: [
    'Changing this cash discount needs an approval',
    'تغيير الخصم النقدي يحتاج إلى موافقة',
    'Changer cet escompte demande une autorisation',
  ],
  CHNGITMDISCOUNT: [
    'Changing this discount needs an approval',
    'تغيير هذا الخصم يحتاج إلى موافقة',
    'Changer cette remise demande une autorisation',
  ],
  CHNGINVDISCOUNT: [
    'A discount on the whole needs an approval',
    'الخصم على الإجمالي يحتاج إلى موافقة',
    'Une remise sur le total demande une autorisation',
  ],
  MAXDISCPERC: [
    'So much discount needs an approval: at most {0} is allowed',
    'هذا الخصم يحتاج إلى موافقة: المسموح {0} كحد أقصى',
    'Une telle remise demande une autorisation : {0} au plus',
  ],
  MAXDISCVAL: [
    'So much discount needs an approval: at most {0} is allowed',
    'هذا الخصم يحتاج إلى موافقة: المسموح {0} كحد أقصى',
    'Une telle remise demande une autorisation : {0} au plus',
  ],

  CHNITMCHARGE: [
    'Changing this extra charge needs an approval',
    'تغيير الرسوم الإضافية يحتاج إلى موافقة',
    'Changer ce supplément demande une autorisation',
  ],
  CHNITMTAX: [
    'Changing this tax needs an approval',
    'تغيير هذه الضريبة يحتاج إلى موافقة',
    'Changer cette taxe demande une autorisation',
  ],
  ItemIsExempt: ['{0} is exempt from tax', '{0}: معفى من الضريبة', '{0} est exonéré de taxe'],
  'ItemIsExempt.more': [
    'With another rate, the tax authority would reject the invoice.',
    'سترفض هيئة الضرائب الفاتورة بنسبة أخرى.',
    "Avec un autre taux, l'administration fiscale refuserait la facture.",
  ],
});

// Goods that come back ------------------------------------------------------------------------------------------------

messages({
  NoPrivilegeToCreate: [
    'You may not make this document: {0}',
    'ليست لديك صلاحية إنشاء: {0}',
    "Vous n'avez pas le droit de créer : {0}",
  ],
  CantReturnItem: [
    'This item is not taken back from this customer',
    'هذا الصنف لا يُسترجع من هذا العميل',
    "Cet article n'est pas repris à ce client",
  ],
  QtyOverInvoice: [
    'That is more than the invoice has',
    'الكمية أكبر مما في الفاتورة',
    "C'est plus que sur la facture",
  ],
  QtyOverInvoices: [
    "The customer's invoices have only {0} of it",
    'في فواتير العميل {0} فقط من هذا الصنف',
    "Les factures du client n'en comptent que {0}",
  ],
  SelectedQtyExceedInvoiceBatchQty: [
    'The invoice has less of this batch',
    'كمية هذه التشغيلة في الفاتورة أقل',
    'La facture compte moins de ce lot',
  ],
  QtyOverBatchQty: [
    'Only {0} of this batch can come back',
    'لا يمكن إرجاع أكثر من {0} من هذه التشغيلة',
    'Il ne peut revenir que {0} de ce lot',
  ],
  NotAllowedEditRTV: [
    'This return was agreed in a request, and stays as it is',
    'هذا المرتجع متفق عليه في طلب ولا يمكن تغييره',
    'Ce retour suit une demande et ne se modifie pas',
  ],
  ExceedRemainingValue: [
    'This invoice has only {0} left',
    'المتبقي في هذه الفاتورة {0} فقط',
    'Il ne reste que {0} sur cette facture',
  ],
});
