/*
 * Holds the words of the order pages, each in English, Arabic and French, and registers the
 * messages of the order's checks. Pages and keypad fields read the default export by key, while a
 * check gives only a message's name. The `messages` call returns nothing that is used here, so it
 * takes effect by this module being loaded.
 */
import { messages, texts } from '../../base/translations.ts';

/**
 * Keys such as `ItemDiscountPer` and `ItemTaxVal` have to be spelled like the fields of a line,
 * because the keypad finds its titles with `texts[rate]` and `texts[amount]`. The extra charge has
 * only a rate, as no keypad field takes it as an amount.
 */
export default texts({
  // The pages
  order: ['Order', 'طلبية', 'Commande'],
  freeOrder: ['Free order', 'طلبية مجانية', 'Commande gratuite'],
  basket: ['Basket', 'السلة', 'Panier'],
  promotion: ['Promotions', 'العروض', 'Promotions'],
  proDetails: ['Promotions on this item', 'العروض على هذا الصنف', 'Promotions sur cet article'],

  until: ['until', 'حتى', "jusqu'au"],
  noPromotions: ['No promotions', 'لا توجد عروض', 'Aucune promotion'],

  // What can be typed
  ordered: ['Ordered', 'المطلوب', 'Commandé'],
  bonus: ['Bonus', 'المجاني', 'Gratuit'],
  price: ['Price', 'السعر', 'Prix'],
  discount: ['Discount', 'الخصم', 'Remise'],
  cashDiscount: ['Cash discount', 'الخصم النقدي', 'Escompte'],
  extraCharge: ['Extra for opened packs', 'زيادة لفتح العبوات', 'Supplément au détail'],
  tax: ['Tax', 'الضريبة', 'Taxe'],
  ItemDiscountPer: ['Discount %', 'الخصم %', 'Remise %'],
  ItemDiscountVal: ['Discount amount', 'مبلغ الخصم', 'Montant de la remise'],
  CashDiscountPer: ['Cash discount %', 'الخصم النقدي %', 'Escompte %'],
  CashDiscountVal: ['Cash discount amount', 'مبلغ الخصم النقدي', "Montant de l'escompte"],
  ExtrachargePer: ['Extra charge %', 'الرسوم الإضافية %', 'Supplément %'],
  ItemTaxPer: ['Tax %', 'الضريبة %', 'Taxe %'],
  ItemTaxVal: ['Tax amount', 'مبلغ الضريبة', 'Montant de la taxe'],

  // Ways to look at the items
  details: ['Details', 'تفاصيل', 'Détails'],
  ofItem: ['This item', 'هذا الصنف', 'Cet article'],

  // The basket
  emptyBasket: ['Nothing is ordered yet', 'لم يُطلب شيء بعد', "Rien n'est encore commandé"],
  emptyBasketHint: [
    'Go back and choose the items.',
    'ارجع واختر الأصناف.',
    'Revenez en arrière et choisissez les articles.',
  ],
  quantity: ['Quantity', 'الكمية', 'Quantité'],
  free: ['Free', 'المجاني', 'Gratuit'],
  total: ['Total', 'الإجمالي', 'Total'],
  next: ['Next', 'التالي', 'Suivant'],

  // The summary
  deliveryDate: ['Delivery date', 'تاريخ التسليم', 'Date de livraison'],
  deliverTo: ['Deliver to', 'التسليم إلى', 'Livrer à'],
  chooseAddress: ['Choose', 'اختر', 'Choisir'],
  note: ['Note', 'ملاحظة', 'Note'],
});

// `opening.ts` refers to the first two by name. `{0}` is filled from the objection's `params`,
// there the number of open invoices, and every language must keep it or the number is lost from
// that text.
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
