/*
 * Registers the texts of the questions and notices about quotations as a side effect of being
 * imported; other code names them by key. `editQuotation` relies on that when it asks
 * `EditQuotedOrder`.
 */
import { messages } from '../../../base/translations.ts';

// The texts of a key stand in the order English, Arabic, French. `{0}` is filled by the caller, as
// with the items in `QuotedItemsGone`.
messages({
  CancelPriceQuoConfirmation: ['Reject this quotation?', 'هل تريد رفض عرض السعر؟', 'Refuser ce devis ?'],
  'CancelPriceQuoConfirmation.more': [
    'No order can be made from it any more.',
    'لن يمكن تحويله إلى طلبية بعد ذلك.',
    'Il ne pourra plus devenir une commande.',
  ],
  'CancelPriceQuoConfirmation.yes': ['Reject', 'رفض', 'Refuser'],
  EditQuotedOrder: [
    'Change what was offered?',
    'هل تريد تغيير ما ورد في العرض؟',
    'Modifier ce qui a été proposé ?',
  ],
  'EditQuotedOrder.more': [
    'The offered prices hold. Promotions are worked out again.',
    'تبقى أسعار العرض كما هي، وتُحسب العروض الترويجية من جديد.',
    'Les prix proposés restent valables. Les promotions sont recalculées.',
  ],
  'EditQuotedOrder.yes': ['Change', 'تغيير', 'Modifier'],
  ALOWEDITORDQUO: [
    'Changing what was offered needs an approval',
    'تغيير ما ورد في العرض يحتاج إلى موافقة',
    'Modifier ce qui a été proposé exige une autorisation',
  ],
  QuotedItemsGone: ['No longer on offer: {0}', 'لم تعد متوفرة: {0}', 'Ne sont plus proposés : {0}'],
});
