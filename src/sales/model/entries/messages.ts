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
});
