/** What goods on a shelf are told apart by, besides how many there are. */
import { texts } from '../../base/translations.ts';

export const expiryTexts = texts({
  ItemExpiredQty: ['Expired', 'منتهي', 'Périmé'],
  ItemNearExpiryQty: ['Expires soon', 'قريب الانتهاء', 'Expire bientôt'],
  ItemNearExpiryPeriod2Qty: ['Expires later', 'ينتهي لاحقًا', 'Expire plus tard'],
  ItemNearExpiryPeriod3Qty: ['Expires much later', 'ينتهي بعد مدة', 'Expire bien plus tard'],
  ItemDamagedQty: ['Damaged', 'تالف', 'Abîmé'],
});
