/** What the order screen tells and asks. */
import { messages } from '../../base/translations.ts';

// Each name is what an objection gives as its `message`, so renaming one means changing the check
// as well. The texts stand in the order English, Arabic, French. `{0}` takes the first of
// `params`: with four open invoices the text says 4.
messages({
  CustomerRestrictionOrder: [
    'Orders of this customer need an approval',
    'طلبيات هذا العميل تحتاج إلى موافقة',
    'Les commandes de ce client demandent une autorisation',
  ],
  EXDOUTSTANDINVOrder: [
    'The customer has too many open invoices: {0}. A new order needs an approval',
    'لدى العميل فواتير مستحقة كثيرة: {0}. الطلبية الجديدة تحتاج إلى موافقة',
    'Le client a trop de factures ouvertes : {0}. Une nouvelle commande demande une autorisation',
  ],
  ChooseItems: [
    'Choose what the customer wants to order',
    'اختر ما يريد العميل طلبه',
    'Choisissez ce que le client veut commander',
  ],
  DisablePromotion: [
    'Leaving out a promotion needs an approval',
    'إلغاء عرض ترويجي يحتاج إلى موافقة',
    'Écarter une promotion demande une autorisation',
  ],
});
