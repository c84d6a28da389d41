/** Why a quantity of an item cannot be taken. */
import { messages } from '../../../base/translations.ts';

messages({
  SelectedQtyExceedRequired: [
    'That is more than was entered',
    'الكمية أكبر من المدخلة',
    "C'est plus que la quantité saisie",
  ],
  SelectedQtyExceedBatchQty: [
    'The promotion gives less of this batch',
    'العرض يعطي كمية أقل من هذه التشغيلة',
    'La promotion donne moins de ce lot',
  ],
  QtyOverOnlineWHQty: [
    'The warehouse has less of it',
    'الكمية المتوفرة في المستودع أقل',
    "L'entrepôt en a moins",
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
  CWQuantityCantBeZero: [
    'Take it off by its weight: set that to 0',
    'لإزالة الصنف اجعل وزنه صفرًا',
    'Pour le retirer, mettez son poids à 0',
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
  ManualselectionNotAllow: [
    'Serials are scanned here, not picked',
    'الأرقام التسلسلية تُمسح ولا تُختار يدويًا',
    'Les numéros de série se scannent, ils ne se choisissent pas',
  ],
  PleaseEnterItemSerialFirst: [
    'Type or scan the serial first',
    'أدخل الرقم التسلسلي أو امسحه أولًا',
    "Saisissez ou scannez d'abord le numéro de série",
  ],
  SerialNotOnVan: [
    '{0} is not on the van',
    'الرقم {0} غير موجود في الشاحنة',
    "Le numéro {0} n'est pas dans le véhicule",
  ],
  InvalidSerialFormat: [
    '{0} is no serial of this item',
    '{0} ليس رقمًا تسلسليًا لهذا الصنف',
    "{0} n'est pas un numéro de série de cet article",
  ],
  DistributionBatchOverLimit: [
    'An item has at most {0|# date|# dates}',
    'لا يزيد عدد التواريخ للصنف عن {0}',
    'Un article a au plus {0|# date|# dates}',
  ],
  CantSellPromotedItem: [
    'This item is only given with promotions',
    'هذا الصنف يُعطى مع العروض فقط',
    "Cet article n'est donné qu'en promotion",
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
  ItemIsBlock: [
    '{1} ({0}) has no price for this customer',
    '{1} ({0}) ليس له سعر لهذا العميل',
    "{1} ({0}) n'a pas de prix pour ce client",
  ],
  MaxQuantity: [
    'That is more than one line may hold',
    'الكمية أكبر من المسموح به للسطر الواحد',
    "C'est plus qu'une ligne ne peut contenir",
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
  ExceedWHQty: ['The warehouse has less of it', 'الكمية المتوفرة في المستودع أقل', "L'entrepôt en a moins"],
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
