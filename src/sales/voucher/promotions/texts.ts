/*
 * Holds the wording of the promotion pages, with English, Arabic and French in that order in every
 * entry. The labels go out as the default export for the code that draws the pages. The messages
 * are handed over by a call whose result is not kept, so this module has to be loaded before one
 * of them is needed. The settling checks name such a message by its key, and what they pass as
 * params takes the place of {0}.
 */
import { messages, texts } from '../../../base/translations.ts';

/**
 * The position decides the language, so a text put in the wrong place shows up in another
 * language. Where one language has {0}, the other two need it as well, or the name is lost there.
 */
export default texts({
  orderPromotion: ['Promotions', 'العروض', 'Promotions'],
  priceQuotationPromotion: ['Promotions', 'العروض', 'Promotions'],
  invoicePromotion: ['Promotions', 'العروض', 'Promotions'],
  returnPromotion: ['Promotions to take back', 'العروض المستردة', 'Promotions à reprendre'],
  leftToChoose: ['Still to choose', 'المتبقي للاختيار', 'Reste à choisir'],
  choose: ['Choose', 'اختر', 'Choisissez'],
  tooMuch: ['Too much:', 'زيادة:', 'En trop :'],
  insteadOf: ['instead of', 'بدلًا من', 'au lieu de'],
  giveLess: ['Give less: {0}', 'إعطاء أقل: {0}', 'Donner moins : {0}'],
  spread: ['Which items: {0}', 'أي الأصناف: {0}', 'Quels articles : {0}'],
  switchOn: ['Give: {0}', 'منح: {0}', 'Donner : {0}'],
  changed: ['The promotions may have changed', 'ربما تغيّرت العروض', 'Les promotions ont pu changer'],
  goOn: [
    'Go on to see what the customer gets now.',
    'تابع لترى ما يحصل عليه العميل الآن.',
    'Continuez pour voir ce que le client reçoit maintenant.',
  ],
  byCreditNote: ['By credit note', 'بإشعار دائن', 'Par avoir'],
  total: ['Total', 'الإجمالي', 'Total'],
  customer: ['Customer', 'العميل', 'Client'],
  next: ['Next', 'التالي', 'Suivant'],
  quantity: ['To give', 'الكمية الممنوحة', 'À donner'],
  discount: ['Discount', 'الخصم', 'Remise'],
  discountOn: ['Discount: {0}', 'خصم: {0}', 'Remise : {0}'],
  points: ['Points', 'النقاط', 'Points'],
});

// A key has to match the string that a check returns: isFilled answers with PromotionMustFilled
// and the promotion's description, which becomes {0}. The suffix .more adds a second sentence,
// while .yes and .no name the answers. The van message has {0} only in its .more text, so the
// names of the goods appear there. PromisedNotInVan has no answers of its own, since its check
// returns it without anything to confirm.
messages({
  PromotionMustFilled: [
    'Choose what the customer gets free: {0}',
    'اختر ما يأخذه العميل مجانًا: {0}',
    'Choisissez ce que le client reçoit : {0}',
  ],
  PromotionNotCompleted: [
    'The customer gets less than he has earned',
    'العميل يأخذ أقل مما يستحق',
    'Le client reçoit moins que son dû',
  ],
  'PromotionNotCompleted.more': ['Go on like this?', 'هل تريد المتابعة هكذا؟', 'Continuer ainsi ?'],
  'PromotionNotCompleted.yes': ['Go on', 'متابعة', 'Continuer'],
  'PromotionNotCompleted.no': ['Stay', 'البقاء', 'Rester'],
  TotalInvoiceLessThanZero: [
    'The discount was for {0} too',
    'الخصم كان يشمل {0} أيضًا',
    'La remise portait aussi sur {0}',
  ],
  'TotalInvoiceLessThanZero.more': [
    'It ends with this return, so these goods have to come back as well.',
    'ينتهي الخصم بهذا المرتجع، لذلك يجب إرجاع هذه الأصناف أيضًا.',
    'Elle prend fin avec ce retour : ces articles doivent revenir aussi.',
  ],
  InvalidRequiredValue: ['The promotion gives less', 'العرض يمنح أقل من ذلك', 'La promotion donne moins'],
  cannotApply: [
    'A discount by credit note is not given on orders',
    'الخصم بإشعار دائن لا يُمنح مع الطلبيات',
    'Une remise par avoir ne se donne pas sur une commande',
  ],
  exceedAvailableQtyStockTplMessage: [
    'The van has not enough for the free goods',
    'كمية الشاحنة لا تكفي للبضاعة المجانية',
    "Le véhicule n'a pas assez pour la marchandise gratuite",
  ],
  'exceedAvailableQtyStockTplMessage.more': [
    '{0}. Sell less of it, or give less.',
    '{0}. بِع كمية أقل أو أعطِ أقل.',
    '{0}. Vendez-en moins, ou donnez-en moins.',
  ],
  PromisedNotInVan: [
    'The van has not enough for the free goods',
    'كمية الشاحنة لا تكفي للبضاعة المجانية',
    "Le véhicule n'a pas assez pour la marchandise gratuite",
  ],
  'PromisedNotInVan.more': ['Give less of it: {0}.', 'أعطِ كمية أقل من: {0}.', 'Donnez-en moins : {0}.'],
  'exceedAvailableQtyStockTplMessage.yes': ['To the items', 'إلى الأصناف', 'Aux articles'],
  'exceedAvailableQtyStockTplMessage.no': ['Stay here', 'البقاء هنا', 'Rester ici'],
});
