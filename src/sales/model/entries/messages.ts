/** Why a quantity of an item cannot be taken. */
import { messages } from '../../../base/texts.ts';

messages({
  SelectedQtyExceedRequired: [
    'That is more than was entered',
    'الكمية أكبر من المدخلة',
    "C'est plus que la quantité saisie",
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
